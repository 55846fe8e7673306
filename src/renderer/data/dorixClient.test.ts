/*
 * Makes `fetch` hang until its signal aborts, then checks that the time limit ends a request with
 * and without a caller's signal.
 */
import { expect, test, vi } from 'vitest';
import { configureDorixClient, DorixClient } from './dorixClient';

test.each([
  ['its own limit', undefined],
  ['the limit beside the caller’s signal', new AbortController().signal],
])('a request that a CRM never answers fails by %s', async (_case, signal) => {
  const limit = new AbortController();
  // Replaces the real timeout with a signal that the test aborts itself, without waiting.
  vi.spyOn(AbortSignal, 'timeout').mockReturnValue(limit.signal);
  vi.spyOn(globalThis, 'fetch').mockImplementation(
    (_url, init) =>
      new Promise((_resolve, reject) => {
        init?.signal?.addEventListener('abort', () => reject(init.signal?.reason));
      }),
  );
  configureDorixClient({ baseUrl: 'https://platform.test', headers: async () => ({}) });
  const answer = DorixClient.Contacts.get({ integrationName: 'HUBSPOT', contactId: '1' }, { signal });
  // Headers are awaited before `fetch` is called, so the abort must wait for that call.
  await vi.waitFor(() => expect(fetch).toHaveBeenCalled());
  limit.abort('too late');
  await expect(answer).rejects.toBe('too late');
});
