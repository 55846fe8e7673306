/*
 * Tests how long a contact's row counts as loading when its CRM is slow, and what can fill the row
 * meanwhile. A stubbed `fetch` looks up the CRM's answer by the `integrationName` in the address
 * and otherwise hangs until aborted. Store, query client and answers are shared by the tests, as
 * is the hook module's memory of late CRMs. The second test therefore uses CRMs that the first
 * hasn't touched.
 */
import { QueryClient, QueryClientProvider } from '@tanstack/react-query';
import { act, renderHook } from '@testing-library/react';
import type { ReactNode } from 'react';
import { Provider } from 'react-redux';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { toContact } from '@/renderer/core/crm/toContact';
import { configureDorixClient } from '@/renderer/data';
import { createUserStore } from '@/renderer/store';
import { useContactById, useSharedContact } from './useContactById';

/** The answers of each CRM, by its name. One without any never answers. */
const answers = new Map<string, () => Response>();

const hangUntilAborted = ({ signal }: RequestInit) =>
  new Promise<Response>((_resolve, reject) => signal?.addEventListener('abort', () => reject(signal.reason)));

beforeEach(() => {
  vi.useFakeTimers();
  vi.stubGlobal('fetch', async (url: string, init: RequestInit) => {
    const answer = answers.get(new URL(url).searchParams.get('integrationName')!);
    // An entry is a function because a response body can be read only once, so each request needs
    // a new one.
    return answer?.() ?? hangUntilAborted(init);
  });
  configureDorixClient({ baseUrl: 'http://crm.test', headers: async () => ({}) });
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

const store = createUserStore('lena');
const client = new QueryClient();

const wrapper = ({ children }: { children: ReactNode }) => (
  <Provider store={store}>
    <QueryClientProvider client={client}>{children}</QueryClientProvider>
  </Provider>
);

function show(contactId: string) {
  const { result, unmount } = renderHook(() => useContactById(contactId), { wrapper });
  return { isLoading: () => result.current.isLoading, name: () => result.current.contact?.name, unmount };
}

const pass = (ms: number) => act(() => vi.advanceTimersByTimeAsync(ms));

test('a CRM that keeps its users waiting does so once, not with every row that is scrolled into view', async () => {
  const first = show('HUBSPOT_1');
  expect(first.isLoading()).toBe(true);
  // Exactly the patience of the hook: the row stops loading although no answer has come.
  await pass(2000);
  expect(first.isLoading()).toBe(false);
  first.unmount();

  // HUBSPOT is now known to be late, so even a fresh row doesn't wait for it. PIPEDRIVE is judged
  // separately and still gets its time.
  expect([show('HUBSPOT_1'), show('PIPEDRIVE_1')].map(({ isLoading }) => isLoading())).toEqual([false, true]);

  const contact = { id: '2', source: 'HUBSPOT', name: 'Ada', phoneNumbers: [] };
  answers.set('HUBSPOT', () => Response.json(contact));
  const second = show('HUBSPOT_2');
  await pass(60_000);
  expect(second.name()).toBe('Ada');
  // The answer for the second contact has taken HUBSPOT off the late ones, so a new row waits
  // again.
  expect(show('HUBSPOT_3').isLoading()).toBe(true);
});

test('the contact that a call has brought stands in for one that its CRM keeps waiting for', async () => {
  // No answer is set for either source, so a name can come only from the shared contact. For a
  // source that the store doesn't know, the query is disabled and nothing is written to the cache.
  for (const [source, name] of [
    ['ZOHO', 'Grace'],
    ['LEFT_THE_CATALOGUE', undefined],
  ] as const) {
    const known = toContact({ id: '1', source, name: 'Grace', phoneNumbers: [] });
    // The row is rendered first, so its look-up is already under way when the shared contact
    // arrives under the same query key.
    const row = show(known.id);
    renderHook(() => useSharedContact(known), { wrapper });
    await pass(0);
    expect(row.name()).toBe(name);
  }
});
