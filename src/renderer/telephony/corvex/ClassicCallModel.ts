/*
 * Runs one call as a state machine between the call service, the audio session and the headset. An
 * outgoing call starts with dial, an incoming one with prepareIncomingCall and then accept; either
 * way it is established when onAcceptedEvent arrives, not when a request returns. dial and
 * prepareIncomingCall look at the state again after waiting, because a hang-up can change it
 * meanwhile. Each way of ending the call leads to shutdown, which releases everything once and
 * then emits onShutdown. Screens learn of changes through onStateChange and read the new values
 * from the getters.
 */
import EventEmitter from 'eventemitter3';
import { createCallLogger } from '@/renderer/core/logging';
import { PlatformBridge } from '@/renderer/core/platform';
import type { KelmTerminationReason } from '@/renderer/data';
import { appStore } from '@/renderer/store/appStore';
import { type CallModel, type CallModelEvents, IDLE_TIMEOUT_MS } from '../contracts';
import type { HeadsetSession } from '../headset/HeadsetSession';
import { WebRTCStatsAnalyzer } from '../quality/WebRTCStatsAnalyzer';
import {
  type CallActionsInfo,
  CallError,
  CallErrorCode,
  type CallInfo,
  CallModelState,
  type CallParticipant,
  conferenceCallControls,
  defaultCallControls,
  getIncomingCallSource,
  isConferenceState,
  isInvalidStateChange,
  isTerminalCallState,
  RejectionReason,
  transferCallControls,
} from '../vocabulary';
import type { ClassicAudioSession } from './ClassicAudioSession';
import type { ClassicCallSession } from './ClassicCallSession';
import { ClassicRecording } from './ClassicRecording';
import { ClassicTransfer } from './ClassicTransfer';
import { fixHangingCallLater } from './callDocuments';

/** One call that the call service places and routes. */
export class ClassicCallModel extends EventEmitter<CallModelEvents> implements CallModel {
  readonly #logger;
  readonly #createdAt = Date.now();
  readonly #recording: ClassicRecording;
  readonly #transfer: ClassicTransfer;
  #state: CallModelState = CallModelState.Initial;
  /**
   * Stays null until the call is accepted on this device, which is how onTerminatedEvent
   * recognizes a call that was never answered here.
   */
  #establishedAt: number | null = null;
  #terminatedAt: number | null = null;
  #terminationReason: KelmTerminationReason | null = null;
  #isHolding = false;
  /**
   * Exists from accepting, or from the accepted event of an outgoing call, until sendReport takes
   * it away.
   */
  #statsAnalyzer: WebRTCStatsAnalyzer | undefined;
  #idleTimer: ReturnType<typeof setTimeout> | undefined;
  #shutdown: Promise<void> | undefined;

  constructor(
    private readonly callSession: ClassicCallSession,
    private readonly audioSession: ClassicAudioSession,
    private readonly headsetSession: HeadsetSession,
  ) {
    super();
    this.#logger = createCallLogger({ callId: this.id, sessionId: this.inboxEventIdentifier.docId });
    this.#recording = new ClassicRecording(callSession, () => this.#notifyChange());
    this.#transfer = new ClassicTransfer(this, callSession);
    // Nobody awaits a headset button, so a failed accept is passed to reportError and reaches
    // listeners as onCallError.
    headsetSession.on('onHeadsetAcceptCall', () => void this.accept().catch(this.reportError));
    headsetSession.on('onHeadsetTerminateCall', () => void this.terminate());
  }

  get id(): string {
    return this.callSession.options.id;
  }

  get inboxEventIdentifier() {
    return this.callSession.options.inboxEventIdentifier;
  }

  get #isIncoming(): boolean {
    return this.callSession.options.direction === 'INCOMING';
  }

  getState = () => this.#state;
  getEngine = () => 'corvex' as const;
  getDeviceId = () => this.callSession.options.deviceId;
  getAudioMedia = () => null;

  getInitialParticipant(): CallParticipant {
    return {
      role: 'INITIAL',
      phoneNumber: this.callSession.options.remotePhoneNumber,
      joinedAt: this.#createdAt,
      establishedAt: this.#establishedAt,
      leftAt: this.#terminatedAt,
      leftReason: this.#terminationReason ?? undefined,
      isActiveLine: !this.#isHolding,
    };
  }

  getCallInfo(): CallInfo {
    const { inboxEventIdentifier, direction, onPhoneNumber, phoneId } = this.callSession.options;
    const { channelId, originalIncomingChannelId } = inboxEventIdentifier;
    const initialParticipant = this.getInitialParticipant();
    return {
      state: this.#state,
      onPhoneNumber,
      channelId,
      originalIncomingChannelId,
      incomingCallSource: getIncomingCallSource({ direction, channelId, originalIncomingChannelId }),
      direction,
      terminationReason: this.#terminationReason,
      establishedAt: this.#establishedAt,
      terminatedAt: this.#terminatedAt,
      createdAt: this.#createdAt,
      phoneId,
      engine: 'classic',
      participants: [initialParticipant],
      initialParticipant,
      transfer: this.#transfer.info,
      allowedActions: this.#getAllowedActions(),
      aiProcessingPaused: this.callSession.aiProcessingPaused,
    };
  }

  /**
   * The mute, recording and DTMF values are a snapshot of this moment, so screens have to ask
   * again after onStateChange. The functions act on the live call whenever they are pressed.
   */
  getActionsInfo(): CallActionsInfo {
    return {
      isMuted: this.audioSession.microphone.conditions.isMuted,
      recordingState: this.#recording.state,
      dtmf: this.callSession.dtmf,
      hold: () => this.hold(),
      unhold: () => this.unhold(),
      toggleMute: () => this.toggleMute(),
      sendDTMF: (digits) => this.sendDTMF(digits),
      startRecording: (userId, hasZelPbx) => this.startRecording(userId, hasZelPbx),
      stopRecording: (hasZelPbx) => this.stopRecording(hasZelPbx),
      getStats: () => this.audioSession.getStats(),
      startConference: () => this.startConference(),
      switchParticipants: () => this.switchParticipants(),
      stopWarmTransfer: () => this.stopWarmTransfer(),
      startWarmTransfer: (number) => this.startWarmTransfer(number),
      toggleAiProcessing: () => this.toggleAiProcessing(),
    };
  }

  /**
   * Besides answering, it logs a warning for a refused change. Callers have to ask before
   * setState, which takes over any state unchecked; this also makes a repeated or late event end
   * without effect where the transition isn't allowed.
   */
  isInvalidState(next: CallModelState): boolean {
    if (!isInvalidStateChange(this.#state, next)) return false;
    this.#logger.warn(`Invalid CallState change from ${this.#state} to ${next} for call ${this.id}.`);
    return true;
  }

  setState(state: CallModelState): void {
    this.#state = state;
    this.#notifyChange();
  }

  /**
   * The audio connection is made before the call rings, so that accepting doesn't have to wait for
   * it. Since accept requires Ringing, the call can't be accepted before this has got that far.
   */
  async prepareIncomingCall(): Promise<void> {
    try {
      if (!this.#isIncoming) throw this.#invalidState(`Call ${this.id} is not incoming`);
      await this.audioSession.createAudioConnection();
      // The caller may have given up while the connection was being made. Without this check, an
      // ended call would start to ring and go back to Ringing.
      if (isTerminalCallState(this.#state)) {
        throw this.#invalidState('Call was terminated right after it was prepared');
      }
      this.headsetSession.signalIncomingCall();
      this.#play(this.audioSession.sounds.playRingtone());
      this.setState(CallModelState.Ringing);
      this.startIdleTimeout();
    } catch (error) {
      this.#logger.error(`Could not prepare incoming call ${this.id}`, error);
      void this.shutdown();
      throw CallError.wrapError(error);
    }
  }

  startIdleTimeout(): void {
    // The timer runs for 180,000 ms, three minutes, and looks at the state only when it fires. A
    // call accepted after 10 seconds is no longer Ringing at that point, so nothing happens. A
    // call that still rings takes the same path as one ended by the service.
    this.#idleTimer = setTimeout(() => {
      if (this.#state !== CallModelState.Ringing || !this.#isIncoming) return;
      void this.onTerminatedEvent({ timestamp: Date.now(), reason: 'TERMINATED' });
    }, IDLE_TIMEOUT_MS);
  }

  async dial(): Promise<void> {
    const { remotePhoneNumber } = this.callSession.options;
    try {
      if (this.#isIncoming) throw this.#invalidState('Call is not outgoing');
      this.#logger.info('Dialing call', { callId: this.id, callee: remotePhoneNumber });
      this.#play(this.audioSession.sounds.playWaitingTone());
      await this.audioSession.createAudioConnection();
      // Making the audio connection takes time, in which the user may have hung up. Any state but
      // Initial stops the dialling here, before the service is asked to place a call.
      if (this.#state !== CallModelState.Initial) {
        throw this.#invalidState('Call in progress before it was dialed');
      }
      await this.callSession.dial();
      if (isTerminalCallState(this.#state)) {
        // The hang-up came before the service knew the call.
        await this.callSession.hangup();
        throw this.#invalidState('Call was terminated right after it was dialed');
      }
      // The news that somebody answered may have overtaken the answer to the request.
      if (this.#state === CallModelState.Initial) this.setState(CallModelState.Ringing);
    } catch (error) {
      // Whoever has hung up doesn't care that the rest failed.
      const hasEnded = isTerminalCallState(this.#state);
      // shutdown moves a live call to Terminating before it first waits, so the state has to be
      // read into hasEnded beforehand. Otherwise a failed request could no longer be told from a
      // hang-up by the user.
      void this.shutdown();
      throw hasEnded
        ? this.#invalidState('Call was terminated while it was dialed', error)
        : CallError.wrapError(error);
    }
  }

  async accept(): Promise<void> {
    if (this.#state !== CallModelState.Ringing) {
      this.#logger.info(`Call ${this.id} is already accepted, ignoring accept.`);
      return;
    }
    this.#logger.info(`Accepting call ${this.id}`);
    // Set before the request goes out, so a second press, on screen or headset, no longer finds
    // the call Ringing and is ignored. Established follows later, through onAcceptedEvent.
    this.setState(CallModelState.Establishing);
    this.#startStatistics();
    try {
      await this.callSession.accept();
    } catch (error) {
      this.#logger.error(`Could not accept call ${this.id}`, error);
      // reject still takes the call because Establishing is one of its two permitted states. Its
      // own failure is dropped, so the caller gets ACCEPT_FAILED with the first error as the
      // cause.
      await this.reject(RejectionReason.BUSY).catch(() => {});
      throw new CallError(CallErrorCode.ACCEPT_FAILED, 'Could not accept call', error);
    }
  }

  async reject(reason: RejectionReason): Promise<void> {
    if (this.#state !== CallModelState.Ringing && this.#state !== CallModelState.Establishing) return;
    this.#logger.info(`Rejecting call ${this.id} with reason ${reason}`);
    this.#terminationReason = reason === RejectionReason.BUSY ? 'BUSY_HERE' : 'DECLINED';
    this.setState(CallModelState.Terminating);
    // Both start at once, so the ringtone and microphone don't wait for the service. The state is
    // already Terminating by then.
    await Promise.all([this.callSession.reject(reason), this.shutdown()]);
  }

  /**
   * The service reports an answer on any device. Answered elsewhere, the call ends here without a
   * hang-up by this method; answered here, it becomes established and the voice starts.
   */
  async onAcceptedEvent(acceptedElsewhere: boolean): Promise<void> {
    if (acceptedElsewhere) {
      if (this.isInvalidState(CallModelState.AcceptedElsewhere)) return;
      this.setState(CallModelState.AcceptedElsewhere);
      await this.shutdown();
      return;
    }
    if (this.isInvalidState(CallModelState.Established)) return;
    // An outgoing call never went through accept, so its statistics start here. For an incoming
    // call the analyzer exists already and is kept.
    this.#startStatistics();
    this.#establishedAt = Date.now();
    this.setState(CallModelState.Established);
    this.headsetSession.signalEstablishedCall();
    try {
      await this.audioSession.playInCallAudio();
      // Only now is the microphone open, which the quality report has to know.
      this.#notifyChange();
    } catch (error) {
      this.#logger.error('Could not outgoing audio. Terminating call...', error);
      await this.terminate();
    }
  }

  async terminate(): Promise<void> {
    if (this.isInvalidState(CallModelState.Terminating)) return;
    this.#logger.info(`Terminating call ${this.id}`);
    // Has to be decided before the state changes: an established call gets HANGUP, while one that
    // still rings gets CANCELLED.
    this.#terminationReason = this.#state === CallModelState.Established ? 'HANGUP' : 'CANCELLED';
    this.setState(CallModelState.Terminating);
    fixHangingCallLater(this.inboxEventIdentifier, this.callSession.options.userId, this.id);
    // Nobody waits for the service before the microphone closes.
    await Promise.all([this.callSession.hangup(), this.shutdown()]);
  }

  async onTerminatedEvent({ reason }: { timestamp: number; reason?: KelmTerminationReason }): Promise<void> {
    if (this.isInvalidState(CallModelState.Terminated)) return;
    // Read before setState overwrites it. The busy tone is for an outgoing call that ended
    // unanswered and not by the user: a declined call gets it, a cancelled one doesn't.
    const wasEndedHere = this.#state === CallModelState.Terminating;
    this.#terminatedAt = Date.now();
    // An event without a reason keeps the one that terminate or reject has noted, such as HANGUP.
    this.#terminationReason = reason ?? this.#terminationReason;
    this.setState(CallModelState.Terminated);
    if (!wasEndedHere && !this.#establishedAt && !this.#isIncoming) {
      this.#play(this.audioSession.sounds.playBusyTone());
    }
    await this.shutdown();
  }

  async hold(): Promise<void> {
    if (this.#isHolding) return;
    this.#setHolding(true);
    // The microphone closes before the service has confirmed the hold, so nothing said meanwhile
    // is heard. setHolding has already notified once, but with the microphone's old state, hence
    // the second notification.
    this.audioSession.microphone.update({ isHeld: true });
    this.#notifyChange();
    try {
      await this.callSession.hold();
    } catch (error) {
      this.#logger.error(`Could not hold call ${this.id}`, error);
      // The user didn't want to be heard, so the microphone stays off until they turn it on.
      this.audioSession.microphone.update({ isHeld: false, isMuted: true });
      this.#setHolding(false);
      throw new CallError(CallErrorCode.HOLD_FAILED, 'Could not hold call', error);
    }
  }

  async unhold(): Promise<void> {
    if (!this.#isHolding) return;
    this.#setHolding(false);
    try {
      await this.callSession.unhold();
    } catch (error) {
      this.#logger.error(`Could not unhold call ${this.id}`, error);
      this.#setHolding(true);
      throw new CallError(CallErrorCode.UNHOLD_FAILED, 'Could not unhold call', error);
    }
    // The reverse order of hold: the microphone opens only after the service has resumed the call.
    // After a failure it is still held, and only the flag has to be set back.
    this.audioSession.microphone.update({ isHeld: false });
    this.#notifyChange();
  }

  toggleMute(): void {
    const { microphone } = this.audioSession;
    microphone.update({ isMuted: !microphone.conditions.isMuted });
    this.#notifyChange();
  }

  sendDTMF(value: string): void {
    // The method returns at once, as a key press shouldn't wait for the service. A failure arrives
    // later as onCallError.
    this.callSession.sendDTMF(value).catch(this.reportError);
    this.#notifyChange();
  }

  startRecording = (userId: string, hasZelPbx: boolean) => this.#recording.start(userId, hasZelPbx);
  stopRecording = (hasZelPbx: boolean) => this.#recording.stop(hasZelPbx);

  async toggleAiProcessing(): Promise<void> {
    this.#logger.info(`Toggling AI processing for call ${this.id}`);
    await this.callSession.toggleAiProcessing();
    this.#notifyChange();
  }

  startWarmTransfer = (number: string) => this.#transfer.start(number);
  stopWarmTransfer = () => this.#transfer.stop();
  switchParticipants = () => this.#transfer.switchParticipants();
  startConference = () => this.#transfer.startConference();

  changeInputDevice = (deviceId: string) => this.audioSession.changeInputDevice(deviceId);
  changeOutputDevice = (deviceId: string) => this.audioSession.changeOutputDevice(deviceId);

  /** Whoever calls it again waits for the same end. */
  shutdown(): Promise<void> {
    this.#shutdown ??= this.#release();
    return this.#shutdown;
  }

  /**
   * Sends at most one report per analyzer, and none for a call that never got as far as being
   * accepted.
   */
  async sendReport(): Promise<void> {
    const analyzer = this.#statsAnalyzer;
    if (!analyzer) return;
    // Cleared before the first await, so that a second call arriving while the device names are
    // looked up finds nothing to send.
    this.#statsAnalyzer = undefined;
    const { userId } = this.callSession.options;
    const { accountId, channelId, docId } = this.inboxEventIdentifier;
    const { input, output } = await this.audioSession.getAudioDeviceNames();
    analyzer.sendReport({
      callId: this.id,
      accountId,
      channelId,
      sessionId: docId,
      userId,
      webuser_id: appStore.getState().user.webUserId,
      direction: this.#isIncoming ? 'inbound' : 'outbound',
      pbx_type: 'classic',
      input_device: input,
      output_device: output,
      anomaly_detected: this.audioSession.getAnomalyReport()?.anomalyDetected,
      user_agent: `parlona ${PlatformBridge.platform()} App Version ${PlatformBridge.version()}`,
      operating_system: PlatformBridge.os(),
    });
  }

  /**
   * An arrow function, because it is handed to catch as a bare reference and would lose its this
   * as a method.
   */
  reportError = (error: unknown): void => {
    this.emit('onCallError', CallError.wrapError(error));
  };

  /**
   * All the steps start together and allSettled waits for each of them, so a failing hang-up
   * neither keeps the microphone open nor prevents onShutdown. Failures are only logged.
   */
  async #release(): Promise<void> {
    clearTimeout(this.#idleTimer);
    const results = await Promise.allSettled([
      this.audioSession.shutdown(),
      this.#endCall(),
      this.#transfer.cleanup(),
      this.callSession.shutdown(),
      this.headsetSession.destroyAndCleanup(),
      this.sendReport(),
    ]);
    for (const result of results) {
      if (result.status === 'rejected') {
        this.#logger.warn(`Could not release everything of call ${this.id}`, result.reason);
      }
    }
    this.emit('onShutdown');
  }

  /**
   * Covers a shutdown that no terminate, reject or event came before, such as after a failed
   * connection: the state goes from Initial to Terminating, then to Terminated after the hang-up.
   * If the hang-up fails, it stays at Terminating and the failure is logged by the release.
   */
  async #endCall(): Promise<void> {
    if (isTerminalCallState(this.#state)) return;
    this.setState(CallModelState.Terminating);
    await this.callSession.hangup();
    this.setState(CallModelState.Terminated);
  }

  #setHolding(isHolding: boolean): void {
    this.#isHolding = isHolding;
    this.#notifyChange();
  }

  #getAllowedActions() {
    // The conference is checked first, so its controls win even if transfer information is still
    // there.
    if (isConferenceState(this.#state)) return conferenceCallControls;
    return this.#transfer.info ? transferCallControls : defaultCallControls;
  }

  #startStatistics(): void {
    this.#statsAnalyzer ??= new WebRTCStatsAnalyzer(() => this.audioSession.getStats());
  }

  #notifyChange(): void {
    // The analyzer is updated before listeners hear of the change. Mute here means that the
    // microphone isn't open for whatever reason, so hold counts too.
    this.#statsAnalyzer?.setMute(!this.audioSession.microphone.isOpen);
    this.#statsAnalyzer?.setHold(this.#isHolding);
    this.emit('onStateChange');
  }

  /**
   * Returns the error instead of throwing it, so that the throw stays visible where the method
   * ends.
   */
  #invalidState(message: string, cause?: unknown): CallError {
    this.#logger.warn(message);
    return new CallError(CallErrorCode.INVALID_STATE_ERROR, message, cause);
  }

  /** A call without its tones is still a call. */
  #play(sound: Promise<void>): void {
    sound.catch((error) => this.#logger.warn('Could not play the sound of the call', error));
  }
}
