/*
 * Tests what the dial-in switch shows while requests are slow, fail or cross with reports from the
 * server. It uses the real store and replaces only fetch, which keeps each request open until the
 * test answers it with a status. A test therefore clicks, waits for the request to appear and then
 * picks the order of reports and answer.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { storeTokens } from '@/renderer/core/auth/tokenStore';
import { ECHO_LIMIT_MS } from '@/renderer/core/PendingValue';
import { type AppStore, createUserStore, toggleChannelDialIn } from '..';
import { reportChannelDialIn } from './dialIn';

let store: AppStore;
let channelId: string;
let requests: { value: boolean; answers: (status: number) => void }[];

const isShownDialedIn = () => store.getState().account.channelSettings[channelId]?.dialedIn;
const serverReports = (dialedIn: boolean) => reportChannelDialIn(store.dispatch, 'w1', channelId, dialedIn);
/**
 * Reads the shown state at the moment of the click, so each click asks for the opposite of what
 * the switch shows then.
 */
const click = () => toggleChannelDialIn(!!isShownDialedIn(), store.dispatch, channelId, 'anna', 'w1');

beforeEach(() => {
  localStorage.clear();
  // Pending changes are kept in a map of the module, which outlives a single test; a new id gives
  // each test a key of its own there.
  channelId = crypto.randomUUID();
  storeTokens({ accessToken: 'a', refreshToken: 'r', expiresAt: Date.now() + 3_600_000 });
  store = createUserStore('anna');
  requests = [];
  vi.stubGlobal('fetch', (_url: string, { body }: { body: string }) => {
    return new Promise((resolve) => {
      // The sent fields are spread into the entry, so that a test can compare the value; the
      // promise stays open until the test calls answers.
      requests.push({ ...JSON.parse(body), answers: (status) => resolve(new Response(null, { status })) });
    });
  });
  // With no change pending, this goes straight to the store. Each test thus starts dialed in, and
  // its first click dials out, which needs no update of the user.
  serverReports(true);
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

test('three quick clicks send one request, and its failure brings back the state of the server', async () => {
  const first = click();
  // The shown state goes from true to false, true and false again, so the last choice equals the
  // value already being sent. The two later clicks settle while the request is still open; only
  // the first one gets its failure.
  await Promise.all([click(), click()]);
  expect(isShownDialedIn()).toBe(false);
  await vi.waitFor(() => expect(requests).toMatchObject([{ value: false }]));
  requests[0]!.answers(503);
  await expect(first).rejects.toThrow('503');
  expect(isShownDialedIn()).toBe(true);
  expect(requests).toHaveLength(1);
});

test('what the server reports meanwhile does not flip the switch, and outweighs a lost answer', async () => {
  const toggling = click();
  await vi.waitFor(() => expect(requests).toHaveLength(1));
  serverReports(true);
  expect(isShownDialedIn()).toBe(false);
  serverReports(false);
  // The report of false has already confirmed what the click asked for, so the 504 doesn't count
  // as a failure and the toggle resolves.
  requests[0]!.answers(504);
  await toggling;
  expect(isShownDialedIn()).toBe(false);
});

// A lone true is older than the click and must not win. After a false, which confirms the click, a
// further true is a real change and does win.
test.each([
  { name: 'a report from before the request', reports: [true], isDialedIn: false },
  { name: 'a change from elsewhere after the request', reports: [false, true], isDialedIn: true },
])('the late answer to dialing out meets $name', async ({ reports, isDialedIn }) => {
  const toggling = click();
  await vi.waitFor(() => expect(requests).toHaveLength(1));
  reports.forEach(serverReports);
  requests[0]!.answers(204);
  await toggling;
  expect(isShownDialedIn()).toBe(isDialedIn);
  expect(requests).toHaveLength(1);
});

test('a late report from before the request does not flip the switch after its answer', async () => {
  const toggling = click();
  await vi.waitFor(() => expect(requests).toHaveLength(1));
  requests[0]!.answers(204);
  await toggling;
  const seen = [isShownDialedIn()];
  // The first true is stale and held back, false confirms the change, and only the true after that
  // flips the switch. The leading false in the expected list is the state right after the answer.
  for (const report of [true, false, true]) {
    serverReports(report);
    seen.push(isShownDialedIn());
  }
  expect(seen).toEqual([false, false, false, true]);
});

test('a change soon after one that the server has reported stands', async () => {
  vi.useFakeTimers();
  const toggling = click();
  await vi.waitFor(() => expect(requests).toHaveLength(1));
  requests[0]!.answers(204);
  await toggling;
  serverReports(false);
  serverReports(true);
  // Any timer the change has left behind within this limit runs now, and it must not put false
  // back over the later report.
  vi.advanceTimersByTime(ECHO_LIMIT_MS);
  expect(isShownDialedIn()).toBe(true);
});
