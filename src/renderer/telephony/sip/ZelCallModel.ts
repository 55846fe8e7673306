import EventEmitter from 'eventemitter3';
import { SessionState, Web } from 'sip.js';
import { createCallLogger } from '@/renderer/core/logging';
import type { KelmTerminationReason } from '@/renderer/data';
import { type CallModel, type CallModelEvents, IDLE_TIMEOUT_MS } from '../contracts';
import type { HeadsetSession } from '../headset/HeadsetSession';
import {
  type CallActionsInfo,
  type CallEngineId,
  CallError,
  CallErrorCode,
  type CallInfo,
  CallModelState,
  type CallParticipant,
  getIncomingCallSource,
  type InboxEventIdentifier,
  isConferenceState,
  isDeviceBusyError,
  isInvalidStateChange,
  isTerminalCallState,
  RejectionReason,
} from '../vocabulary';
import { CallHold } from './CallHold';
import { CallQuality } from './CallQuality';
import { CallRecording } from './CallRecording';
import { CallTransfer, type TransferringCall } from './CallTransfer';
import { fetchTransferState } from './fetchTransferState';
import type { CallResponseHandlers } from './SipClient';
import type { SipSession } from './sipHeaders';
import { mapStatusCodeToTerminationReason } from './terminationReason';
import { within } from './within';
import type { ZelAudioSession } from './ZelAudioSession';
import type { ZelCallSession } from './ZelCallSession';

/** Ringing doesn't wait longer to learn who hands the call over. */
const METADATA_TIMEOUT_MS = 1000;

/** One call over the zel PBX. */
export class ZelCallModel
  extends EventEmitter<CallModelEvents>
  implements CallModel, CallResponseHandlers, TransferringCall
{
  readonly #logger;
  readonly #createdAt = Date.now();
  readonly #recording: CallRecording;
  readonly #hold: CallHold;
  readonly #quality: CallQuality;
  readonly #transfer: CallTransfer;
  #state: CallModelState = CallModelState.Initial;
  #establishedAt: number | null = null;
  #terminatedAt: number | null = null;
  #terminationReason: KelmTerminationReason | null = null;
  #idleTimer: ReturnType<typeof setTimeout> | undefined;
  #hasShutdown = false;

  constructor(
    readonly callSession: ZelCallSession,
    readonly audioSession: ZelAudioSession,
    private readonly headsetSession: HeadsetSession,
  ) {
    super();
    this.#logger = createCallLogger({ callId: this.id, sessionId: this.sessionId });
    this.#recording = new CallRecording(callSession);
    this.#quality = new CallQuality(callSession, audioSession);
    this.#hold = new CallHold(callSession, audioSession.microphone, () => {
      this.#transfer.participants.updateActive({ isActiveLine: !this.#hold.isHolding });
      this.notifyChange();
    });
    this.#transfer = new CallTransfer(this);
    headsetSession.on('onHeadsetAcceptCall', () => void this.accept().catch(this.reportError));
    headsetSession.on('onHeadsetTerminateCall', () => void this.terminate());
    if (!this.#isIncoming) this.#play(this.audioSession.sounds.playWaitingTone());
  }

  get id(): string {
    return this.callSession.options.id;
  }

  get inboxEventIdentifier(): InboxEventIdentifier {
    return this.callSession.options.inboxEventIdentifier;
  }

  get sessionId(): string {
    return this.callSession.sessionId;
  }

  get #isIncoming(): boolean {
    return this.callSession.options.direction === 'INCOMING';
  }

  getState(): CallModelState {
    return this.#state;
  }

  getEngine(): CallEngineId {
    return 'zel';
  }

  getDeviceId(): string {
    return this.callSession.options.deviceId;
  }

  getAudioMedia(): HTMLAudioElement {
    return this.audioSession.sounds.callAudio;
  }

  getInitialParticipant(): CallParticipant {
    return {
      role: 'INITIAL',
      phoneNumber: this.callSession.options.remotePhoneNumber,
      joinedAt: this.#createdAt,
      establishedAt: this.#establishedAt,
      leftAt: this.#terminatedAt,
      leftReason: this.#terminationReason ?? undefined,
      isActiveLine: !this.#hold.isHolding,
    };
  }

  getCallInfo(): CallInfo {
    const { inboxEventIdentifier, direction, ownPhoneNumber, phoneId } = this.callSession.options;
    const { channelId, originalIncomingChannelId } = inboxEventIdentifier;
    const { conciergeChannelId } = this.#transfer;
    return {
      state: this.#state,
      onPhoneNumber: ownPhoneNumber,
      channelId,
      originalIncomingChannelId,
      incomingCallSource: conciergeChannelId
        ? { type: 'transfer', channelId: conciergeChannelId }
        : getIncomingCallSource({ direction, channelId, originalIncomingChannelId }),
      direction,
      terminationReason: this.#terminationReason,
      establishedAt: this.#establishedAt,
      terminatedAt: this.#terminatedAt,
      createdAt: this.#createdAt,
      phoneId,
      engine: 'zel',
      participants: this.#transfer.getRelevantParticipants(),
      initialParticipant: this.getInitialParticipant(),
      transfer: this.#transfer.info,
      transferNote: this.#transfer.note,
      allowedActions: this.#transfer.getAllowedActions(),
      aiProcessingPaused: this.callSession.aiProcessingPaused,
    };
  }

  getActionsInfo(): CallActionsInfo {
    return {
      isMuted: this.audioSession.microphone.conditions.isMuted,
      recordingState: this.#recording.state,
      dtmf: this.callSession.dtmf,
      hold: () => this.hold(),
      unhold: () => this.unhold(),
      toggleMute: () => this.toggleMute(),
      sendDTMF: (digits) => void this.sendDTMF(digits),
      startRecording: () => this.startRecording(),
      stopRecording: () => this.stopRecording(),
      getStats: () => this.audioSession.getStats(),
      startConference: () => this.startConference(),
      switchParticipants: () => this.switchParticipants(),
      stopWarmTransfer: () => this.stopWarmTransfer(),
      startWarmTransfer: (number, note) => this.startWarmTransfer(number, note),
      toggleAiProcessing: () => this.toggleAiProcessing(),
    };
  }

  isInvalidState(next: CallModelState): boolean {
    if (!isInvalidStateChange(this.#state, next)) return false;
    this.#logger.warn(
      `Invalid CallState change from ${this.#state} to ${next} for call ${this.id} with sessionId ${this.sessionId}.`,
    );
    return true;
  }

  setState(state: CallModelState): void {
    if (this.isInvalidState(state)) return;
    this.#logger.info(`Call ${this.id} state changed to ${state}.`);
    this.#state = state;
    this.notifyChange();
  }

  notifyChange(): void {
    this.#quality.expectSilence(this.#hold);
    this.emit('onStateChange');
  }

  reportError = (error: unknown): void => {
    this.emit('onCallError', CallError.wrapError(error));
  };

  /** The session brings the media connection as soon as it has one. */
  setSipSession(session: SipSession): void {
    this.callSession.sipSession = session;
    session.stateChange.addListener((state) => {
      if (state === SessionState.Establishing || state === SessionState.Established) this.#connectAudio();
    });
  }

  async prepareIncomingCall(): Promise<void> {
    if (!this.#isIncoming) {
      this.#logger.warn(`Call ${this.sessionId} is not incoming`);
      throw new CallError(
        CallErrorCode.INVALID_STATE_ERROR,
        'Cannot prepare incoming call for outgoing call',
      );
    }
    this.#logger.info('prepareIncomingCall called.');
    await this.#loadMetadata();
    // The caller may have given up meanwhile.
    if (this.#hasShutdown) return;
    try {
      this.headsetSession.signalIncomingCall();
      this.#play(this.audioSession.sounds.playRingtone());
      this.setState(CallModelState.Ringing);
      this.startIdleTimeout();
    } catch (error) {
      this.#logger.error(`Could not prepare incoming call ${this.sessionId}`, error);
      await this.shutdown();
      throw CallError.wrapError(error);
    }
    // Nobody has to wait for the microphone to see and hear the call.
    void this.#setupEarlyMedia();
  }

  startIdleTimeout(): void {
    this.#idleTimer = setTimeout(() => {
      if (this.#state !== CallModelState.Ringing || !this.#isIncoming) return;
      void this.onTerminatedEvent({ timestamp: Date.now(), reason: 'TERMINATED' });
    }, IDLE_TIMEOUT_MS);
  }

  async accept(): Promise<void> {
    if (this.#state !== CallModelState.Ringing) {
      this.#logger.info(`Call ${this.sessionId} is already accepted, ignoring accept.`);
      return;
    }
    this.#logger.info(`accepting called ${this.sessionId}.`);
    this.setState(CallModelState.Establishing);
    this.#quality.start();
    this.audioSession.microphone.update({ isAnswered: true });
    try {
      await this.callSession.accept(this.audioSession.getUserMediaConstraints());
      this.#logger.info('onIncomingInvite accepted incoming call.');
    } catch (error) {
      if (this.getState() !== CallModelState.Establishing) return;
      this.#logger.error(`Could not accept call ${this.id}`, error);
      await this.reject(RejectionReason.BUSY).catch(() => {});
      if (!isDeviceBusyError(error)) {
        throw new CallError(CallErrorCode.ACCEPT_FAILED, 'Could not accept call', error);
      }
      const { input } = await this.audioSession.getAudioDeviceNames();
      throw new CallError(
        CallErrorCode.MICROPHONE_ERROR,
        'Could not get microphone stream',
        error,
        input ? [input] : [],
      );
    }
  }

  async reject(reason: RejectionReason): Promise<void> {
    this.#logger.info(`Rejecting call ${this.sessionId} with reason ${reason}`);
    this.#terminationReason = reason === RejectionReason.BUSY ? 'BUSY_HERE' : 'DECLINED';
    this.setState(CallModelState.Terminating);
    try {
      await this.callSession.reject();
    } catch (error) {
      this.#logger.error(`Could not reject call ${this.sessionId}`, error);
      throw new CallError(CallErrorCode.REJECT_FAILED, 'Could not reject call', error);
    } finally {
      await this.shutdown();
    }
  }

  async terminate(): Promise<void> {
    // A call that still rings can only be refused, also when somebody hands it over.
    const isTransferring =
      this.#transfer.isRunning && !isInvalidStateChange(this.#state, CallModelState.TransferConnecting);
    const next = isTransferring ? CallModelState.TransferConnecting : CallModelState.Terminating;
    if (this.isInvalidState(next)) return;
    this.#terminationReason = this.#state === CallModelState.Established ? 'HANGUP' : 'CANCELLED';
    // The others stay connected with each other.
    if (isTransferring) this.#transfer.participants.updateActive({ isActiveLine: true });
    this.setState(next);
    try {
      await this.callSession.hangup();
    } catch (error) {
      this.#logger.warn(`Could not hangup call ${this.sessionId}`, error);
    }
    await this.shutdown();
  }

  async onAcceptedEvent(acceptedElsewhere: boolean): Promise<void> {
    this.#logger.info(`onAcceptedEvent called with params ${acceptedElsewhere}.`);
    if (acceptedElsewhere) {
      if (this.isInvalidState(CallModelState.AcceptedElsewhere)) return;
      this.setState(CallModelState.AcceptedElsewhere);
      await this.shutdown();
      return;
    }
    if (this.isInvalidState(CallModelState.Established)) return;
    this.#quality.start();
    this.#connectAudio();
    this.audioSession.sounds.stopAdditionalRingtone();
    this.audioSession.startAudioAnalysis();
    this.#establishedAt = Date.now();
    this.#transfer.participants.updateActive({ establishedAt: this.#establishedAt });
    this.setState(CallModelState.Established);
    this.headsetSession.signalEstablishedCall();
  }

  async onTerminatedEvent({ reason }: { timestamp: number; reason?: KelmTerminationReason }): Promise<void> {
    const isConnecting = this.#state === CallModelState.TransferConnecting;
    const next = isConnecting ? CallModelState.TransferConnected : CallModelState.Terminated;
    if (!this.isInvalidState(next)) {
      const wasAnswered = this.#state === CallModelState.Established || this.#transfer.isRunning;
      this.#terminatedAt = Date.now();
      this.#terminationReason = reason ?? this.#terminationReason ?? (wasAnswered ? null : 'CANCELLED');
      this.#transfer.participants.updateActive({
        leftAt: this.#terminatedAt,
        leftReason: this.#terminationReason ?? undefined,
      });
      this.setState(next);
    }
    await this.shutdown();
  }

  /** The waiting tone plays since the call was made, until the far side sends audio of its own. */
  onProgress(statusCode: number): void {
    this.#logger.info(`Call ${this.sessionId} is ringing with status code ${statusCode}`);
  }

  onReject(statusCode: number | undefined): void {
    this.#logger.info(`Call ${this.sessionId} was rejected with status code ${statusCode}`);
    if (isTerminalCallState(this.#state)) return;
    this.#terminationReason = mapStatusCodeToTerminationReason(statusCode);
    if (statusCode === 486 || statusCode === 600) this.#play(this.audioSession.sounds.playBusyTone());
  }

  async hold(): Promise<void> {
    if (isConferenceState(this.#state)) throw new Error('Cannot hold call in conference');
    await this.#hold.start();
  }

  async unhold(): Promise<void> {
    await this.#hold.stop();
    this.notifyChange();
  }

  endHold(): void {
    this.#hold.forget();
    this.notifyChange();
  }

  toggleMute(): void {
    this.#logger.info('toggleMute called.');
    const { microphone } = this.audioSession;
    microphone.update({ isMuted: !microphone.conditions.isMuted });
    this.notifyChange();
  }

  /** Digits can be PINs and card numbers: the log only gets to know how many there are. */
  async sendDTMF(digits: string): Promise<void> {
    this.#logger.info(`sendDTMF called with ${digits.length} digits.`);
    const request = this.callSession.sendDTMF(digits);
    this.notifyChange();
    try {
      await request;
    } catch (error) {
      this.#logger.error(`Could not send DTMF for call ${this.sessionId}`, error);
      this.notifyChange();
      this.reportError(error);
    }
  }

  async startRecording(): Promise<void> {
    await this.#recording.start().finally(() => this.notifyChange());
  }

  async stopRecording(): Promise<void> {
    await this.#recording.stop().finally(() => this.notifyChange());
  }

  async toggleAiProcessing(): Promise<void> {
    this.#logger.info(`toggleAiProcessing called for call ${this.sessionId}`);
    await this.callSession.toggleAiProcessing();
    this.notifyChange();
  }

  startWarmTransfer = (number: string, note?: string) => this.#transfer.start(number, note);
  stopWarmTransfer = () => this.#transfer.stop();
  switchParticipants = async () => this.#transfer.switchParticipants();
  startConference = async () => this.#transfer.startConference();

  async changeInputDevice(deviceId: string): Promise<void> {
    this.#logger.info(`changeInputDevice called with params ${deviceId}.`);
    await this.audioSession.changeInputDevice(deviceId);
  }

  async changeOutputDevice(deviceId: string): Promise<void> {
    this.#logger.info(`changeOuputDevice called with params ${deviceId}.`);
    await this.audioSession.changeOutputDevice(deviceId);
  }

  async shutdown(): Promise<void> {
    if (this.#hasShutdown) return;
    this.#hasShutdown = true;
    clearTimeout(this.#idleTimer);
    const results = await Promise.allSettled([
      // First, as it names the SIP session that the others let go.
      this.sendReport(),
      this.audioSession.shutdown(),
      this.headsetSession.destroyAndCleanup(),
      this.#transfer.shutdown(),
      this.callSession.shutdown(),
    ]);
    for (const result of results) {
      if (result.status === 'rejected') {
        this.#logger.error(`Could not release everything of call ${this.sessionId}`, result.reason);
      }
    }
    this.emit('onShutdown');
  }

  async sendReport(): Promise<void> {
    await this.#quality.sendReport();
  }

  /** What comes later than ringing can wait for it still counts. */
  async #loadMetadata(): Promise<void> {
    if (!this.callSession.options.enableTargetMetadata) return;
    const request = fetchTransferState(this.sessionId)
      .then((metadata) => {
        if (this.#hasShutdown) return;
        if (metadata?.transfer) this.#transfer.applyMetadata(metadata.transfer);
        this.notifyChange();
        this.#logger.info('Incoming call metadata loaded', metadata);
      })
      .catch((error: unknown) =>
        this.#logger.warn(`Could not load incoming call metadata for call ${this.sessionId}`, error),
      );
    await within(METADATA_TIMEOUT_MS, request);
  }

  async #setupEarlyMedia(): Promise<void> {
    try {
      await this.callSession.sendEarlyMedia(this.audioSession.getUserMediaConstraints());
      this.#connectAudio();
    } catch (error) {
      this.#logger.warn(
        `Early media setup failed for call ${this.sessionId}, falling back to standard flow`,
        error,
      );
    }
  }

  #connectAudio(): void {
    const handler = this.callSession.sipSession?.sessionDescriptionHandler;
    if (!this.#hasShutdown && handler instanceof Web.SessionDescriptionHandler) {
      this.audioSession.connect(handler);
    }
  }

  /** A call without its tones is still a call. */
  #play(sound: Promise<void>): void {
    sound.catch((error: unknown) => this.#logger.warn('Could not play the sound of the call', error));
  }
}
