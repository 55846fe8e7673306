/*
 * Runs `SipRegistration` against an in-memory client and fake timers, so that minutes of retries
 * pass at once. Before each test a registration is started and is already connected and
 * registered. The tests then break the shared `server` or the newest client, move the clock, and
 * compare the clients created and the statuses shown. Creating a client counts as one full
 * rebuild, while repairs in place raise the counters of the same client.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { reconnectDelayMs } from './reconnectDelay';
import type { SipConnectionEvents } from './SipClient';
import { type RegisteringClient, SipRegistration } from './SipRegistration';

const CREDENTIALS = {
  id: 'extension',
  username: 'w101',
  password: 'first',
  sipServer: 'pbx.test',
  sipServerWebsocketUrl: 'wss://pbx.test/sip',
};

/** A client whose server does what the test says. */
class FakeClient implements RegisteringClient {
  /**
   * One object shared by all clients of a test, so flipping it also changes what existing clients
   * meet on their next `connect`.
   */
  readonly #server: { isReachable: boolean };
  isConnected = false;
  hasActiveSessions = false;
  isRetired = false;
  /** The socket looks open but carries nothing any more. */
  isHalfOpen = false;
  connections = 0;
  registrations = 0;

  constructor(
    readonly events: SipConnectionEvents,
    server: { isReachable: boolean },
  ) {
    this.#server = server;
  }

  async connect() {
    // Counted before the server is looked at, so failed attempts count too.
    this.connections++;
    if (!this.#server.isReachable) throw new Error('unreachable');
    this.isConnected = true;
    // Fires inside `connect`, and the registration answers with `register` right away: when
    // `connect` resolves, the fake is registered already.
    this.events.onConnected();
  }
  async check() {
    if (this.isHalfOpen) this.dropsSocket();
  }
  async register() {
    this.registrations++;
    this.events.onRegistered();
  }
  async unregister() {
    // The library tells about its own un-REGISTER like about a lapse.
    this.events.onUnregistered();
  }
  async disconnect() {
    this.isConnected = false;
    this.events.onDisconnected();
  }
  /**
   * Closes at once even while `hasActiveSessions` is set, unlike `SipClient`, which waits for its
   * last call.
   */
  async retire() {
    this.isRetired = true;
    await this.disconnect();
  }
  dropsSocket() {
    this.isConnected = false;
    this.events.onDisconnected(new Error('closed'));
  }
}

const server = { isReachable: true };
let clients: FakeClient[] = [];
let statuses: string[] = [];
let registration: SipRegistration<FakeClient>;
const latest = () => clients.at(-1)!;

beforeEach(async () => {
  vi.useFakeTimers();
  server.isReachable = true;
  clients = [];
  statuses = [];
  registration = new SipRegistration({
    // Ignores the credentials; the different passwords in the tests only tell the starts apart for
    // the reader.
    createClient: (_credentials, events) => {
      clients.push(new FakeClient(events, server));
      return latest();
    },
    onStatus: (status) => statuses.push(status),
  });
  await registration.start(CREDENTIALS);
});
afterEach(() => vi.useRealTimers());

test('the waits between attempts grow to a minute', () => {
  const delays = [-1, 0, 1, 2, 3, 4, 5, 6, 7, 8, 100].map(reconnectDelayMs);
  expect(delays).toEqual([0, 0, 500, 1000, 5000, 10_000, 20_000, 40_000, 60_000, 60_000, 60_000]);
});

test('a lost server is tried again after the growing waits and shown as lost after six seconds', async () => {
  expect(statuses).toEqual(['CONNECTED']);
  server.isReachable = false;
  latest().dropsSocket();
  // One millisecond short of the status delay, which counts from the loss and isn't restarted by
  // the failed attempts in between.
  await vi.advanceTimersByTimeAsync(5999);
  expect(statuses).toEqual(['CONNECTED']);
  await vi.advanceTimersByTimeAsync(1);
  expect(statuses).toEqual(['CONNECTED', 'DISCONNECTED']);
  // Attempts after 0, 500, 1500 and 6500 ms.
  expect(clients).toHaveLength(4);
  await vi.advanceTimersByTimeAsync(500);
  expect(clients).toHaveLength(5);
  server.isReachable = true;
  // The failure at 6500 ms was the fourth retry, so the next wait is 10 s and ends exactly here.
  await vi.advanceTimersByTimeAsync(10_000);
  expect(statuses).toEqual(['CONNECTED', 'DISCONNECTED', 'CONNECTED']);
});

test('its own teardown starts nothing, and of several starts only the newest connects', async () => {
  await Promise.all([
    registration.start({ ...CREDENTIALS, password: 'second' }),
    registration.start({ ...CREDENTIALS, password: 'third' }),
  ]);
  await vi.advanceTimersByTimeAsync(120_000);
  // The second client is created and retired without a single connection, because the third had
  // replaced it before its turn came.
  expect(clients.map(({ connections, isRetired }) => [connections, isRetired])).toEqual([
    [1, true],
    [0, true],
    [1, false],
  ]);
  expect(new Set(statuses)).toEqual(new Set(['CONNECTED']));
});

test('during a call the same client comes back, by a new socket or just a new registration', async () => {
  const client = latest();
  client.hasActiveSessions = true;
  client.dropsSocket();
  await vi.advanceTimersByTimeAsync(0);
  expect([client.connections, client.registrations]).toEqual([2, 2]);
  // The socket is still open, so only the registrations go up, from 2 to 3.
  client.events.onUnregistered();
  await vi.advanceTimersByTimeAsync(0);
  expect([client.connections, client.registrations]).toEqual([2, 3]);
  expect(clients).toHaveLength(1);
});

test('a refused registration waits for the lapse that follows, a busy server is asked again', async () => {
  // Replaces the method on this one client; the client built after the 503 registers normally.
  latest().register = async () => latest().events.onRegisterRejected(403);
  latest().events.onConnected();
  await vi.advanceTimersByTimeAsync(120_000);
  expect(clients).toHaveLength(1);
  latest().events.onRegisterRejected(503);
  await vi.advanceTimersByTimeAsync(0);
  expect(clients).toHaveLength(2);
});

test('a sleeping computer un-registers and registers again when it wakes', async () => {
  await registration.suspend();
  // The un-REGISTER and the disconnect do arm the reconnect timer, but it finds the registration
  // suspended and builds nothing.
  await vi.advanceTimersByTimeAsync(120_000);
  expect(clients).toHaveLength(1);
  registration.forceReconnect();
  await vi.advanceTimersByTimeAsync(0);
  expect(clients).toHaveLength(2);
  expect(statuses.at(-1)).toBe('CONNECTED');
});

test('a socket that died while the computer slept is replaced at once', async () => {
  registration.forceReconnect();
  await vi.advanceTimersByTimeAsync(0);
  expect(clients).toHaveLength(1);
  latest().isHalfOpen = true;
  registration.forceReconnect();
  // The check runs at 0 ms and uses up the first attempt, so the rebuild after the dropped socket
  // waits 500 ms.
  await vi.advanceTimersByTimeAsync(500);
  expect(clients).toHaveLength(2);
});

test('new credentials whose first connect fails are tried again, and not shown as connected', async () => {
  server.isReachable = false;
  await registration.start({ ...CREDENTIALS, password: 'second' });
  await vi.advanceTimersByTimeAsync(6000);
  expect(statuses.at(-1)).toBe('DISCONNECTED');
  server.isReachable = true;
  // Attempts fail at 0, 500 and 1500 ms; this step reaches the one at 6500 ms.
  await vi.advanceTimersByTimeAsync(500);
  expect([latest().registrations, statuses.at(-1)]).toEqual([1, 'CONNECTED']);
});
