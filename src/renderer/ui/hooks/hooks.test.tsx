/*
 * Runs three hooks through small rendered hosts: the debounced effect, state kept in local
 * storage, and the time by the service's clock. Time is faked where it matters, and the last test
 * sends real client requests to a stubbed `fetch`, because the clock gap is learned from the
 * `Date` header of answers.
 */
import { act, renderHook } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import { createHttpClient } from '@/renderer/core/http/httpClient';
import { useDebouncedEffect } from './useDebouncedEffect';
import { useLocalStorageState } from './useLocalStorageState';
import { useServiceNow } from './useServiceNow';

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
  // Otherwise a value stored by one test would be the starting state of the next.
  localStorage.clear();
});

test('a burst of changes runs a debounced effect once, with the newest values, and never after unmounting', () => {
  vi.useFakeTimers();
  const save = vi.fn();
  const { rerender, unmount } = renderHook(({ text }) => useDebouncedEffect(() => save(text), [text], 300), {
    initialProps: { text: 'a' },
  });
  for (const text of ['b', 'c', 'd']) {
    vi.advanceTimersByTime(100);
    rerender({ text });
  }
  // The last change, 'd', came at 300 ms, so the effect is due at 600 ms; this stops at 599.
  vi.advanceTimersByTime(299);
  expect(save).not.toHaveBeenCalled();
  vi.advanceTimersByTime(1);
  // Equal dependencies start no new delay, so 'd' isn't saved again.
  rerender({ text: 'd' });
  vi.advanceTimersByTime(1000);
  expect(save.mock.calls).toEqual([['d']]);
  rerender({ text: 'e' });
  unmount();
  vi.advanceTimersByTime(1000);
  expect(save).toHaveBeenCalledOnce();
});

test('a stored value that is damaged counts as the default until the next change', () => {
  // JSON cut off in the middle, so that parsing throws.
  localStorage.setItem('contact-center-member-filter-status-1', '{"half');
  const { result } = renderHook(() => useLocalStorageState('contact-center-member-filter-status-1', ['ALL']));
  expect(result.current[0]).toEqual(['ALL']);
  act(() => result.current[1](['ONLINE']));
  expect(result.current[0]).toEqual(['ONLINE']);
  expect(localStorage.getItem('contact-center-member-filter-status-1')).toBe('["ONLINE"]');
});

test('the service’s answers put a wrong clock right, and a slow one moves nothing', async () => {
  vi.useFakeTimers({ now: Date.UTC(2026, 2, 10, 18) });
  const { result } = renderHook(() => useServiceNow(1000));
  const answer = (date: string, afterMs = 0) =>
    act(async () => {
      vi.stubGlobal('fetch', async () => {
        // Moves the clock while the request is under way, which makes the answer slow, but fires
        // no timers. The hook's own time therefore stays at 18:00 throughout.
        vi.setSystemTime(Date.now() + afterMs);
        return new Response('', { headers: date ? { Date: `Tue, 10 Mar 2026 ${date} GMT` } : undefined });
      });
      await createHttpClient({ baseURL: 'https://service.test' }).get('/health');
    });
  const shown = () => result.current.toISOString().slice(11, 16);
  await answer('18:00:02', 300_000);
  expect(shown()).toBe('18:00');
  // The clock stands at 18:05 after the slow answer, so the gap is -10 minutes and 18:00 is shown
  // as 17:50. The answer without a date leaves that gap alone, and 18:05:00 brings it back to 0.
  await answer('17:55:00');
  await answer('');
  expect(shown()).toBe('17:50');
  await answer('18:05:00');
  expect(shown()).toBe('18:00');
});
