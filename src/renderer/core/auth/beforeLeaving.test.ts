/*
 * Checks on fake timers that `finishTasks` waits for a registered task but gives up at its limit
 * of 5000 ms: still pending after 1000, done by 11000.
 */
import { expect, test, vi } from 'vitest';
import { beforeSignOut, finishTasks } from './beforeLeaving';

test('a sign-out waits for what is to be done first, but not for a service that never answers', async () => {
  vi.useFakeTimers();
  const cancel = beforeSignOut(() => new Promise(() => {}));
  const onFinished = vi.fn();
  void finishTasks().then(onFinished);
  await vi.advanceTimersByTimeAsync(1000);
  expect(onFinished).not.toHaveBeenCalled();
  await vi.advanceTimersByTimeAsync(10_000);
  expect(onFinished).toHaveBeenCalled();
  cancel();
  vi.useRealTimers();
});
