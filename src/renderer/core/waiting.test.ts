/*
 * Runs `wait` and `within` on fake timers, and also counts the timers left behind, since a
 * forgotten one would not change any outcome.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { wait, within } from './waiting';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

it('ends a wait whose signal aborts, before or during it', async () => {
  const controller = new AbortController();
  const during = wait(1000, controller.signal);
  controller.abort('gone');
  await expect(during).rejects.toBe('gone');
  // The signal has already aborted here, so the wait rejects before it sets a timer.
  await expect(wait(1000, controller.signal)).rejects.toBe('gone');
  expect(vi.getTimerCount()).toBe(0);
});

it('gives up on late work with an error or the fallback, and leaves no timer after prompt work', async () => {
  const never = new Promise<string>(() => {});
  // `allSettled` handles the rejection before the clock moves, so it never counts as unhandled.
  const outcomes = Promise.allSettled([within(100, never), within(100, never, () => 'late')]);
  await vi.advanceTimersByTimeAsync(100);
  expect(await outcomes).toMatchObject([{ reason: { name: 'TimeoutError' } }, { value: 'late' }]);
  expect(await within(100, Promise.resolve('prompt'))).toBe('prompt');
  expect(vi.getTimerCount()).toBe(0);
});
