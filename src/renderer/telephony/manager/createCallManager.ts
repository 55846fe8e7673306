import { createEngine } from '../createEngine';
import { MultiCallModel, type MultiCallModelOptions } from './MultiCallModel';

/** The call manager with both engines; import it when it is needed, not before. */
export const createCallManager = (options: Omit<MultiCallModelOptions, 'createEngine'>): MultiCallModel =>
  new MultiCallModel({ ...options, createEngine });
