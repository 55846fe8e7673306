/*
 * Keeps the calls by id from `add` until their cleanup is done, and tells listeners through
 * `changed` when one comes or goes. The end of a call only starts a timer. When it fires, or when
 * `cleanupEnded` or a direct `cleanupCall` comes first, the removal releases the two models and
 * then takes the call out of the map. Until then the call still counts in `size` and `getAll`, so
 * users of this class have to look at its state to tell a running call from an ended one.
 */
import EventEmitter from 'eventemitter3';
import { callLogger } from '@/renderer/core/logging';
import { isSharedChannel } from '@/renderer/store';
import type { CallModel, CallStore } from '../contracts';
import { lastUsedNumberDb } from '../LastUsedNumberDb';
import type { ParticipantContactModel } from '../participantContacts/ParticipantContactModel';
import { type CallError, isOverForUser } from '../vocabulary';

/** Leaves an ended call on screen for its closing animation. */
const CLEANUP_DELAY_MS = 2300;

export interface ManagedCall {
  callModel: CallModel;
  participantContactModel: ParticipantContactModel;
}

interface ManagedCallsEvents {
  changed: () => void;
  onCallError: (error: CallError) => void;
}

/** The live calls, each until some time after its end. */
export class ManagedCalls extends EventEmitter<ManagedCallsEvents> {
  readonly #store: CallStore;
  readonly #calls = new Map<string, ManagedCall>();
  /**
   * Removals in progress. Whoever asks for the same cleanup meanwhile gets the same promise, so
   * the models are released once.
   */
  readonly #runningCleanups = new Map<string, Promise<void>>();
  readonly #scheduledCleanupCalls = new Map<string, ReturnType<typeof setTimeout>>();

  constructor(store: CallStore) {
    super();
    this.#store = store;
  }

  get size(): number {
    return this.#calls.size;
  }

  get(callId: string): ManagedCall | undefined {
    return this.#calls.get(callId);
  }

  getAll(): ManagedCall[] {
    return [...this.#calls.values()];
  }

  add(call: ManagedCall): void {
    const { callModel } = call;
    this.#calls.set(callModel.id, call);
    callModel.on('onShutdown', () => this.scheduleCleanupCall(callModel.id));
    callModel.on('onCallError', (error) => this.emit('onCallError', error));
    this.emit('changed');
  }

  /**
   * May be called repeatedly for one call, by its `onShutdown` and by the manager: the first timer
   * stays, and later requests don't extend it.
   */
  scheduleCleanupCall(callId: string): void {
    const call = this.#calls.get(callId);
    if (!call) return;
    if (this.#isMissedOnSharedChannel(call)) {
      void this.cleanupCall(callId);
      return;
    }
    if (this.#scheduledCleanupCalls.has(callId)) return;
    callLogger.info(`Scheduling cleanup call for ${callId} after ${CLEANUP_DELAY_MS}ms.`);
    this.#scheduledCleanupCalls.set(
      callId,
      setTimeout(() => void this.cleanupCall(callId), CLEANUP_DELAY_MS),
    );
  }

  /** Ends the closing animation of ended calls early, as their place is needed. */
  async cleanupEnded(): Promise<void> {
    // The timers of these calls are cleared in `#remove`, so none of them fires later for a call
    // that has already gone.
    const ended = this.getAll().filter(({ callModel }) => isOverForUser(callModel.getState()));
    await Promise.all(ended.map(({ callModel }) => this.cleanupCall(callModel.id)));
  }

  cleanupCall(callId: string): Promise<void> {
    const call = this.#calls.get(callId);
    if (!call) return Promise.resolve();
    // `#remove` runs up to its first await before the next line, and takes itself out of the map
    // only after that, so the entry set here doesn't stay behind.
    const running = this.#runningCleanups.get(callId) ?? this.#remove(callId, call);
    this.#runningCleanups.set(callId, running);
    return running;
  }

  async shutdown(): Promise<void> {
    for (const timer of this.#scheduledCleanupCalls.values()) clearTimeout(timer);
    this.#scheduledCleanupCalls.clear();
    const calls = this.getAll();
    // Emptied before the release, so a removal that is still running finds nothing to delete and
    // reports no change.
    this.#calls.clear();
    this.removeAllListeners();
    await Promise.all(calls.map(release));
  }

  async #remove(callId: string, call: ManagedCall): Promise<void> {
    callLogger.info(`Cleaning up call ${callId}.`);
    clearTimeout(this.#scheduledCleanupCalls.get(callId));
    this.#scheduledCleanupCalls.delete(callId);
    // Has to come before `release`, which destroys the contact model that is asked here.
    rememberNumber(call);
    await release(call);
    this.#runningCleanups.delete(callId);
    // A call that stayed here would keep the user from every later one.
    if (this.#calls.delete(callId)) this.emit('changed');
  }

  /** A colleague took it or the caller gave up: nothing to show for it here. */
  #isMissedOnSharedChannel({ callModel }: ManagedCall): boolean {
    const { direction, establishedAt, channelId } = callModel.getCallInfo();
    const { channels } = this.#store.getState().account;
    return (
      direction === 'INCOMING' &&
      establishedAt === null &&
      isSharedChannel(channels.find(({ id }) => id === channelId))
    );
  }
}

async function release({ callModel, participantContactModel }: ManagedCall): Promise<void> {
  // Errors are still heard: the refusal of a hang-up may come after the call has left the screen.
  callModel.removeAllListeners('onStateChange').removeAllListeners('onShutdown');
  participantContactModel.destroyAndCleanup();
  try {
    // A failure ends here, so that `#remove` goes on and deletes the call.
    await callModel.shutdown();
  } catch (error) {
    callLogger.error(`Error cleaning up call ${callModel.id}`, error);
  }
}

/**
 * Nobody waits for this: the cleanup goes on while the contact is looked up, and without a contact
 * nothing is saved.
 */
function rememberNumber({ callModel, participantContactModel }: ManagedCall): void {
  const { channelId, initialParticipant } = callModel.getCallInfo();
  participantContactModel
    .getContact()
    .then(
      (contact) => contact && lastUsedNumberDb.save(contact.id, channelId, initialParticipant.phoneNumber),
    )
    .catch((error) => callLogger.debug('Could not save the last used number', error));
}
