import EventEmitter from 'eventemitter3';
import type { Channel } from 'pusher-js';
import { callLogger, wsLogger } from '@/renderer/core/logging';
import { toE164 } from '@/renderer/core/numbers/phoneNumbers';
import { within } from '@/renderer/core/waiting';
import { CallError, CallErrorCode } from '../vocabulary';
import type { TransferClient } from './TransferClient';
import {
  type TransferEventName,
  type TransferEvents,
  type TransferParticipantRole,
  transferEventNames,
  transferEventSchemas,
} from './transferEvents';

const HELD_EVENT_LIFETIME_MS = 5000;
const MAX_HELD_EVENTS = 20;
/** A PBX that doesn't answer keeps nobody waiting, neither for a transfer nor for the end of the call. */
const ANSWER_LIMIT_MS = 10_000;

export interface TransferSessionOptions {
  sessionId: string;
  ownPhoneNumber: string;
  channelId: string;
  phoneNumberRegion: string;
  client: TransferClient;
  /** The call's push channel; without one the PBX reports nothing about a transfer. */
  channel?: Pick<Channel, 'bind' | 'unbind'>;
}

type AnyTransferEvent = TransferEvents[TransferEventName];

type TransferSessionEvents = {
  [Name in TransferEventName]: (event: TransferEvents[Name]) => void;
} & {
  /** Another transfer, or none, is the active one now. */
  TransferUpdate: () => void;
};

/** Keeps the one warm transfer that a call can have and passes on what the PBX reports about it. */
export class TransferSession extends EventEmitter<TransferSessionEvents> {
  #options: TransferSessionOptions;
  #transferId: string | undefined;
  #knownIds = new Set<string>();
  #role: TransferParticipantRole | undefined;
  /** Set while the PBX hasn't answered yet under which id the transfer runs. */
  #startRequest: Promise<string> | undefined;
  #stopRequest: Promise<void> | undefined;
  #heldEvents: { name: TransferEventName; event: AnyTransferEvent; receivedAt: number }[] = [];
  #handlers = transferEventNames.map(
    (name) => [name, (payload: unknown) => this.#receive(name, payload)] as const,
  );

  constructor(options: TransferSessionOptions) {
    super();
    this.#options = options;
    for (const [name, handler] of this.#handlers) options.channel?.bind(name, handler);
  }

  get transferId(): string | undefined {
    return this.#transferId;
  }

  get transferType(): TransferClient['type'] {
    return this.#options.client.type;
  }

  /** Also after its end. */
  get hasBegun(): boolean {
    return this.#role !== undefined;
  }

  getCurrentRole(): TransferParticipantRole | undefined {
    return this.#role;
  }

  isConcierge(): boolean {
    return this.#role === 'CONCIERGE';
  }

  /** Throws when there is no number to transfer to. */
  prepareTransfer(number: string): { transferId: string; targetNumber: string } {
    if (!number) throw new Error('Invalid phone number');
    return { transferId: crypto.randomUUID(), targetNumber: this.#parseNumber(number) };
  }

  async startTransfer(transferId: string, targetNumber: string, note?: string): Promise<string> {
    const { client, sessionId, ownPhoneNumber, channelId } = this.#options;
    this.#activate(transferId);
    this.#role = 'CONCIERGE';
    const started = client.startTransfer({
      transferId,
      sessionId,
      targetNumber,
      ownNumber: ownPhoneNumber ? this.#parseNumber(ownPhoneNumber) : undefined,
      channelId: channelId || undefined,
      note: note || undefined,
    });
    const request = within(ANSWER_LIMIT_MS, started, () => {
      // It may begin after all, when nobody expects it any more.
      started.then((lateId) => client.stopTransfer(sessionId, lateId)).catch(() => {});
      throw new Error('The PBX has not answered in time');
    });
    this.#startRequest = request;
    try {
      const confirmedId = await request;
      this.#startRequest = undefined;
      this.#knownIds.add(confirmedId);
      if (this.#transferId === transferId) this.#transferId = confirmedId;
      this.#replay(confirmedId);
      return confirmedId;
    } catch (error) {
      this.#startRequest = undefined;
      // Telemetry gets the text alone, and wouldn't know a short number in it from a status.
      callLogger
        .withContext({ transferId })
        .error(`Could not start warm transfer for call ${sessionId} to`, targetNumber, error);
      if (this.#transferId === transferId) this.#transferId = undefined;
      throw new CallError(CallErrorCode.TRANSFER_INTIATION_FAILED, 'Could not start warm transfer', error);
    }
  }

  /**
   * Waits until the PBX knows of the transfer and its target, or of its abortion: a hang-up that overtakes this would
   * end the first party's call, or connect them with the target after all. Gives false when the PBX has refused, or
   * has ended the transfer meanwhile.
   */
  async whenSettled(): Promise<boolean> {
    const wasRunning = this.#transferId !== undefined;
    const settled = Promise.allSettled([
      this.#startRequest,
      this.#options.client.whenTargetKnown?.(),
      this.#stopRequest,
    ]);
    await within(ANSWER_LIMIT_MS, settled, () => {});
    return wasRunning === (this.#transferId !== undefined);
  }

  stopTransfer(): Promise<void> {
    this.#stopRequest = this.#stop();
    return this.#stopRequest;
  }

  async switchActiveLine(returnToInitial: boolean): Promise<void> {
    const { client, sessionId } = this.#options;
    await this.whenSettled();
    if (this.#transferId) await client.switchActiveLine(sessionId, this.#transferId, returnToInitial);
  }

  async startConference(): Promise<void> {
    const { client, sessionId } = this.#options;
    await this.whenSettled();
    const transferId = this.#transferId;
    if (!transferId) return;
    await client.startConference(sessionId, transferId);
    callLogger.info(
      `Conference started successfully with transferID: ${transferId} and sessionId: ${sessionId}`,
    );
  }

  /**
   * Adopts the transfer that an incoming call is part of. The snapshot that came with its id is older than
   * the events held back since, so `applySnapshot` runs before they are replayed.
   */
  initializeFromMetadata(
    transferId: string,
    ownRole: TransferParticipantRole,
    applySnapshot?: () => void,
  ): boolean {
    if (this.#transferId) {
      callLogger.warn(
        `Skipping transfer metadata initialization for ${transferId} because transfer ${this.#transferId} is already active`,
      );
      return false;
    }
    this.#activate(transferId);
    this.#role = ownRole;
    applySnapshot?.();
    this.#replay(transferId);
    this.emit('TransferUpdate');
    return true;
  }

  /** The PBX has ended the transfer. */
  forgetTransfer(): void {
    this.#transferId = undefined;
    this.emit('TransferUpdate');
  }

  cleanup(): void {
    this.#options.client.cancelPending?.();
    this.#transferId = undefined;
    this.#heldEvents = [];
    for (const [name, handler] of this.#handlers) this.#options.channel?.unbind(name, handler);
    this.removeAllListeners();
  }

  async #stop(): Promise<void> {
    const { client, sessionId } = this.#options;
    const stoppedId = this.#transferId;
    if (!stoppedId) return;
    const startRequest = this.#startRequest;
    this.#transferId = undefined;
    this.emit('TransferUpdate');
    let confirmedId = stoppedId;
    try {
      // The PBX can only stop what it has given an id; a transfer that never began needs no stop.
      if (startRequest) {
        const startedId = await startRequest.catch(() => undefined);
        if (!startedId) return;
        confirmedId = startedId;
      }
      await client.stopTransfer(sessionId, confirmedId);
    } catch (error) {
      this.#transferId ??= confirmedId;
      this.emit('TransferUpdate');
      callLogger.error(`Could not stop transfer for call ${sessionId}`, error);
      throw error;
    }
  }

  #activate(transferId: string): void {
    this.#transferId = transferId;
    this.#knownIds.add(transferId);
  }

  #parseNumber(number: string): string {
    return /^\+?\d{1,15}$/.test(number) ? toE164(number, this.#options.phoneNumberRegion) : number;
  }

  #receive(name: TransferEventName, payload: unknown): void {
    const result = transferEventSchemas[name].safeParse(payload);
    if (!result.success) {
      wsLogger.warn(`Received invalid transfer event ${name}. Skipping event…`, result.error, payload);
      return;
    }
    wsLogger.info(`Received transfer event ${name}`, result.data);
    this.#forward(name, result.data);
  }

  #forward(name: TransferEventName, event: AnyTransferEvent): void {
    const { transferId } = event;
    if (transferId === this.#transferId) {
      this.#emitEvent(name, event);
      if (name === 'TransferFailed' || name === 'TransferFinished') this.forgetTransfer();
    } else if (!this.#transferId && this.#knownIds.has(transferId)) {
      this.#emitEvent(name, event);
    } else if (!this.#transferId || this.#startRequest) {
      // The answer that names this transfer may still be on its way.
      wsLogger.info(`Buffering transfer event ${name} (${transferId}) until transferId is known`);
      this.#dropOldEvents();
      this.#heldEvents.push({ name, event, receivedAt: Date.now() });
      this.#heldEvents = this.#heldEvents.slice(-MAX_HELD_EVENTS);
    } else {
      wsLogger.info(
        `Skipping transfer event ${name} (${transferId}) because it's not the active transfer (${this.#transferId})`,
      );
    }
  }

  #replay(transferId: string): void {
    this.#dropOldEvents();
    const isWanted = ({ event }: { event: AnyTransferEvent }) => event.transferId === transferId;
    const events = this.#heldEvents.filter(isWanted);
    this.#heldEvents = this.#heldEvents.filter((held) => !isWanted(held));
    for (const { name, event } of events) {
      wsLogger.info(`Replaying buffered transfer event ${name} (${transferId})`);
      this.#forward(name, event);
    }
  }

  #dropOldEvents(): void {
    const oldest = Date.now() - HELD_EVENT_LIFETIME_MS;
    this.#heldEvents = this.#heldEvents.filter(({ receivedAt }) => receivedAt >= oldest);
  }

  /** The name decides the event's type, which the compiler can't follow through a union. */
  #emitEvent(name: TransferEventName, event: AnyTransferEvent): void {
    (this as EventEmitter<Record<string, (event: AnyTransferEvent) => void>>).emit(name, event);
  }
}
