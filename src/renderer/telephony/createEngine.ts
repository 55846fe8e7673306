/*
 * Maps an engine kind to its class and makes a new engine for the store each call.
 */
import type { CallEngine, CallStore } from './contracts';
import { ClassicCallEngine } from './corvex/ClassicCallEngine';
import { ZelCallEngine } from './sip/ZelCallEngine';

const engines = { classic: ClassicCallEngine, zel: ZelCallEngine };

export const createEngine = (kind: keyof typeof engines, store: CallStore): CallEngine =>
  new engines[kind](store);
