/*
 * Drives the socket against a fake push client and checks how many clients it made, how many are
 * still connected and which status it reported last. Every client the socket creates lands in one
 * shared list, so a test speaks through the newest or through one that was replaced. Power events
 * are captured as plain functions that a test can call.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { PlatformBridge } from '@/renderer/core/platform';
import { CallEventSocket, type WebsocketStatus } from './CallEventSocket';

/** The realtime service as a client sees it. */
const realtime = vi.hoisted(() => ({ clients: [] as FakeClient[] }));

/**
 * Plays client, connection and channel in one: the connection field and subscribe() both give back
 * the same object. So says() reaches a handler wherever the socket has bound it, and clearing the
 * handlers once silences all three roles.
 */
class FakeClient {
  isConnected = true;
  #handlers = new Map<string, ((data?: unknown) => void)[]>();
  connection = this;

  bind(name: string, handler: (data?: unknown) => void) {
    this.#handlers.set(name, [...(this.#handlers.get(name) ?? []), handler]);
    return this;
  }
  unbind = () => this.#handlers.clear();
  unbind_all = this.unbind;
  subscribe = vi.fn(() => this);
  allChannels = () => [];
  disconnect() {
    this.isConnected = false;
  }
  says(name: string, data?: unknown) {
    for (const handler of this.#handlers.get(name) ?? []) handler(data);
  }
}

vi.mock('pusher-js/with-encryption', () => ({
  default: class {
    constructor() {
      const client = new FakeClient();
      realtime.clients.push(client);
      // biome-ignore lint/correctness/noConstructorReturn: the test steers the very client that the socket uses.
      return client;
    }
  },
}));

const latest = () => realtime.clients.at(-1)!;
const countConnected = () => realtime.clients.filter(({ isConnected }) => isConnected).length;
const failWith = (code: number) =>
  latest().says('error', { type: 'PusherError', data: { code, message: 'Refused' } });

let statuses: WebsocketStatus[];
/**
 * Both are overwritten in beforeEach with the callbacks that the socket registers.
 */
let suspend = () => {};
let resume = () => {};
let socket: CallEventSocket;

beforeEach(async () => {
  realtime.clients.length = 0;
  statuses = [];
  vi.spyOn(PlatformBridge, 'onPowerMonitorSuspend').mockImplementation((callback) => {
    suspend = callback;
    return () => {};
  });
  vi.spyOn(PlatformBridge, 'onPowerMonitorResume').mockImplementation((callback) => {
    resume = callback;
    return () => {};
  });
  socket = new CallEventSocket({ onEvent: vi.fn(), onStatus: (status) => statuses.push(status) });
  // The first socket has to import the library before it makes a client. The loaded class stays in
  // the module, so later tests get their client already in the constructor.
  await vi.dynamicImportSettled();
});
afterEach(() => socket.destroy());

test('comes back ten times after a refusal, and again once it was online', () => {
  // Of twelve refusals ten bring a new client: 1 + 10 = 11. The subscription gives back the full
  // allowance, so the next twelve lead to 11 + 10 = 21, again with one connected.
  for (let i = 0; i < 12; i++) failWith(4009);
  expect([realtime.clients.length, countConnected()]).toEqual([11, 1]);
  latest().says('pusher:subscription_succeeded');
  for (let i = 0; i < 12; i++) failWith(1006);
  expect([realtime.clients.length, countConnected()]).toEqual([21, 1]);
});

test('asks again for a refused subscription, unless the connection was replaced', ({ onTestFinished }) => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  latest().says('pusher:subscription_error');
  socket.forceReconnect();
  latest().says('pusher:subscription_error');
  vi.runAllTimers();
  // The first client subscribed once, and its retry came to nothing because it had been replaced.
  // The second subscribed at the start and again after the delay.
  expect(realtime.clients.map(({ subscribe }) => subscribe.mock.calls.length)).toEqual([1, 2]);
});

test('leaves other errors to the realtime client', () => {
  failWith(4200);
  latest().says('error', new Error('Lost'));
  expect(realtime.clients).toHaveLength(1);
});

test('a replaced connection has no say any more', () => {
  const first = latest();
  socket.forceReconnect();
  latest().says('pusher:subscription_succeeded');
  first.says('disconnected');
  expect(statuses.at(-1)).toBe('ONLINE');
});

test('doesn’t trust a connection from before the network was gone', () => {
  window.dispatchEvent(new Event('online'));
  expect([realtime.clients.length, countConnected()]).toEqual([2, 1]);
});

test('is away while the computer sleeps', () => {
  // Resuming without a sleep before it, and each repeated notice, must change nothing: one client
  // from the start and one after the sleep make 2.
  resume();
  suspend();
  suspend();
  expect([countConnected(), statuses.at(-1)]).toEqual([0, 'OFFLINE']);
  resume();
  resume();
  expect([realtime.clients.length, countConnected()]).toEqual([2, 1]);
});
