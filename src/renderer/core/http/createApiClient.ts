import { getApiBaseUrl } from '@/renderer/data';
import { getAccessToken } from '../auth';
import { createHttpClient, type HttpClient } from './httpClient';

/** A client of the public REST API, signed in with the login's access token. */
export async function createApiClient(source = 'parlona-api-client'): Promise<HttpClient> {
  return createHttpClient({
    baseURL: getApiBaseUrl(),
    token: await getAccessToken(source),
    renewToken: (refusedToken) => getAccessToken(source, refusedToken),
  });
}
