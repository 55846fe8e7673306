import { getGatewayBaseUrl } from '@/renderer/data';
import { getFirebaseIdToken } from '../auth';
import { createHttpClient, type HttpClient } from './httpClient';

type GatewayOptions = { token?: string; baseURL?: string; headers?: HeadersInit; unauthenticated?: boolean };

/** A client of the gateway API, signed in as the cloud user unless told otherwise. */
export async function createGatewayClient(options: GatewayOptions = {}): Promise<HttpClient> {
  const { baseURL = getGatewayBaseUrl(), headers, unauthenticated = false } = options;
  if (unauthenticated || options.token) return createHttpClient({ baseURL, headers, token: options.token });
  return createHttpClient({
    baseURL,
    headers,
    token: await getFirebaseIdToken(),
    renewToken: () => getFirebaseIdToken(true, 0),
  });
}
