/*
 * Checks the live connection against a fake Pusher and a fake power monitor, and the merging of
 * pushed figures against a real query cache. The fakes run synchronously, so a test can emit an
 * event and look at the outcome in the next line. The client's timer and the network are replaced
 * only in the tests that depend on them.
 */
import { QueryClient } from '@tanstack/react-query';
import EventEmitter from 'eventemitter3';
import type Pusher from 'pusher-js';
import { expect, onTestFinished, test, vi } from 'vitest';
import { storeTokens } from '@/renderer/core/auth/tokenStore';
import { ChannelLiveStatsClient } from './ChannelLiveStatsClient';
import { channelAnalyticsQuery, mergeCallEventsAnalyticsToday, mergeWaitingCalls } from './channelAnalytics';

/**
 * Gives an event emitter the method names that the client calls. As `on` returns the emitter,
 * calls of `bind` can be chained.
 */
class Bindable extends EventEmitter {
  bind = this.on;
  unbind_all = this.removeAllListeners;
}

class FakePusher {
  readonly connection = new Bindable();
  readonly channels = new Map<string, Bindable>();
  isOpen = false;
  openings = 0;

  connect() {
    // Counts only the change from closed to open; connecting an open connection again adds
    // nothing.
    if (!this.isOpen) this.openings++;
    this.isOpen = true;
  }
  disconnect = () => {
    this.isOpen = false;
  };
  /**
   * A second subscription returns the existing channel with its handlers, which the test of the
   * failed subscription relies on. `Map.set` returns the map, hence the `get` behind it.
   */
  subscribe = vi.fn((name: string) =>
    this.channels.set(name, this.channel(name) ?? new Bindable()).get(name),
  );
  unsubscribe = (name: string) => this.channels.delete(name);
  channel = (name: string) => this.channels.get(name);

  closesWith = (code: number) => this.connection.emit('error', { type: 'PusherError', data: { code } });
  /**
   * Reaches only channel a, and nobody once that channel has been left.
   */
  sends = (event: string, data?: unknown) => this.channels.get('private-a')?.emit(event, data);
}

function start() {
  const pusher = new FakePusher();
  const power = new EventEmitter();
  // Returns a function that removes the callback, as the client expects from the power monitor.
  const follow = (event: string) => (callback: () => void) => {
    power.on(event, callback);
    return () => void power.off(event, callback);
  };
  const client = new ChannelLiveStatsClient(() => pusher as unknown as Pusher, {
    onPowerMonitorSuspend: follow('sleep'),
    onPowerMonitorResume: follow('wake'),
  });
  client.subscribe(['a', 'b']);
  return { pusher, power, client };
}

const about = { accountId: '1', channelId: 'a', updatedAt: 1 };

test('events count as objects and as texts; broken ones are dropped', () => {
  const { pusher, client } = start();
  const counts: number[] = [];
  client.on('onWaitingCalls', ({ waitingCalls }) => counts.push(waitingCalls));
  // The last two are the broken ones: '{' is not valid JSON, and the bare object has no count of
  // waiting calls.
  for (const data of [
    { ...about, waitingCalls: 1 },
    JSON.stringify({ ...about, waitingCalls: 2 }),
    '{',
    about,
  ]) {
    pusher.sends('waitingCalls', data);
  }
  expect(counts).toEqual([1, 2]);
});

test('a changed channel list interrupts none of the channels that stay', () => {
  const { pusher, client } = start();
  const staying = pusher.channel('private-a');
  client.subscribe(['c', 'a']);
  // From a and b to c and a: b is left, a keeps its place and its object, and c is added behind
  // it.
  expect([...pusher.channels.keys()]).toEqual(['private-a', 'private-c']);
  expect(pusher.channel('private-a')).toBe(staying);
  expect(pusher.openings).toBe(1);
});

test('sleep closes the connection; waking opens it and reports the gap, until the client is destroyed', () => {
  const { pusher, power, client } = start();
  const onResubscribed = vi.fn();
  client.on('onResubscribed', onResubscribed);
  // The first success is an ordinary start and reports nothing. Only the second one, after waking,
  // follows a gap.
  pusher.sends('pusher:subscription_succeeded');
  power.emit('sleep');
  expect(pusher.isOpen).toBe(false);
  power.emit('wake');
  expect(pusher.isOpen).toBe(true);
  pusher.sends('pusher:subscription_succeeded');
  expect(onResubscribed.mock.calls).toEqual([['a']]);

  // After this, waking must not open the connection, as the client no longer follows the power
  // monitor.
  client.destroy();
  power.emit('wake');
  expect(pusher.isOpen).toBe(false);
});

test('a failed subscription is tried again while its channel is wanted, and then reports the gap', () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const { pusher, client } = start();
  const onResubscribed = vi.fn();
  client.on('onResubscribed', onResubscribed);
  // Both channels fail, then b is given up before its retry is due.
  for (const channel of pusher.channels.values()) channel.emit('pusher:subscription_error');
  client.subscribe(['a']);
  // Forgets the subscriptions made at the start, so that only the retry is counted: a is asked for
  // again, b is not.
  pusher.subscribe.mockClear();
  vi.runAllTimers();
  expect(pusher.subscribe.mock.calls).toEqual([['private-a']]);
  pusher.sends('pusher:subscription_succeeded');
  expect(onResubscribed.mock.calls).toEqual([['a']]);
});

test('ten cut sockets in a row are reconnected by hand, and a subscription starts the count anew', () => {
  const { pusher } = start();
  pusher.closesWith(4001);
  for (let cut = 0; cut < 12; cut++) pusher.closesWith(1006);
  // The first opening and ten reconnections make 11, although more than ten errors came in. The
  // remaining ones open nothing.
  expect(pusher.openings).toBe(1 + 10);
  // A success starts the count anew, so the next error brings the twelfth opening.
  pusher.sends('pusher:subscription_succeeded');
  pusher.closesWith(4009);
  expect(pusher.openings).toBe(1 + 11);
});

test('pushed figures keep the fetched targets, and make no entry of their own', () => {
  const cache = new QueryClient();
  const { queryKey } = channelAnalyticsQuery('a');
  const event = {
    ...about,
    availabilityRatePercent: 1,
    avgWaitingTimeOfAcceptedCallsMs: 2,
    belowThresholdRatePercent: 3,
    avgHandlingTimeMs: 4,
    avgWaitingTimeOfAllCallsMs: 5,
    waitTimeMaxMs: 6,
  };
  mergeCallEventsAnalyticsToday(cache, event);
  // An event for a channel without fetched figures is dropped, because an entry made from it would
  // lack the targets.
  expect(cache.getQueryData(queryKey)).toBeUndefined();

  cache.setQueryData(queryKey, {
    waitingCalls: 7,
    belowThresholdRatePercent: { value: 0, target: 80, threshold: 20 },
  });
  // The value goes from 0 to 3 while target and threshold stay. A figure that was never fetched
  // gets null as its target, and the waiting calls, which are not in this event, are untouched.
  mergeCallEventsAnalyticsToday(cache, event);
  expect(cache.getQueryData(queryKey)).toMatchObject({
    waitingCalls: 7,
    belowThresholdRatePercent: { value: 3, target: 80, threshold: 20 },
    waitTimeMaxMs: { value: 6, target: null },
  });
});

test('an answer that was on its way does not undo a pushed figure', async () => {
  // Valid for another hour, so the request does not start with expired tokens.
  storeTokens({ accessToken: 'a', refreshToken: 'r', expiresAt: Date.now() + 3_600_000 });
  let answer: ((response: Response) => void) | undefined;
  vi.stubGlobal('fetch', () => {
    return new Promise<Response>((resolve) => {
      answer = resolve;
    });
  });
  onTestFinished(() => void vi.unstubAllGlobals());
  const cache = new QueryClient();
  const fetched = cache.fetchQuery(channelAnalyticsQuery('a'));
  // The request is sent only after some asynchronous steps. Without waiting, the push could come
  // before there is an answer on its way.
  await vi.waitFor(() => expect(answer).toBeDefined());
  mergeWaitingCalls(cache, { ...about, waitingCalls: 2 });
  answer?.(Response.json({ waitingCalls: 1 }));
  // The answer says 1, but the pushed 2 arrived after the request had been sent and wins.
  expect(await fetched).toEqual({ waitingCalls: 2 });
});
