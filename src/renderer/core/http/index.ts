export { createApiClient } from './createApiClient';
export { createGatewayClient } from './createGatewayClient';

export { HttpError, isHttpError } from './httpError';
export { initDorixClient } from './initDorixClient';
export { getClockGapMs, onClockGapChange } from './serviceClock';
