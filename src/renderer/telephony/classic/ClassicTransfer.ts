/*
 * Runs the warm transfer of one answered call: a TransferSession keeps track of it, and its
 * sequences leave as key presses through the call's own DTMF queue. Starting, stopping and opening
 * a conference set the call's state before the PBX request has settled and correct it afterwards
 * where needed. As the call can change state while a request runs, such a correction applies only
 * if the state set before is still there. Requests that fail are logged and handed to the call's
 * reportError rather than thrown.
 */
import { callLogger } from '@/renderer/core/logging';
import { createClassicTransferClient } from '../transfer/classicTransferClient';
import { TransferSession } from '../transfer/TransferSession';
import {
  CallError,
  CallErrorCode,
  CallModelState,
  type CallParticipant,
  type CallTransfer,
  isOverForUser,
} from '../vocabulary';
import type { ClassicCallSession } from './ClassicCallSession';

/**
 * getState has to give the state of the moment, since it is asked again after awaited requests.
 */
interface TransferringCall {
  getState(): CallModelState;
  getInitialParticipant(): CallParticipant;
  setState(state: CallModelState): void;
  unhold(): Promise<void>;
  reportError(error: unknown): void;
}

/** The warm transfer of one call, steered by DTMF codes. Of its course the PBX only tells that it has failed. */
export class ClassicTransfer {
  readonly #call: TransferringCall;
  readonly #callSession: ClassicCallSession;
  readonly #session: TransferSession;

  constructor(call: TransferringCall, callSession: ClassicCallSession) {
    this.#call = call;
    this.#callSession = callSession;
    const { inboxEventIdentifier, ownPhoneNumber, phoneNumberRegion } = callSession.options;
    // The queue debounces: a sequence pressed within 550 ms of other keys leaves joined to them,
    // and its promise settles with that batch.
    this.#session = new TransferSession({
      sessionId: inboxEventIdentifier.docId,
      ownPhoneNumber,
      channelId: inboxEventIdentifier.channelId,
      phoneNumberRegion,
      client: createClassicTransferClient(
        (sequence) => callSession.pressKeys(sequence),
        (error) => this.#report('Could not dial the target of the transfer', error),
      ),
    });
  }

  get info(): CallTransfer | undefined {
    const { transferId, transferType } = this.#session;
    return transferId ? { transferId, type: transferType } : undefined;
  }

  get hasBegun(): boolean {
    return this.#session.hasBegun;
  }

  whenSettled(): Promise<boolean> {
    return this.#session.whenSettled();
  }

  async start(number: string): Promise<void> {
    const { id } = this.#callSession.options;
    // This one is thrown at the caller, unlike the failures further down, which go to reportError.
    if (this.#call.getInitialParticipant().establishedAt === null) {
      throw new CallError(CallErrorCode.TRANSFER_FAILED, 'Cannot transfer a call that nobody has answered');
    }
    // The PBX runs one at a time, and would leave the first party with whoever was called before.
    if (this.#session.transferId && !(await this.#stop())) return;
    callLogger.info('Starting warm transfer', { callId: id, callee: number });
    try {
      await this.#call.unhold();
      // Has to follow the unhold, because the call can end while that is awaited and the target
      // would then be dialled for nobody.
      if (isOverForUser(this.#call.getState())) throw new Error('The call has ended');
      const { transferId, targetNumber } = this.#session.prepareTransfer(number);
      // Kept as a promise so that the state can change while the request still runs; the await
      // below brings a failure into the catch.
      const started = this.#session.startTransfer(transferId, targetNumber);
      // Tells the screens, which now have to find the transfer.
      this.#call.setState(CallModelState.WarmTransferIniated);
      await started;
    } catch (error) {
      callLogger.error(`Could not start warm transfer for call ${id}`, error);
      this.#session.cleanup();
      // Does nothing when the failure came before the state was set, for example when the unhold
      // was refused.
      this.#return(CallModelState.WarmTransferIniated, CallModelState.Established);
      this.#call.reportError(
        new CallError(CallErrorCode.TRANSFER_INTIATION_FAILED, 'Could not start warm transfer', error),
      );
    }
  }

  async stop(): Promise<void> {
    await this.#stop();
  }

  async #stop(): Promise<boolean> {
    const { id } = this.#callSession.options;
    callLogger.info(`Stopping warm transfer for call ${id}`);
    const previous = this.#call.getState();
    // Only started here, so that the user is back in the established call at once. #attempt turns
    // a rejection into false, so the promise can wait.
    const stopped = this.#attempt(`Could not stop transfer for call ${id}`, () =>
      this.#session.stopTransfer(),
    );
    this.#call.setState(CallModelState.Established);
    if (await stopped) return true;
    // A refused stop during a conference goes ConferenceConnected, Established,
    // ConferenceConnected.
    this.#return(CallModelState.Established, previous);
    return false;
  }

  /** The target can't be reached or has left, and the user is back with the first party. */
  fail(): void {
    if (!this.info) return;
    // Read before the state is overwritten: the end of a conference is no error to the user, a
    // failed transfer is.
    const wasConference = this.#call.getState() === CallModelState.ConferenceConnected;
    this.#session.forgetTransfer();
    this.#call.setState(CallModelState.Established);
    if (wasConference) return;
    this.#call.reportError(new CallError(CallErrorCode.TRANSFER_FAILED, 'Transfer failed'));
  }

  async switchParticipants(): Promise<void> {
    if (!this.#session.transferId) return;
    const { id } = this.#callSession.options;
    callLogger.info(`Switching participants for call ${id}`);
    await this.#attempt(`Could not switch active line for call ${id}`, () =>
      this.#session.switchActiveLine(true),
    );
  }

  async startConference(): Promise<void> {
    const { id } = this.#callSession.options;
    callLogger.info(`Starting conference for call ${id}`);
    const previous = this.#call.getState();
    this.#call.setState(CallModelState.ConferenceConnecting);
    const isStarted = await this.#attempt(`Could not start conference for call ${id}`, () =>
      this.#session.startConference(),
    );
    // If fail() runs during the request, it has already set Established, and #return then leaves
    // that alone.
    const next = isStarted ? CallModelState.ConferenceConnected : previous;
    // The transfer itself may have been refused meanwhile.
    this.#return(CallModelState.ConferenceConnecting, this.info ? next : CallModelState.Established);
  }

  cleanup(): void {
    this.#session.cleanup();
  }

  async #attempt(failure: string, request: () => Promise<void>): Promise<boolean> {
    try {
      await request();
      return true;
    } catch (error) {
      this.#report(failure, error);
      return false;
    }
  }

  #report(failure: string, error: unknown): void {
    callLogger.error(failure, error);
    this.#call.reportError(new CallError(CallErrorCode.TRANSFER_FAILED, failure, error));
  }

  /** The call may have ended, or gone on, while the PBX was asked. */
  #return(from: CallModelState, to: CallModelState): void {
    if (this.#call.getState() === from) this.#call.setState(to);
  }
}
