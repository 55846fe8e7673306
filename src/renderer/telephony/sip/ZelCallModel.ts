/*
 * Drives one call from ringing or dialling to its end by turning user actions, SIP events and
 * transfer steps into state changes. Signalling goes to the call session, sound and microphone to
 * the audio session, and additional lines to the transfer helper. User actions and network events
 * can cross at any `await`, so the state is checked before it changes, and work that finishes late
 * first looks whether the call has shut down. Refusal, hang-up, an end from the far side and an
 * answer on another device all lead to the same shutdown, whose steps run a single time.
 */
import { SessionState, Web } from 'sip.js';
import { within } from '@/renderer/core/waiting';
import type { KelmTerminationReason } from '@/renderer/data';
import { BaseCallModel } from '../call/BaseCallModel';
import type { CallModel } from '../contracts';
import type { HeadsetSession } from '../headset/HeadsetSession';
import {
  type CallEngineId,
  CallError,
  CallErrorCode,
  type CallInfo,
  CallModelState,
  type CallParticipant,
  createMicrophoneError,
  isConferenceState,
  isDeviceBusyError,
  isTerminalCallState,
  RejectionReason,
} from '../vocabulary';
import { CallTransfer, type TransferringCall } from './CallTransfer';
import { fetchTransferState } from './fetchTransferState';
import type { CallResponseHandlers } from './SipClient';
import type { SipSession } from './sipHeaders';
import { mapStatusCodeToTerminationReason } from './terminationReason';
import type { ZelAudioSession } from './ZelAudioSession';
import type { ZelCallSession } from './ZelCallSession';

/** Ringing doesn't wait longer to learn who hands the call over. */
const METADATA_TIMEOUT_MS = 1000;
/**
 * Counted from the moment the call is established. When it runs out, the missing connection is
 * reported as an error.
 */
const AUDIO_TIMEOUT_MS = 10_000;

/** One call over the zel PBX. */
export class ZelCallModel extends BaseCallModel implements CallModel, CallResponseHandlers, TransferringCall {
  readonly #transfer: CallTransfer;
  /**
   * Set before the first cleanup step and never reset. Metadata, audio connection and audio check
   * read it after waiting, so that they don't touch sessions that are already released.
   */
  #hasShutdown = false;

  constructor(
    readonly callSession: ZelCallSession,
    readonly audioSession: ZelAudioSession,
    headsetSession: HeadsetSession,
  ) {
    super(callSession, audioSession, headsetSession);
    this.#transfer = new CallTransfer(this);
    if (!this.isIncoming) this.play(this.audioSession.sounds.playRingback());
  }

  getEngine(): CallEngineId {
    return 'zel';
  }

  getAudioMedia(): HTMLAudioElement {
    return this.audioSession.sounds.callAudio;
  }

  /**
   * The general description is spread first, so the fields after it win. A call with a concierge
   * channel is thus shown as coming from a transfer, whatever source the description names.
   */
  getCallInfo(): CallInfo {
    const info = this.describe();
    const { conciergeChannelId } = this.#transfer;
    return {
      ...info,
      engine: 'zel',
      incomingCallSource: conciergeChannelId
        ? { type: 'transfer', channelId: conciergeChannelId }
        : info.incomingCallSource,
      participants: this.#getParticipants(),
      transfer: this.#transfer.info,
      transferNote: this.#transfer.note,
      allowedActions: this.#transfer.getAllowedActions(),
    };
  }

  /**
   * Drops a change that the current state doesn't allow, without an error. Code that does more
   * than set the state therefore asks `isInvalidState` itself first, or its side effects would
   * happen although the state stayed.
   */
  override setState(state: CallModelState): void {
    if (!this.isInvalidState(state)) super.setState(state);
  }

  /** The session brings the media connection as soon as it has one. */
  setSipSession(session: SipSession): void {
    this.callSession.sipSession = session;
    // Both states ask for the audio, because the media handler may be there at the first or only
    // at the second. The audio session ignores a handler it already has.
    session.stateChange.addListener((state) => {
      if (state === SessionState.Establishing || state === SessionState.Established) this.#connectAudio();
    });
  }

  async prepareIncomingCall(): Promise<void> {
    if (!this.isIncoming) {
      this.logger.warn(`Call ${this.sessionId} is not incoming`);
      throw new CallError(
        CallErrorCode.INVALID_STATE_ERROR,
        'Cannot prepare incoming call for outgoing call',
      );
    }
    this.logger.info('prepareIncomingCall called.');
    await this.#loadCallMetadata();
    // The caller may have given up meanwhile.
    if (this.#hasShutdown) return;
    // A call that can't ring is released before the error reaches the caller, so no half-prepared
    // call stays behind.
    try {
      this.ring();
    } catch (error) {
      this.logger.error(`Could not prepare incoming call ${this.sessionId}`, error);
      await this.shutdown();
      throw CallError.wrapError(error);
    }
    // Nobody has to wait for the microphone to see and hear the call.
    void this.#setupEarlyMedia();
  }

  async accept(): Promise<void> {
    if (this.state !== CallModelState.Ringing) {
      this.logger.info(`Call ${this.sessionId} is already accepted, ignoring accept.`);
      return;
    }
    this.logger.info(`accepting called ${this.sessionId}.`);
    // Changed before the first `await`: a second click on accept then finds a state other than
    // Ringing and returns above.
    this.setState(CallModelState.Establishing);
    this.occupyUser();
    this.quality.start();
    // Tells the microphone gate that the call is answered before the answer goes out, as the track
    // may have been open since early media.
    this.audioSession.microphone.update({ isAnswered: true });
    try {
      await this.callSession.accept(this.audioSession.getUserMediaConstraints());
      this.logger.info('onIncomingInvite accepted incoming call.');
    } catch (error) {
      // The call left Establishing while the answer was under way, for example because the caller
      // hung up. The failure is then a mere consequence of that end and isn't shown to the user.
      if (this.getState() !== CallModelState.Establishing) return;
      this.logger.error(`Could not accept call ${this.id}`, error);
      // Unlike a 603, it lets the user's other devices ring on.
      await this.#refuse('BUSY_HERE', 480).catch(() => {});
      // A busy microphone gets an error of its own that names the input device, since the user can
      // do something about it. Other failures become ACCEPT_FAILED.
      if (!isDeviceBusyError(error)) {
        throw new CallError(CallErrorCode.ACCEPT_FAILED, 'Could not accept call', error);
      }
      const { input } = await this.audioSession.getAudioDeviceNames();
      throw createMicrophoneError(error, input);
    }
  }

  /**
   * The PBX gets a 603 whatever the reason. The reason decides what the call records as its end:
   * BUSY becomes `BUSY_HERE`, anything else `DECLINED`.
   */
  reject(reason: RejectionReason): Promise<void> {
    this.logger.info(`Rejecting call ${this.sessionId} with reason ${reason}`);
    return this.#refuse(reason === RejectionReason.BUSY ? 'BUSY_HERE' : 'DECLINED', 603);
  }

  /**
   * Records the reason, sends the refusal and shuts the call down even if sending failed, in which
   * case the error is thrown after the shutdown. `accept` swallows that error, as it has a more
   * telling one to throw.
   */
  async #refuse(reason: KelmTerminationReason, statusCode: number): Promise<void> {
    // The caller may have given up at the same moment.
    if (this.isInvalidState(CallModelState.Terminating)) return;
    this.terminationReason = reason;
    this.setState(CallModelState.Terminating);
    try {
      await this.callSession.reject(statusCode);
    } catch (error) {
      this.logger.error(`Could not reject call ${this.sessionId}`, error);
      throw new CallError(CallErrorCode.REJECT_FAILED, 'Could not reject call', error);
    } finally {
      await this.shutdown();
    }
  }

  async terminate(): Promise<void> {
    // Otherwise the user has to decide anew, as somebody else is there than they thought.
    if (this.#transfer.hasBegun && !(await this.#transfer.whenSettled())) return;
    // Read after the wait above, because a transfer that settles meanwhile can change the answer.
    // When handing over, this side leaves by way of TransferConnecting and ends in
    // TransferConnected, not in Terminated.
    const { isHandingOver } = this.#transfer;
    const next = isHandingOver ? CallModelState.TransferConnecting : CallModelState.Terminating;
    if (this.isInvalidState(next)) return;
    // Someone who hangs up before the call was established has cancelled it. The reason is noted
    // now because the end event may come without one.
    this.terminationReason = this.establishedAt === null ? 'CANCELLED' : 'HANGUP';
    // The others stay connected with each other.
    if (isHandingOver) this.#transfer.participants.updateActive({ isActiveLine: true });
    this.setState(next);
    try {
      await this.callSession.hangup();
    } catch (error) {
      this.logger.warn(`Could not hangup call ${this.sessionId}`, error);
    }
    // Without a socket the session doesn't end yet, but the call does.
    if (!this.#hasShutdown) await this.onTerminatedEvent({ timestamp: Date.now() });
  }

  async onAcceptedEvent(acceptedElsewhere: boolean): Promise<void> {
    this.logger.info(`onAcceptedEvent called with params ${acceptedElsewhere}.`);
    if (acceptedElsewhere) {
      // Also before it rings here, and after an answer that came too late.
      if (isTerminalCallState(this.state)) return;
      // The conversation takes place on another device, so an answer time already noted here must
      // not count as talk time.
      this.establishedAt = null;
      this.#transfer.participants.updateActive({ establishedAt: null });
      // Goes past the override, which would silently drop the change if the current state didn't
      // allow it. The check for a terminal state above is the one condition here.
      super.setState(CallModelState.AcceptedElsewhere);
      await this.shutdown();
      return;
    }
    if (this.isInvalidState(CallModelState.Established)) return;
    this.quality.start();
    this.#connectAudio();
    this.audioSession.sounds.stopAdditionalRingtone();
    this.audioSession.startAudioAnalysis();
    this.establishedAt = Date.now();
    const { establishedAt } = this;
    // On a slow computer the user may have chosen the target of a transfer already.
    this.#transfer.participants.updateActive(({ role }) => (role === 'TARGET' ? {} : { establishedAt }));
    this.setState(CallModelState.Established);
    this.headsetSession.signalEstablishedCall();
    // Not awaited, as it can take ten seconds and the call is established regardless of the
    // result.
    void this.#expectAudio();
  }

  /**
   * Ends the call once and can be called again: a state that no longer allows the change skips the
   * bookkeeping, and a repeated shutdown returns at once.
   */
  async onTerminatedEvent({ reason }: { timestamp: number; reason?: KelmTerminationReason }): Promise<void> {
    const isConnecting = this.state === CallModelState.TransferConnecting;
    const next = isConnecting ? CallModelState.TransferConnected : CallModelState.Terminated;
    if (!this.isInvalidState(next)) {
      // Has to be read before the state changes below.
      const wasAnswered = this.state === CallModelState.Established || this.#transfer.isRunning;
      this.terminatedAt = Date.now();
      // The event's reason comes first, then the one noted by a hang-up or rejection. With
      // neither, an answered call gets `null` and an unanswered one `CANCELLED`: a caller who
      // gives up while it rings here leaves `CANCELLED`.
      this.terminationReason = reason ?? this.terminationReason ?? (wasAnswered ? null : 'CANCELLED');
      this.#transfer.participants.updateActive({
        leftAt: this.terminatedAt,
        leftReason: this.terminationReason ?? undefined,
      });
      this.setState(next);
    }
    await this.shutdown();
  }

  /** The ringback plays since the call was made, until the far side sends audio of its own. */
  onProgress(statusCode: number): void {
    this.logger.info(`Call ${this.sessionId} is ringing with status code ${statusCode}`);
  }

  /**
   * Notes why the call failed but leaves the state alone; the change to Terminated belongs to
   * `onTerminatedEvent`, which keeps this reason if it gets none itself. 486 and 600 are SIP's two
   * codes for a busy callee, hence the tone.
   */
  onReject(statusCode: number | undefined): void {
    this.logger.info(`Call ${this.sessionId} was rejected with status code ${statusCode}`);
    if (isTerminalCallState(this.state)) return;
    this.terminationReason = mapStatusCodeToTerminationReason(statusCode);
    if (statusCode === 486 || statusCode === 600) this.play(this.audioSession.sounds.playBusyTone());
  }

  override async hold(): Promise<void> {
    if (isConferenceState(this.state)) throw new Error('Cannot hold call in conference');
    await super.hold();
  }

  endHold(): void {
    this.holding.forget();
    this.notifyChange();
  }

  /** Digits can be PINs and card numbers: the log only gets to know how many there are. */
  async sendDTMF(digits: string): Promise<void> {
    this.logger.info(`sendDTMF called with ${digits.length} digits.`);
    // The session stores `digits` before it first waits, so the notification on the next line
    // already shows what was typed, long before the PBX has confirmed it.
    const request = this.whileCallLasts(this.callSession.sendDTMF(digits));
    this.notifyChange();
    try {
      await request;
    } catch (error) {
      this.logger.error(`Could not send DTMF for call ${this.sessionId}`, error);
      // On failure the session puts the earlier digits back, unless more were typed since, and the
      // display has to follow.
      this.notifyChange();
      this.reportError(error);
    }
  }

  startWarmTransfer(number: string, note?: string): Promise<void> {
    return this.#transfer.start(number, note);
  }

  stopWarmTransfer(): Promise<void> {
    return this.#transfer.stop();
  }

  async switchParticipants(): Promise<void> {
    this.#transfer.switchParticipants();
  }

  async startConference(): Promise<void> {
    this.#transfer.startConference();
  }

  async shutdown(): Promise<void> {
    if (this.#hasShutdown) return;
    // Set before anything is awaited, so calls that overlap can't release twice. A second caller
    // returns without waiting for the first to finish.
    this.#hasShutdown = true;
    await this.release([
      // First, as it names the SIP session that the others let go.
      () => this.sendReport(),
      () => this.audioSession.shutdown(),
      () => this.headsetSession.destroyAndCleanup(),
      () => this.#transfer.shutdown(),
      () => this.callSession.shutdown(),
    ]);
  }

  /**
   * The Call-ID is read from the current SIP session and is `null` once the call session has let
   * go of it.
   */
  async sendReport(): Promise<void> {
    const { sipCallId, options } = this.callSession;
    await this.quality.sendReport({ pbx_type: 'zel', sipCallId, e_extension: options.extensionId });
  }

  /** On hold the user hears nobody, whatever lines a transfer has. */
  #getParticipants(): CallParticipant[] {
    const participants = this.#transfer.getRelevantParticipants();
    if (!this.holding.isHolding) return participants;
    // Changes copies, so the transfer keeps its own active lines and they show again when the hold
    // ends.
    return participants.map((participant) => ({ ...participant, isActiveLine: false }));
  }

  /** What comes later than ringing can wait for it still counts. */
  async #loadCallMetadata(): Promise<void> {
    if (!this.callSession.options.enableTargetMetadata) return;
    // The request goes on after the time limit and is applied when it arrives, unless the call is
    // over. It handles its own failure, so a late one is logged and can't stop the ringing.
    const request = fetchTransferState(this.sessionId)
      .then((metadata) => {
        if (this.#hasShutdown) return;
        if (metadata?.transfer) this.#transfer.applyTransferParticipantMetadata(metadata.transfer);
        this.notifyChange();
        this.logger.info('Incoming call metadata loaded', metadata);
      })
      .catch((error: unknown) =>
        this.logger.warn(`Could not load incoming call metadata for call ${this.sessionId}`, error),
      );
    await within(METADATA_TIMEOUT_MS, request, () => {});
  }

  /**
   * A failure here doesn't cost the call: the session forgets a microphone that couldn't be
   * opened, and `accept` tries again.
   */
  async #setupEarlyMedia(): Promise<void> {
    try {
      await this.callSession.sendEarlyMedia(this.audioSession.getUserMediaConstraints());
      this.#connectAudio();
      this.audioSession.sounds.playRefused();
    } catch (error) {
      this.logger.warn(
        `Early media setup failed for call ${this.sessionId}, falling back to standard flow`,
        error,
      );
    }
  }

  /** SIP says nothing about media: behind a firewall a call is answered and stays silent, or falls silent later. */
  async #expectAudio(): Promise<void> {
    // The connection promise stays open if the call shuts down while connecting, as its listener
    // is removed then. The time limit ends the wait in that case too, and the check below keeps an
    // ended call from reporting an error.
    const isConnected = await within(AUDIO_TIMEOUT_MS, this.audioSession.waitForConnection(), () => false);
    if (this.#hasShutdown) return;
    if (isConnected) {
      // Watched only after a first connection, so slow setup and a later outage are reported
      // separately.
      this.audioSession.onConnectionLost(this.reportLostAudio);
      return;
    }
    this.logger.error(`The media connection of call ${this.sessionId} was not established`);
    this.reportError(new CallError(CallErrorCode.AUDIO_CREATION_ERROR, 'No media connection'));
  }

  /**
   * May be called as often as there is a hint of media: on session states, after early media and
   * on acceptance. Without a session or a handler of the web type it does nothing, and a later
   * call makes up for it.
   */
  #connectAudio(): void {
    const handler = this.callSession.sipSession?.sessionDescriptionHandler;
    if (!this.#hasShutdown && handler instanceof Web.SessionDescriptionHandler) {
      this.audioSession.connect(handler);
    }
  }
}
