export { setEventRetention } from './demo/retention';
export type { Service, ServiceOptions } from './startService';
export { startService } from './startService';
export { StateError } from './state';
