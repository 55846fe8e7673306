/*
 * Plays a user and a server against the optimistic value hook. Each write becomes a promise that
 * the test settles by hand, while server reports arrive separately as new props, so answers and
 * reports can come in either order. The fake clock lets a request stay unanswered for ten seconds
 * without waiting.
 */
import { act, renderHook } from '@testing-library/react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { SnackbarContext } from '../notices/SnackbarContext';
import { useOptimisticValue } from './useOptimisticValue';

beforeEach(() => vi.useFakeTimers());
afterEach(() => {
  vi.useRealTimers();
  // Also takes back the offline spy on `navigator`.
  vi.restoreAllMocks();
});

function showControl() {
  const requests: { value: string; accept: () => void; refuse: (error: Error) => void }[] = [];
  const write = (value: string) =>
    new Promise<void>((accept, refuse) => requests.push({ value, accept, refuse }));
  // Made once outside the wrapper, so that every render reports to the same spy.
  const snackbars = { showSnackbar: vi.fn(), closeSnackbar: () => {} };
  const { result, rerender } = renderHook(
    (serverValue: string) => useOptimisticValue(serverValue, write, { logMessage: 'Not saved' }),
    {
      initialProps: 'a',
      wrapper: ({ children }) => <SnackbarContext value={snackbars}>{children}</SnackbarContext>,
    },
  );
  return {
    // Read anew at each call, since a render replaces the result.
    shown: () => result.current[0],
    choose: (value: string) => act(async () => result.current[1](value)),
    sent: () => requests.map(({ value }) => value),
    complaints: () => snackbars.showSnackbar.mock.calls.length,
    server: {
      // Settles the latest request; the async `act` lets the promise callbacks and their renders
      // finish before the next check.
      accepts: () => act(async () => requests.at(-1)?.accept()),
      refuses: () => act(async () => requests.at(-1)?.refuse(new Error('Refused'))),
      staysSilent: () => act(() => vi.advanceTimersByTimeAsync(10_000)),
      reports: rerender,
    },
  };
}

test('quick choices go one at a time, and the last stands until the server reports it', async () => {
  const { shown, choose, sent, server } = showControl();
  for (const value of ['b', 'c', 'd']) await choose(value);
  expect([shown(), sent()]).toEqual(['d', ['b']]);
  await server.accepts();
  server.reports('b');
  await server.accepts();
  // 'c' is never sent: 'd' had taken its place while 'b' was still waiting for its answer.
  expect([shown(), sent()]).toEqual(['d', ['b', 'd']]);
  server.reports('d');
  server.reports('e');
  expect(shown()).toBe('e');
});

test('reports that come after the answers show no choice from before', async () => {
  const { shown, choose, server } = showControl();
  for (const value of ['b', 'a']) {
    await choose(value);
    await server.accepts();
  }
  const seen = [shown()];
  for (const value of ['b', 'a', 'c']) {
    server.reports(value);
    seen.push(shown());
  }
  // The late 'b' belongs to a choice already replaced, so 'a' stays. 'c' was never chosen here, so
  // it is the server's own news and shows.
  expect(seen).toEqual(['a', 'a', 'a', 'c']);
});

test.each(['refuses', 'staysSilent'] as const)('when the server %s, its own value is back', async (verb) => {
  const { shown, choose, complaints, sent, server } = showControl();
  await choose('b');
  await choose('c');
  await server.accepts();
  server.reports('b');
  await server[verb]();
  // Back to 'b', the last value the server reported, not to the initial 'a'.
  expect([shown(), complaints()]).toEqual(['b', 1]);
  await choose('c');
  // The failed 'c' isn't remembered as sent: choosing it again makes a new request.
  expect(sent()).toEqual(['b', 'c', 'c']);
});

test('an answer that gets lost is no failure once the server has reported the choice', async () => {
  const { shown, choose, complaints, server } = showControl();
  await choose('b');
  server.reports('b');
  // The report has already confirmed 'b', so the silence neither takes it back nor shows a
  // snackbar.
  await server.staysSilent();
  expect([shown(), complaints()]).toEqual(['b', 0]);
});

test('offline nothing is queued for later', async () => {
  vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(false);
  const { shown, choose, complaints, sent } = showControl();
  await choose('b');
  // The complaint comes at once, without the clock moving, and the write isn't even called.
  expect([shown(), sent(), complaints()]).toEqual(['a', [], 1]);
});
