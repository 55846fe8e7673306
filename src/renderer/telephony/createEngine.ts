import type { CallEngine, CallStore } from './contracts';
import { ClassicCallEngine } from './corvex/ClassicCallEngine';
import { MockCallEngine } from './mock/MockCallEngine';
import { ZelCallEngine } from './sip/ZelCallEngine';
import type { CallEngineKind } from './vocabulary';

const engines = { classic: ClassicCallEngine, zel: ZelCallEngine, 'mock-engine': MockCallEngine };

export const createEngine = (kind: CallEngineKind, store: CallStore): CallEngine => new engines[kind](store);
