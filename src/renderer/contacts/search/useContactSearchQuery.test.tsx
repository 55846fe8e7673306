/*
 * Tests the contact search from the hook down to a stubbed `fetch`, with fake timers in place of
 * real pauses. `Platform` records the requests and leaves them open until a test answers them.
 * `startTyping` renders the hook and returns functions that change its text and read its state.
 * Tests address a search by its index in the order sent, so an additional request would shift the
 * later ones.
 */
import { QueryClient, QueryClientProvider } from '@tanstack/react-query';
import { act, renderHook } from '@testing-library/react';
import type { ReactNode } from 'react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { configureDorixClient } from '@/renderer/data';
import { SEARCH_DELAY_MS, useContactSearchQuery } from './useContactSearchQuery';

/** The integration platform. It answers each search when the test says so. */
class Platform {
  searches: { text: string | null; isGone: () => boolean; answer: (response: Response) => void }[] = [];

  fetch = (url: string, { signal }: RequestInit) =>
    new Promise<Response>((answer, reject) => {
      // Rejects as a real `fetch` does on abort; otherwise a search that was given up would stay
      // pending.
      signal?.addEventListener('abort', () => reject(signal.reason));
      const text = new URL(url).searchParams.get('query');
      this.searches.push({ text, isGone: () => !!signal?.aborted, answer });
    });

  finds(search: number, name: string) {
    const item = { id: name, source: 'CRM', name, phoneNumbers: [] };
    // The second hit has no item. The tests expect one name, so such a hit must be dropped before
    // it reaches the hook's data.
    return this.answers(
      search,
      Response.json({ list: [{ item, highlights: [], score: 1 }, { item: null }] }),
    );
  }

  async answers(search: number, response: Response) {
    this.searches[search]!.answer(response);
    // Advancing by 0 ms runs the pending promise callbacks, so the hook has rendered the answer
    // before the test reads it.
    await act(() => vi.advanceTimersByTimeAsync(0));
  }
}

let platform: Platform;

beforeEach(() => {
  vi.useFakeTimers();
  platform = new Platform();
  vi.stubGlobal('fetch', platform.fetch);
  configureDorixClient({ baseUrl: 'http://crm.test', headers: async () => ({}) });
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

function startTyping() {
  // A client of its own for each test keeps cached hits from leaking into the next.
  const client = new QueryClient();
  const wrapper = ({ children }: { children: ReactNode }) => (
    <QueryClientProvider client={client}>{children}</QueryClientProvider>
  );
  const { result, rerender } = renderHook(({ text }) => useContactSearchQuery(text, 'all'), {
    wrapper,
    initialProps: { text: '' },
  });
  return {
    // By default the pause equals the search delay, just long enough for the request to go out.
    type: async (text: string, pauseMs = SEARCH_DELAY_MS) => {
      rerender({ text });
      await act(() => vi.advanceTimersByTimeAsync(pauseMs));
    },
    seen: () => ({
      names: result.current.data?.map(({ document }) => document.name),
      isOutdated: result.current.isPlaceholderData,
    }),
    error: () => result.current.error?.message,
  };
}

test('a fast typist asks once, and no request outlives its text', async () => {
  const { type, seen } = startTyping();
  await type('a', 100);
  await type('an', 100);
  await type('ann');
  // The first two pauses of 100 ms end before the delay of 300 ms, so "a" and "an" never reach the
  // platform.
  expect(platform.searches.map(({ text }) => text)).toEqual(['ann']);

  await type('anna');
  // The request for "ann" was already out when the text changed, so it is aborted while the one
  // for "anna" stays open.
  expect(platform.searches.map(({ isGone }) => isGone())).toEqual([true, false]);
  await platform.finds(1, 'Anna');
  expect(seen()).toEqual({ names: ['Anna'], isOutdated: false });

  // Nothing was kept for the text whose search was given up.
  await type('ann');
  // Anna's hit is only a placeholder here; had "ann" been cached, it would not count as outdated.
  expect(seen()).toEqual({ names: ['Anna'], isOutdated: true });
  await platform.finds(2, 'Ann');
  expect(seen()).toEqual({ names: ['Ann'], isOutdated: false });
});

test('a failed search says so, and the next key tries again', async () => {
  const { type, seen, error } = startTyping();
  await type('ann');
  await platform.answers(0, new Response('{}', { status: 503, statusText: 'The CRM is away' }));
  expect([seen().names, error()]).toEqual([undefined, 'The CRM is away']);

  await type('anna');
  // Status 200 with a body of the wrong shape must fail too, with a general message instead of the
  // status text.
  await platform.answers(1, Response.json('nonsense'));
  // No search has succeeded so far, so there are no earlier hits to stand in as a placeholder.
  expect([seen().names, error()]).toEqual([undefined, 'Communication with Integrations went wrong']);

  await type('annab');
  await platform.finds(2, 'Annabel');
  expect([seen().names, error()]).toEqual([['Annabel'], undefined]);
});
