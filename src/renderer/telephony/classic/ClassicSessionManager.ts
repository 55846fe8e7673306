import type { CallEvent, SessionManager, SessionManagerCallbacks } from '../contracts';
import { SessionConnectionStatus } from '../contracts';
import { RejectionReason } from '../vocabulary';
import { CallEventSocket, type WebsocketStatus } from './CallEventSocket';
import { type CallEventName, toCallEvent } from './callEvents';
import { callServiceApi } from './callServiceApi';

const connectionStatuses: Record<WebsocketStatus, SessionConnectionStatus> = {
  ONLINE: SessionConnectionStatus.CONNECTED,
  RECONNECTING: SessionConnectionStatus.CONNECTING,
  OFFLINE: SessionConnectionStatus.DISCONNECTED,
};

const TEMPORARILY_UNAVAILABLE = 480;

/** Hands the call service's news to the call manager, which decides what it means for its calls. */
export class ClassicSessionManager implements SessionManager {
  readonly #callbacks: SessionManagerCallbacks;
  readonly #socket: CallEventSocket;
  /** By call id: what to do once its transfer has come to nothing. */
  readonly #transferFailures = new Map<string, () => void>();

  constructor(callbacks: SessionManagerCallbacks) {
    this.#callbacks = callbacks;
    this.#socket = new CallEventSocket({
      onEvent: (name, payload) => this.report(name, toCallEvent(payload)),
      onStatus: (status) => callbacks.onConnectionStatus(connectionStatuses[status]),
    });
  }

  async cleanup(): Promise<void> {
    this.#socket.destroy();
  }

  async forceReconnect(): Promise<void> {
    this.#socket.forceReconnect();
  }

  /** The service takes a refusal for the whole user, so a device that only can't ring itself says nothing. */
  async rejectCall(callId: string, _sipSession?: unknown, statusCode?: number): Promise<void> {
    if (statusCode !== TEMPORARILY_UNAVAILABLE) await callServiceApi.reject(callId, RejectionReason.BUSY);
  }

  /** Returns the stop function. */
  onTransferFailed(callId: string, listener: () => void): () => void {
    this.#transferFailures.set(callId, listener);
    return () => void this.#transferFailures.delete(callId);
  }

  /** Other events don't count here. */
  report(name: CallEventName, event: CallEvent): void {
    if (name === 'CALL_INCOMING_EVENT') void this.#callbacks.onCallReceived(event);
    else if (name === 'CALL_ACCEPTED_EVENT') this.#callbacks.onCallAccepted(event);
    else if (name === 'CALL_TERMINATED_EVENT') this.#callbacks.onCallTerminated(event);
    else if (name === 'CALL_TRANSFER_FAILED_EVENT') this.#transferFailures.get(event.callId)?.();
  }
}
