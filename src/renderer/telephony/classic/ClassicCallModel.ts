import { beforeLeaving } from '@/renderer/core/auth';
import type { KelmTerminationReason } from '@/renderer/data';
import { BaseCallModel } from '../call/BaseCallModel';
import type { CallModel } from '../contracts';
import type { HeadsetSession } from '../headset/HeadsetSession';
import {
  CallError,
  CallErrorCode,
  type CallInfo,
  CallModelState,
  conferenceCallControls,
  defaultCallControls,
  isConferenceState,
  isTerminalCallState,
  RejectionReason,
  transferCallControls,
} from '../vocabulary';
import type { ClassicAudioSession } from './ClassicAudioSession';
import type { ClassicCallSession } from './ClassicCallSession';
import { ClassicTransfer } from './ClassicTransfer';
import { fixHangingCallLater, followCall } from './callDocuments';

/** What the push channel tells about this call. */
export interface CallPush {
  /** Lets the app go on as if the push had come. */
  reportLost(name: 'CALL_ACCEPTED_EVENT' | 'CALL_TERMINATED_EVENT', reason?: KelmTerminationReason): void;
  /** Returns the stop function. */
  onTransferFailed(listener: () => void): () => void;
}

/** One call that the call service places and routes. */
export class ClassicCallModel extends BaseCallModel implements CallModel {
  readonly #callSession: ClassicCallSession;
  readonly #audioSession: ClassicAudioSession;
  readonly #transfer: ClassicTransfer;
  readonly #push: CallPush;
  /** The service itself misses the audio only after some seconds, in which the other side hears silence. */
  readonly #ignoreLeaving = beforeLeaving(() => this.#endCall().then(() => this.shutdown()));
  #stopFollowing: (() => void) | undefined;
  #shutdown: Promise<void> | undefined;

  constructor(
    callSession: ClassicCallSession,
    audioSession: ClassicAudioSession,
    headsetSession: HeadsetSession,
    push: CallPush,
  ) {
    super(callSession, audioSession, headsetSession);
    this.#callSession = callSession;
    this.#audioSession = audioSession;
    this.#push = push;
    this.#transfer = new ClassicTransfer(this, callSession);
    audioSession.onConnectionLost(this.reportLostAudio);
  }

  getEngine = () => 'corvex' as const;
  getAudioMedia = () => null;

  override getDeviceId(): string {
    return this.#callSession.device.id;
  }

  getCallInfo(): CallInfo {
    const info = this.describe();
    return {
      ...info,
      engine: 'classic',
      participants: [info.initialParticipant],
      transfer: this.#transfer.info,
      allowedActions: this.#getAllowedActions(),
    };
  }

  async prepareIncomingCall(): Promise<void> {
    try {
      if (!this.isIncoming) throw this.#invalidState(`Call ${this.id} is not incoming`);
      await this.#audioSession.createAudioConnection();
      if (isTerminalCallState(this.state)) {
        throw this.#invalidState('Call was terminated right after it was prepared');
      }
      this.ring();
      this.#follow();
    } catch (error) {
      this.logger.error(`Could not prepare incoming call ${this.id}`, error);
      throw this.#giveUp(error);
    }
  }

  async dial(): Promise<void> {
    const { remotePhoneNumber } = this.#callSession.options;
    try {
      if (this.isIncoming) throw this.#invalidState('Call is not outgoing');
      this.logger.info('Dialing call', { callId: this.id, callee: remotePhoneNumber });
      this.play(this.#audioSession.sounds.playRingback());
      await this.#audioSession.createAudioConnection();
      if (this.state !== CallModelState.Initial) {
        throw this.#invalidState('Call in progress before it was dialed');
      }
      await this.#callSession.dial();
      // The news of the end, such as a busy line, may have overtaken the answer; the card has to go on showing it.
      if (this.terminatedAt !== null) return;
      if (isTerminalCallState(this.state)) {
        // The hang-up came before the service knew the call.
        await this.#callSession.hangup();
        throw this.#invalidState('Call was terminated right after it was dialed');
      }
      // The news that somebody answered may have overtaken the answer to the request.
      if (this.state === CallModelState.Initial) this.setState(CallModelState.Ringing);
      this.#follow();
    } catch (error) {
      throw this.#giveUp(error);
    }
  }

  async accept(): Promise<void> {
    if (this.state !== CallModelState.Ringing) {
      this.logger.info(`Call ${this.id} is already accepted, ignoring accept.`);
      return;
    }
    this.logger.info(`Accepting call ${this.id}`);
    this.setState(CallModelState.Establishing);
    this.occupyUser();
    this.quality.start();
    try {
      await this.#callSession.accept();
    } catch (error) {
      if (this.getState() !== CallModelState.Establishing) return;
      this.logger.error(`Could not accept call ${this.id}`, error);
      await this.reject(RejectionReason.BUSY).catch(() => {});
      throw new CallError(CallErrorCode.ACCEPT_FAILED, 'Could not accept call', error);
    }
  }

  async reject(reason: RejectionReason): Promise<void> {
    if (this.state !== CallModelState.Ringing && this.state !== CallModelState.Establishing) return;
    this.logger.info(`Rejecting call ${this.id} with reason ${reason}`);
    this.terminationReason = reason === RejectionReason.BUSY ? 'BUSY_HERE' : 'DECLINED';
    this.setState(CallModelState.Terminating);
    const [isRejected] = await Promise.all([this.#callSession.reject(reason), this.shutdown()]);
    if (!isRejected) throw new CallError(CallErrorCode.REJECT_FAILED, 'Could not reject call');
  }

  async onAcceptedEvent(acceptedElsewhere: boolean): Promise<void> {
    if (acceptedElsewhere) {
      // Also before it rings here: shutting down in any other state would hang up on the other device.
      if (isTerminalCallState(this.state)) return;
      this.setState(CallModelState.AcceptedElsewhere);
      await this.shutdown();
      return;
    }
    if (this.isInvalidState(CallModelState.Established)) return;
    this.quality.start();
    this.establishedAt = Date.now();
    this.setState(CallModelState.Established);
    this.headsetSession.signalEstablishedCall();
    try {
      await this.#audioSession.playInCallAudio();
      // Only now is the microphone open, which the quality report has to know.
      this.notifyChange();
    } catch (error) {
      this.logger.error('Could not outgoing audio. Terminating call...', error);
      await this.terminate();
    }
  }

  async terminate(): Promise<void> {
    // Otherwise the user has to decide anew, as somebody else is there than they thought.
    if (this.#transfer.hasBegun && !(await this.#transfer.whenSettled())) return;
    if (this.isInvalidState(CallModelState.Terminating)) return;
    this.logger.info(`Terminating call ${this.id}`);
    this.terminationReason = this.establishedAt === null ? 'CANCELLED' : 'HANGUP';
    this.setState(CallModelState.Terminating);
    fixHangingCallLater(this.inboxEventIdentifier, this.#callSession.options.userId, this.id);
    // Nobody waits for the service before the microphone closes.
    const [isHungUp] = await Promise.all([this.#callSession.hangup(), this.shutdown()]);
    if (!isHungUp) this.reportError(new CallError(CallErrorCode.TERMINATE_FAILED, 'Could not hangup call'));
  }

  async onTerminatedEvent({ reason }: { timestamp: number; reason?: KelmTerminationReason }): Promise<void> {
    if (this.isInvalidState(CallModelState.Terminated)) return;
    const wasEndedHere = this.state === CallModelState.Terminating;
    this.terminatedAt = Date.now();
    this.terminationReason = reason ?? this.terminationReason;
    this.setState(CallModelState.Terminated);
    if (!wasEndedHere && !this.establishedAt && !this.isIncoming) {
      this.play(this.#audioSession.sounds.playBusyTone());
    }
    await this.shutdown();
  }

  sendDTMF(value: string): void {
    this.whileCallLasts(this.#callSession.sendDTMF(value)).catch(this.reportError);
    this.notifyChange();
  }

  startWarmTransfer(number: string): Promise<void> {
    return this.#transfer.start(number);
  }

  stopWarmTransfer(): Promise<void> {
    return this.#transfer.stop();
  }

  switchParticipants(): Promise<void> {
    return this.#transfer.switchParticipants();
  }

  startConference(): Promise<void> {
    return this.#transfer.startConference();
  }

  /** Whoever calls it again waits for the same end. */
  shutdown(): Promise<void> {
    this.#shutdown ??= this.release([
      () => this.#stopFollowing?.(),
      () => this.#audioSession.shutdown(),
      () => this.#endCall().then(this.#ignoreLeaving),
      () => this.#transfer.cleanup(),
      () => this.#callSession.shutdown(),
      () => this.headsetSession.destroyAndCleanup(),
      () => this.sendReport(),
    ]);
    return this.#shutdown;
  }

  async sendReport(): Promise<void> {
    await this.quality.sendReport({ pbx_type: 'classic' });
  }

  #follow(): void {
    const { userId } = this.#callSession.options;
    const stopFollowingTransfer = this.#push.onTransferFailed(() => this.#transfer.fail());
    const stopFollowingCall = followCall(userId, this.id, ({ state, terminatedAt, terminationInfo }) => {
      if (state === 'ESTABLISHED' && this.isIncoming && this.state === CallModelState.Ringing) {
        // Nobody has accepted here, and whatever the user pressed from now on would hit the other device's call.
        void this.onAcceptedEvent(true);
        return () => {};
      }
      return () => {
        if (terminatedAt) this.#push.reportLost('CALL_TERMINATED_EVENT', terminationInfo?.kelmReason);
        else if (state === 'ESTABLISHED' && this.establishedAt === null)
          this.#push.reportLost('CALL_ACCEPTED_EVENT');
      };
    });
    this.#stopFollowing = () => {
      stopFollowingTransfer();
      stopFollowingCall();
    };
  }

  /** Whoever has hung up doesn't care that the rest failed. */
  #giveUp(error: unknown): CallError {
    const hasEnded = isTerminalCallState(this.state);
    void this.shutdown();
    return hasEnded
      ? this.#invalidState('Call was terminated while it was connected', error)
      : CallError.wrapError(error);
  }

  async #endCall(): Promise<void> {
    if (isTerminalCallState(this.state)) return;
    // A caller whom nobody has answered here may still get through to the user's other devices.
    const isUnanswered =
      this.isIncoming && (this.state === CallModelState.Initial || this.state === CallModelState.Ringing);
    this.setState(CallModelState.Terminating);
    if (!isUnanswered) await this.#callSession.hangup();
    this.setState(CallModelState.Terminated);
  }

  #getAllowedActions() {
    if (isConferenceState(this.state)) return conferenceCallControls;
    return this.#transfer.info ? transferCallControls : defaultCallControls;
  }

  #invalidState(message: string, cause?: unknown): CallError {
    this.logger.warn(message);
    return new CallError(CallErrorCode.INVALID_STATE_ERROR, message, cause);
  }
}
