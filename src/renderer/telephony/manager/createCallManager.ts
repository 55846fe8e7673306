import { whenIdle } from '@/renderer/core/waiting';
import { ClassicCallEngine } from '../classic/ClassicCallEngine';
import { ZelCallEngine } from '../sip/ZelCallEngine';
import type { CreateEngine } from './CallEngineHost';
import { MultiCallModel, type MultiCallModelOptions } from './MultiCallModel';

const engines = { classic: ClassicCallEngine, zel: ZelCallEngine };

const createEngine: CreateEngine = (kind, store) => new engines[kind](store);

/** The call manager with both engines; import it when it is needed, not before. */
export function createCallManager(options: Omit<MultiCallModelOptions, 'createEngine'>): MultiCallModel {
  const manager = new MultiCallModel({ ...options, createEngine });
  // A page's first peer connection starts WebRTC's threads, which the first call would have to wait for.
  manager.once('sessionConnectionChanged', () => whenIdle(() => new RTCPeerConnection().close()));
  return manager;
}
