import { getApiBaseUrl } from '@/renderer/data';
import { getAccessToken, handleSessionExpired } from '../auth';
import { apiLogger } from '../logging';
import { createHttpClient, type HttpClient } from './httpClient';

/** A client of the public REST API, signed in with the login's access token. */
export async function createApiClient(): Promise<HttpClient> {
  return createHttpClient({
    baseURL: getApiBaseUrl(),
    token: await getAccessToken('parlona-api-client'),
    onUnauthorized: () => {
      apiLogger.warn('API returned unauthorized, handling session expiration');
      void handleSessionExpired();
    },
  });
}
