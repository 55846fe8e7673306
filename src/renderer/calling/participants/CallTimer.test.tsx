/*
 * Checks the time that the timer shows, with a faked clock that starts at `NOON`. One test lets it
 * run and jump, the other gives it an end.
 */
import { act, render } from '@testing-library/react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { CallTimer } from './CallTimer';

const NOON = new Date('2026-03-02T12:00:00Z').getTime();

beforeEach(() => void vi.useFakeTimers({ now: NOON }));
afterEach(() => void vi.useRealTimers());

function show(secondsAgo: number, end?: Date) {
  const plain = { hasAi: false, isZelCall: false, popoverOpen: false, isProcessingPaused: false };
  const start = new Date(NOON - secondsAgo * 1000);
  const { container } = render(
    <CallTimer
      {...plain}
      start={start}
      end={end}
      setPopoverOpen={() => {}}
      toggleAiProcessing={async () => {}}
    />,
  );
  // A function, so that each call reads the text as it is by then.
  return () => container.textContent;
}

test('counts by the clock, also over a sleep of the computer', () => {
  const time = show(59.6);
  expect(time()).toBe('01:00');
  act(() => void vi.advanceTimersByTime(1000));
  expect(time()).toBe('01:01');
  // This moves the clock without firing timers. The 300 ms after it let one tick of 250 ms pass,
  // which finds 3659.85 seconds, rounded to `61:00`.
  vi.setSystemTime(NOON + 3_600_000);
  act(() => void vi.advanceTimersByTime(300));
  expect(time()).toBe('61:00');
});

test('stands still at the end of the call', () => {
  const time = show(125, new Date(NOON));
  act(() => void vi.advanceTimersByTime(5000));
  expect(time()).toBe('02:05');
});
