/*
 * Creates the call engine for the account's current kind, opens its session manager and passes
 * call events on to the callbacks it was given. Each connection has an identity object, and events
 * are forwarded only while that object is the current one. When the kind changes and there are no
 * calls, update drops the connection, makes the other engine and connects again. Status changes
 * are stored and emitted on the way.
 */
import EventEmitter from 'eventemitter3';
import { callLogger } from '@/renderer/core/logging';
import {
  type CallEngine,
  type CallStore,
  SessionConnectionStatus,
  type SessionManager,
  type SessionManagerCallbacks,
} from '../contracts';
import { CallError, CallErrorCode } from '../vocabulary';
import { getCallEngineKind } from './callEngineKind';

export type CreateEngine = (kind: 'classic' | 'zel', store: CallStore) => CallEngine;

interface CallEngineHostOptions {
  store: CallStore;
  createEngine: CreateEngine;
  /**
   * The connection status is left out because the host handles it itself and tells others through
   * statusChanged.
   */
  callbacks: Omit<SessionManagerCallbacks, 'onConnectionStatus'>;
}

/** Holds the engine that the account uses now, and its connection. */
export class CallEngineHost extends EventEmitter<{
  statusChanged: (status: SessionConnectionStatus) => void;
}> {
  readonly #options: CallEngineHostOptions;
  engine: CallEngine;
  status: SessionConnectionStatus = SessionConnectionStatus.CONNECTING;
  /**
   * Undefined after a disconnect or a failed start; reconnect then builds a new one instead of
   * reusing it.
   */
  #sessionManager: SessionManager | undefined;
  /** Changes with every session manager: a replaced one may still report what no longer counts. */
  #connection: object | undefined;

  constructor(options: CallEngineHostOptions) {
    super();
    this.#options = options;
    this.engine = options.createEngine(this.getEngineKind(), options.store);
    // An engine that can't start makes the constructor throw. Nobody can listen yet, so a status
    // reported during this call is found only in the field.
    this.#connect();
  }

  getEngineKind(): 'classic' | 'zel' {
    return getCallEngineKind(this.#options.store.getState());
  }

  getSessionManager(): SessionManager {
    if (this.#sessionManager) return this.#sessionManager;
    throw new CallError(
      CallErrorCode.INVALID_STATE_ERROR,
      `Engine ${this.engine.kind} has no session manager`,
    );
  }

  /** Follows the account to its engine; a running call keeps the one it has. */
  update(hasCalls: boolean): void {
    const kind = this.getEngineKind();
    if (kind === this.engine.kind) return;
    // Nothing here tries again later: the change happens when update is called with no calls left.
    if (hasCalls) {
      callLogger.debug(`Delaying engine change to ${kind} because there are calls.`);
      return;
    }
    callLogger.info(`Changing engine to ${kind} because there are no calls.`);
    // Detaches the old engine before the field changes, so late reports from it can't alter the
    // new engine's status.
    this.disconnect();
    this.engine = this.#options.createEngine(kind, this.#options.store);
    // Precedes the connect, which may itself report a status or end in DISCONNECTED; the other way
    // round, CONNECTING would cover that up.
    this.#changeStatus(SessionConnectionStatus.CONNECTING);
    this.#connect();
  }

  /**
   * Failures are logged and not thrown, also those of a fresh connect, which by then has set the
   * status to DISCONNECTED.
   */
  async reconnect(): Promise<void> {
    callLogger.info(`Reconnect session requested for engine ${this.engine.kind}.`);
    try {
      if (this.#sessionManager) await this.#sessionManager.forceReconnect();
      else this.#connect();
    } catch (error) {
      callLogger.error('Could not reconnect session manager', error);
    }
  }

  disconnect(): void {
    const sessionManager = this.#sessionManager;
    // Cleared before the cleanup starts, so whatever the old manager reports while it shuts down
    // is logged but not forwarded. The cleanup is not awaited, and a second disconnect finds
    // nothing to do.
    this.#connection = undefined;
    this.#sessionManager = undefined;
    if (!sessionManager) return;
    callLogger.info(`Cleaning up session manager for engine ${this.engine.kind}.`);
    sessionManager.cleanup().catch((error) => callLogger.error('Could not cleanup session manager', error));
  }

  #connect(): void {
    const { kind } = this.engine;
    // An empty object equals only itself, which makes it a unique mark for this connection.
    const connection = {};
    // Set before the manager is created, or callbacks that it makes during its creation would
    // count as outdated.
    this.#connection = connection;
    const isCurrent = () => this.#connection === connection;
    const { onCallReceived, onCallAccepted, onCallTerminated, getAudioMedia } = this.#options.callbacks;
    try {
      this.#sessionManager = this.engine.createSessionManager({
        getAudioMedia,
        onCallReceived: async (event, sipSession) => {
          callLogger.info(`Received onCallReceived for call ${event.callId}.`, event);
          // The event is logged above even when it comes from a replaced connection; only the
          // forwarding stops.
          if (isCurrent()) await onCallReceived(event, sipSession);
        },
        onCallAccepted: (event) => {
          callLogger.info(`Received onCallAccepted for call ${event.callId}.`, event);
          if (isCurrent()) onCallAccepted(event);
        },
        onCallTerminated: (event) => {
          callLogger.info(`Received onCallTerminated for call ${event.callId}.`, event);
          if (isCurrent()) onCallTerminated(event);
        },
        onConnectionStatus: (status) => {
          if (isCurrent()) this.#changeStatus(status);
        },
      });
      callLogger.info(`Session manager initialized for engine ${kind}.`);
    } catch (error) {
      const message = `Error initializing session manager for engine ${kind}`;
      callLogger.error(message, error);
      // Listeners learn of the failure before the caller gets the error.
      this.#changeStatus(SessionConnectionStatus.DISCONNECTED);
      throw new CallError(CallErrorCode.SESSION_MANAGER_INITIALIZATION_ERROR, message, error);
    }
  }

  #changeStatus(status: SessionConnectionStatus): void {
    callLogger.info(`SessionManager for engine ${this.engine.kind} changed to status ${status}.`);
    // Stored before the emit, so a listener that reads the field sees the new value. A repeated
    // status is emitted again.
    this.status = status;
    this.emit('statusChanged', status);
  }
}
