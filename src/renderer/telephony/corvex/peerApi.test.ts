/*
 * Checks the order of deleting a peer and fetching an offer, with a real HTTP client over a
 * stubbed fetch.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { createGatewayClient } from '@/renderer/core/http';
import { createHttpClient, type HttpClient } from '@/renderer/core/http/httpClient';
import { peerApi } from './peerApi';

vi.mock('@/renderer/core/http', () => ({ createGatewayClient: vi.fn() }));
vi.mock('./callServiceApi', () => ({ getActiveDeviceId: () => 'desk' }));
afterEach(() => void vi.unstubAllGlobals());

test('a deletion that is still waiting for its token spares the peer of the next call', async () => {
  const sent: unknown[] = [];
  vi.stubGlobal('fetch', async (_address: string, { method, signal }: RequestInit) => {
    // An aborted request throws here before it is recorded, so the list holds just the requests
    // that went out.
    signal?.throwIfAborted();
    sent.push(method);
    return new Response('{}');
  });
  const client = createHttpClient({ baseURL: 'https://gateway.test' });
  let giveToken = () => {};
  const lateClient = new Promise<HttpClient>((resolve) => {
    giveToken = () => resolve(client);
  });
  // The deletion asks first and gets the client that is held back; later callers get theirs at
  // once.
  vi.mocked(createGatewayClient).mockReturnValueOnce(lateClient).mockResolvedValue(client);

  const deleted = peerApi.deletePeer().catch(() => {});
  await peerApi.fetchSdpOffer();
  giveToken();
  await deleted;
  expect(sent).toEqual(['POST']);

  // With no newer offer after it, a deletion does go out.
  await peerApi.deletePeer();
  expect(sent).toEqual(['POST', 'DELETE']);
});
