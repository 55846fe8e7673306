export { createApiClient } from './createApiClient';
export { createGatewayClient } from './createGatewayClient';
export type { HttpClient, RequestOptions } from './httpClient';
export { HttpError, isHttpError } from './httpError';
export { initDorixClient } from './initDorixClient';
export { addClientHeaders } from './requestHeaders';
