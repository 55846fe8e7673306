/*
 * Builds a client from the credentials, and repairs or replaces it whenever its connection or
 * registration lapses. Events of the current client set a state, which is reported as a delayed
 * status, and lapses arm a single reconnect timer. When that fires, the state decides: nothing
 * while suspended, a probe while registered, a repair in place during a call, otherwise a new
 * `start`. A new client becomes current before the old one is torn down, so late events of the old
 * one change nothing.
 */
import pLimit from 'p-limit';
import { callLogger } from '@/renderer/core/logging';
import type { AppExtension } from '@/renderer/store';
import { SessionConnectionStatus } from '../contracts';
import { reconnectDelayMs } from './reconnectDelay';
import type { SipClient, SipConnectionEvents } from './SipClient';

/** A short gap in the registration isn't worth showing. */
const STATUS_DELAY_MS = 6000;

/**
 * Finer than the status shown: `CONNECTED` means an open socket without a registration yet, hence
 * its status is still `CONNECTING`.
 */
type SipConnectionState = 'INITIAL' | 'CONNECTED' | 'REGISTERED' | 'UNREGISTERED' | 'DISCONNECTED';

const statusOf: Record<SipConnectionState, SessionConnectionStatus> = {
  INITIAL: SessionConnectionStatus.CONNECTING,
  CONNECTED: SessionConnectionStatus.CONNECTING,
  REGISTERED: SessionConnectionStatus.CONNECTED,
  UNREGISTERED: SessionConnectionStatus.DISCONNECTED,
  DISCONNECTED: SessionConnectionStatus.DISCONNECTED,
};

/** What the registration uses of a client. */
export type RegisteringClient = Pick<
  SipClient,
  | 'isConnected'
  | 'hasActiveSessions'
  | 'connect'
  | 'check'
  | 'register'
  | 'unregister'
  | 'disconnect'
  | 'retire'
>;

export interface SipRegistrationOptions<Client extends RegisteringClient> {
  /**
   * Must not fire an event before it returns: the handlers refer to the client that is still being
   * assigned, and reading it then throws.
   */
  createClient(credentials: AppExtension, events: SipConnectionEvents): Client;
  /**
   * May get the same status several times in a row, for instance `CONNECTED` after each new
   * registration.
   */
  onStatus(status: SessionConnectionStatus): void;
}

/** Keeps the user's extension registered, whatever the network does, and never at the cost of a running call. */
export class SipRegistration<Client extends RegisteringClient = SipClient> {
  readonly #options: SipRegistrationOptions<Client>;
  /**
   * Kept for the rebuilds that the timer starts.
   */
  #credentials: AppExtension | null = null;
  /** Events of any other client don't count. */
  #client: Client | undefined;
  /** The PBX gets to know a new client once the earlier ones are gone. */
  readonly #inTurn = pLimit(1);
  #state: SipConnectionState = 'INITIAL';
  #statusTimer: ReturnType<typeof setTimeout> | undefined;
  #reconnectTimer: ReturnType<typeof setTimeout> | undefined;
  /**
   * Timer runs since the last registration or forced reconnect; it picks the next wait.
   */
  #attempts = 0;
  /**
   * Looked at when the timer fires, not when it is armed.
   */
  #isSuspended = false;
  #isDisposed = false;

  constructor(options: SipRegistrationOptions<Client>) {
    this.#options = options;
  }

  /**
   * Changes with each rebuild, and may be a client that hasn't connected yet.
   */
  get client(): Client | undefined {
    return this.#client;
  }

  /** Builds a fresh client and connects it; of several starts only the newest gets to connect. */
  async start(credentials: AppExtension | null): Promise<void> {
    this.#credentials = credentials;
    // Nothing to build from, and no retry is armed: the next `start` with credentials has to come
    // from outside.
    if (!credentials) {
      callLogger.info(
        'App extension not loaded yet, cannot start session manager. Waiting for app extension to be loaded...',
      );
      this.#setState('DISCONNECTED');
      return;
    }
    callLogger.info(`${this.#attemptTag}Starting session manager.`);
    this.#isSuspended = false;
    // A retry still pending would tear down the client that is about to be built.
    clearTimeout(this.#reconnectTimer);
    // The new client isn't registered just because the old one was.
    if (this.#state === 'REGISTERED') this.#setState('DISCONNECTED');
    const previous = this.#client;
    // Makes the new client current at once, so an overlapping `start` finds it as its own
    // `previous` and tears it down in turn.
    const client = this.#createClient(credentials);
    if (previous) callLogger.info('Session manager already exists. Stopping and unregistering first...');
    await this.#inTurn(tearDown, previous);
    // The wait for the teardown leaves time for a newer `start`, a `suspend` or a `dispose`.
    if (!this.#isCurrent(client) || this.#isSuspended) return;
    try {
      await client.connect();
    } catch (error) {
      if (!this.#isCurrent(client)) return;
      callLogger.error(`${this.#attemptTag}Failed to connect to SIP server`, error);
      // Setting the state again would restart the status delay. With attempts failing at 0, 500,
      // 1500 and 6500 ms, the loss would show after 12.5 s instead of 6 s.
      if (this.#state !== 'DISCONNECTED') this.#setState('DISCONNECTED');
      this.#scheduleReconnect();
    }
  }

  /**
   * Doesn't always rebuild: a registered client is only probed. Going through the timer replaces a
   * longer wait and merges calls made in quick succession.
   */
  forceReconnect(): void {
    callLogger.info('Force reconnect of session manager called.');
    this.#isSuspended = false;
    this.#attempts = 0;
    this.#scheduleReconnect(0);
  }

  /** Un-registers until the next `start` or `forceReconnect`, as when the computer goes to sleep. */
  async suspend(): Promise<void> {
    callLogger.info('ZelSessionManager shutdown called.');
    // Set before the client is closed, since its events arm the timer again; the flag turns that
    // run into a no-op.
    this.#isSuspended = true;
    clearTimeout(this.#reconnectTimer);
    const client = this.#client;
    if (!client) return;
    // Comes before the disconnect because an un-REGISTER needs the open socket.
    await logFailure('Error during unregister of session manager:', client.unregister());
    await logFailure('Error during disconnect of session manager:', client.disconnect());
  }

  async dispose(): Promise<void> {
    this.#isDisposed = true;
    clearTimeout(this.#statusTimer);
    clearTimeout(this.#reconnectTimer);
    // Reads the client only when its turn comes, after the teardowns queued by earlier starts.
    await this.#inTurn(() => tearDown(this.#client));
  }

  get #attemptTag(): string {
    return `[attempts: ${this.#attempts}] `;
  }

  #isCurrent(client: Client): boolean {
    return this.#client === client && !this.#isDisposed;
  }

  #createClient(credentials: AppExtension): Client {
    const whenCurrent =
      <Args extends unknown[]>(handle: (...args: Args) => void) =>
      (...args: Args) => {
        if (this.#isCurrent(client)) handle(...args);
      };
    const client: Client = this.#options.createClient(credentials, {
      onConnected: whenCurrent(() => {
        callLogger.info('onServerConnect called.');
        this.#setState('CONNECTED');
        // Serves new clients and those reconnected during a call alike.
        this.#register(client);
      }),
      onDisconnected: whenCurrent((error?: Error) => {
        callLogger.warn(`${this.#attemptTag}onServerDisconnect called.`, error);
        this.#setState('DISCONNECTED');
        this.#scheduleReconnect();
      }),
      onRegistered: whenCurrent(() => {
        callLogger.info('onRegistered called.');
        this.#setState('REGISTERED');
        clearTimeout(this.#reconnectTimer);
        // The first retry of the next outage then goes out without a wait.
        this.#attempts = 0;
      }),
      onUnregistered: whenCurrent(() => {
        callLogger.info(`${this.#attemptTag}onUnregistered called.`);
        this.#setState('UNREGISTERED');
        this.#scheduleReconnect();
      }),
      onRegisterRejected: whenCurrent((statusCode: number) => {
        // No retry is armed here for other refusals; an `onUnregistered` that follows would arm
        // one.
        if (statusCode !== 503) {
          callLogger.warn(`Received REGISTER reject (status ${statusCode}), not handling.`);
          return;
        }
        callLogger.warn(`${this.#attemptTag}Received REGISTER 503, scheduling reconnect.`);
        this.#scheduleReconnect();
      }),
    });
    this.#client = client;
    return client;
  }

  #register(client: Client): void {
    // Catches a `register` that fails itself; a refusal by the server arrives as
    // `onRegisterRejected`.
    client.register().catch((error: unknown) => {
      if (!this.#isCurrent(client)) return;
      callLogger.warn(`${this.#attemptTag}Could not register`, error);
      this.#scheduleReconnect();
    });
  }

  #scheduleReconnect(delayMs = reconnectDelayMs(this.#attempts)): void {
    if (this.#isDisposed) return;
    callLogger.info(`${this.#attemptTag}Scheduling reconnect in ${delayMs / 1000}s`);
    clearTimeout(this.#reconnectTimer);
    this.#reconnectTimer = setTimeout(() => {
      // Counted on firing, so an un-registration and a disconnect in the same outage re-arm the
      // timer without lengthening the wait.
      this.#attempts += 1;
      callLogger.info(`${this.#attemptTag}Reconnect timeout reached. Attempting reconnect...`);
      void this.#reconnect();
    }, delayMs);
  }

  async #reconnect(): Promise<void> {
    callLogger.info(`${this.#attemptTag}Reconnect of session manager...`);
    const client = this.#client;
    if (this.#isSuspended) {
      callLogger.info('hasBeenTerminated=true. Skipping reconnect.');
    } else if (this.#state === 'REGISTERED') {
      callLogger.info('Session manager is already registered. Skipping reconnect.');
      // A computer that slept or changed its network often comes back with a half-open socket.
      await client?.check();
    } else if (client?.hasActiveSessions) {
      await this.#recoverDuringCall(client);
    } else {
      callLogger.info('Reconnect of session manager, no active call, tearing down and rebuilding UserAgent.');
      await this.start(this.#credentials);
    }
  }

  /** Tearing the client down would end the call. */
  async #recoverDuringCall(client: Client): Promise<void> {
    try {
      // With the socket open only the registration has lapsed. Otherwise `connect` is enough, as
      // `onConnected` registers.
      if (client.isConnected) {
        callLogger.info(
          'Reconnect of session manager with active call, registering UserAgent reusing existing connection (no teardown). Triggered by registration lapse during call.',
        );
        await client.register();
      } else {
        callLogger.info(
          'Reconnect of session manager with active call, reconnecting transport on existing UserAgent (no teardown). onServerConnect will re-register.',
        );
        await client.connect();
      }
    } catch (error) {
      if (!this.#isCurrent(client)) return;
      callLogger.warn(
        `${this.#attemptTag}Non-destructive recovery failed during active call, re-arming.`,
        error,
      );
      // Each failure lengthens the next wait. Once the call is over, the next run rebuilds the
      // client instead.
      this.#scheduleReconnect();
    }
  }

  /** A registration shows at once, any other status is debounced. */
  #setState(state: SipConnectionState): void {
    this.#state = state;
    if (this.#isDisposed) return;
    // A newer state replaces the one waiting to be shown: a loss at 0 s and a registration at 3 s
    // report only `CONNECTED`.
    clearTimeout(this.#statusTimer);
    const status = statusOf[state];
    if (status === SessionConnectionStatus.CONNECTED) this.#options.onStatus(status);
    else this.#statusTimer = setTimeout(() => this.#options.onStatus(status), STATUS_DELAY_MS);
  }
}

/**
 * Un-registers while the socket is open, then retires the client, which keeps a running call
 * alive. Failures are logged, so the queue moves on and the new client still gets to connect.
 */
async function tearDown(client: RegisteringClient | undefined): Promise<void> {
  if (!client) return;
  await logFailure('Error during unregister of session manager:', client.unregister());
  await logFailure('Error during disconnect of session manager:', client.retire());
}

const logFailure = (message: string, work: Promise<void>): Promise<void> =>
  work.catch((error: unknown) => callLogger.warn(message, error));
