/*
 * Checks the countdown store on a fake clock: starting, pausing, ending and disposing, and that
 * the time left comes from the clock instead of from counted ticks. The tests share one `onEnd`
 * mock, so each later test clears its calls first.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { CountdownStore } from './CountdownStore';

beforeEach(() => {
  vi.useFakeTimers();
  // Vitest runs a function returned from `beforeEach` as the cleanup after each test.
  return () => vi.useRealTimers();
});

const onEnd = vi.fn();
const wait = (seconds: number) => vi.advanceTimersByTime(seconds * 1000);

test('a countdown ends once, and a pause only delays it', () => {
  const countdown = new CountdownStore(8, onEnd);
  const listener = vi.fn();
  countdown.subscribe(listener);
  wait(20);
  expect(countdown.getSnapshot()).toEqual({ secondsLeft: 8, duration: 8, ended: false, paused: true });

  expect([countdown.start(), countdown.start()]).toEqual([true, false]);
  wait(3);
  expect([countdown.pause(), countdown.pause()]).toEqual([true, false]);
  const snapshot = countdown.getSnapshot();
  wait(20);
  // The same object, not just an equal one: a paused store draws nothing.
  expect(countdown.getSnapshot()).toBe(snapshot);

  countdown.start();
  wait(4);
  expect(onEnd).not.toHaveBeenCalled();
  wait(10);
  expect(countdown.getSnapshot()).toMatchObject({ secondsLeft: 0, ended: true });
  expect([countdown.forceEnd(), countdown.start()]).toEqual([false, false]);
  expect(onEnd).toHaveBeenCalledTimes(1);
  // Start 1, ticks 3, pause 1, start 1, ticks 4, end 1. The ending timer was set before the
  // interval, so at the fifth second it runs first and stops that tick.
  expect(listener).toHaveBeenCalledTimes(11);
});

test('a hidden page, whose ticks come once a minute, loses no time', () => {
  onEnd.mockClear();
  // Kept from before the stub, which would otherwise call itself.
  const setEveryMinute = setInterval;
  vi.stubGlobal('setInterval', (tick: () => void) => setEveryMinute(tick, 60_000));
  const countdown = new CountdownStore(30, onEnd);
  countdown.start();
  vi.unstubAllGlobals();
  wait(28);
  // No tick has come yet; the getter works out 30 - 28 from the clock.
  expect(countdown.secondsLeft).toBe(2);
  wait(2);
  expect(onEnd).toHaveBeenCalledOnce();
});

test('a disposed countdown never ends', () => {
  onEnd.mockClear();
  const countdown = new CountdownStore(2, onEnd);
  countdown.start();
  countdown.dispose();
  wait(10);
  expect(onEnd).not.toHaveBeenCalled();
});
