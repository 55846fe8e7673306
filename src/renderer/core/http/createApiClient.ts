import { getApiBaseUrl } from '@/renderer/data';
import { getAccessToken } from '../auth';
import { createHttpClient, type HttpClient } from './httpClient';

const SOURCE = 'parlona-api-client';

/** A client of the public REST API, signed in with the login's access token. */
export async function createApiClient(): Promise<HttpClient> {
  return createHttpClient({
    baseURL: getApiBaseUrl(),
    token: await getAccessToken(SOURCE),
    renewToken: (refusedToken) => getAccessToken(SOURCE, refusedToken),
  });
}
