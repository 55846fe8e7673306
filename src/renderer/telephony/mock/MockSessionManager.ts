/*
 * Passes events from a test straight to the callbacks it was built with. The contract's own
 * methods resolve without doing anything, so it starts no traffic.
 */
import type {
  CallEvent,
  SessionConnectionStatus,
  SessionManager,
  SessionManagerCallbacks,
} from '../contracts';

/** Reports what it is fed, and nothing by itself. */
export class MockSessionManager implements SessionManager {
  readonly #callbacks: SessionManagerCallbacks;

  constructor(callbacks: SessionManagerCallbacks) {
    this.#callbacks = callbacks;
  }

  async cleanup() {}
  async forceReconnect() {}
  async rejectCall() {}

  /**
   * Hands back the callback's promise, so a test can wait until an incoming call has been dealt
   * with.
   */
  emitIncoming(callEvent: CallEvent): Promise<void> {
    return this.#callbacks.onCallReceived(callEvent);
  }

  emitAccepted(callEvent: CallEvent): void {
    this.#callbacks.onCallAccepted(callEvent);
  }

  emitTerminated(callEvent: CallEvent): void {
    this.#callbacks.onCallTerminated(callEvent);
  }

  emitConnection(status: SessionConnectionStatus): void {
    this.#callbacks.onConnectionStatus(status);
  }
}
