/*
 * Keeps the whole state of one call in memory and tells listeners of changes through
 * onStateChange. Call buttons, events from the session manager and fixtures all end in a state
 * change or a flag change, after which listeners read a new snapshot from getCallInfo or
 * getActionsInfo. Until a fixture sets the parties, the only party is derived from the call's own
 * fields. A termination event sets the last state and then shuts the model down.
 */
import EventEmitter from 'eventemitter3';
import { normalizeStoredPhoneNumber } from '@/renderer/core/numbers/phoneNumbers';
import type { KelmTerminationReason } from '@/renderer/data';
import { createActionsInfo } from '../call/createActionsInfo';
import type { CallEvent, CallModel, CallModelEvents } from '../contracts';
import {
  type CallActionsInfo,
  type CallEventIdentifier,
  type CallInfo,
  CallModelState,
  type CallParticipant,
  type CallParticipantRole,
  type CallTransfer,
  conferenceCallControls,
  defaultCallControls,
  getIncomingCallSource,
  isConferenceState,
  isInvalidStateChange,
  RecordingState,
  transferCallControls,
} from '../vocabulary';

export type ParticipantFixture = 'single-active' | 'first-active' | 'second-active' | 'both-active';

const TARGET_NUMBER = '+491713920012';

/** A call that changes only by its own buttons, by fed events and by fixtures. */
export class MockCallModel extends EventEmitter<CallModelEvents> implements CallModel {
  readonly #callEvent: CallEvent;
  readonly id: string;
  #state: CallModelState = CallModelState.Initial;
  readonly #createdAt = Date.now();
  #establishedAt: number | null = null;
  #terminatedAt: number | null = null;
  #isHolding = false;
  #isMuted = false;
  #recordingState: RecordingState = RecordingState.NoRecording;
  #terminationReason: KelmTerminationReason | null = null;
  #dtmf = '';
  #aiProcessingPaused = false;
  /**
   * Undefined until a fixture fills it; methods that change lines then have no stored party to
   * change and only emit.
   */
  #participants: CallParticipant[] | undefined;
  #transfer: CallTransfer | undefined;
  #isShutDown = false;

  constructor(
    callEvent: CallEvent,
    readonly inboxEventIdentifier: CallEventIdentifier,
  ) {
    super();
    this.#callEvent = callEvent;
    this.id = callEvent.callId;
  }

  getState = () => this.#state;
  getEngine = () => 'corvex' as const;
  getDeviceId = () => this.#callEvent.deviceId;
  getAudioMedia = () => null;

  /**
   * Without a fixture the party is built anew each time, so its times and active line follow the
   * call and its hold flag. A fixture's first party is returned as stored.
   */
  getInitialParticipant(): CallParticipant {
    return (
      this.#participants?.[0] ?? {
        ...this.#createParticipant('INITIAL', this.#createdAt, !this.#isHolding),
        establishedAt: this.#establishedAt,
        leftAt: this.#terminatedAt,
        leftReason: this.#terminationReason ?? undefined,
      }
    );
  }

  getCallInfo(): CallInfo {
    const { direction, phoneId, onPhoneNumber } = this.#callEvent;
    const { channelId, originalIncomingChannelId } = this.inboxEventIdentifier;
    const initialParticipant = this.getInitialParticipant();
    return {
      state: this.#state,
      onPhoneNumber: normalizeStoredPhoneNumber(onPhoneNumber),
      channelId,
      originalIncomingChannelId,
      incomingCallSource: getIncomingCallSource({ direction, channelId, originalIncomingChannelId }),
      direction,
      terminationReason: this.#terminationReason,
      establishedAt: this.#establishedAt,
      terminatedAt: this.#terminatedAt,
      createdAt: this.#createdAt,
      phoneId,
      engine: 'mock-engine',
      participants: this.#participants ?? [initialParticipant],
      initialParticipant,
      transfer: this.#transfer,
      allowedActions: this.#getAllowedActions(),
      aiProcessingPaused: this.#aiProcessingPaused,
    };
  }

  getActionsInfo(): CallActionsInfo {
    return createActionsInfo(this, {
      isMuted: this.#isMuted,
      recordingState: this.#recordingState,
      dtmf: this.#dtmf,
      // There is no media connection to measure, so statistics are null.
      getStats: async () => null,
    });
  }

  isInvalidState = (next: CallModelState) => isInvalidStateChange(this.#state, next);

  /**
   * Makes no check of its own, so a test can force any state; methods that must respect the order
   * of states check before calling it.
   */
  setState(state: CallModelState): void {
    this.#state = state;
    this.emit('onStateChange');
  }

  async prepareIncomingCall() {
    this.setState(CallModelState.Ringing);
  }

  async accept() {
    if (this.#state !== CallModelState.Ringing) return;
    // Listeners see Establishing and then Established, one right after the other, with no wait
    // between them.
    this.setState(CallModelState.Establishing);
    this.#establish();
  }

  async reject() {
    if (this.#state !== CallModelState.Ringing && this.#state !== CallModelState.Establishing) return;
    // Set before the state, because emit runs listeners synchronously and they may read the reason
    // at once.
    this.#terminationReason = 'HANGUP';
    this.setState(CallModelState.Terminating);
  }

  async terminate() {
    if (this.isInvalidState(CallModelState.Terminating)) return;
    this.#terminationReason = 'HANGUP';
    // The call stays in Terminating until a termination event is fed in, which alone sets the end
    // time.
    this.setState(CallModelState.Terminating);
  }

  async onAcceptedEvent(acceptedElsewhere: boolean) {
    if (acceptedElsewhere) this.setState(CallModelState.AcceptedElsewhere);
    else if (!this.isInvalidState(CallModelState.Established)) this.#establish();
  }

  async onTerminatedEvent({ reason }: { reason?: KelmTerminationReason }) {
    if (this.isInvalidState(CallModelState.Terminated)) return;
    this.#terminatedAt = Date.now();
    // An event without a reason keeps the earlier one: after terminate(), an empty event leaves
    // HANGUP.
    this.#terminationReason = reason ?? this.#terminationReason;
    this.setState(CallModelState.Terminated);
    // Comes last, so that listeners have seen Terminated before onShutdown reaches them.
    await this.shutdown();
  }

  async hold() {
    if (this.#isHolding) return;
    this.#isHolding = true;
    // The flag covers the derived party, and this covers the parties of a fixture; both are needed
    // for hold to show in either case.
    this.#changeActiveLines(() => false);
  }

  async unhold() {
    if (!this.#isHolding) return;
    this.#isHolding = false;
    // A party that has left stays inactive; the others become active together.
    this.#changeActiveLines(({ leftAt }) => leftAt === null);
  }

  toggleMute() {
    this.#isMuted = !this.#isMuted;
    this.emit('onStateChange');
  }

  sendDTMF(digits: string) {
    this.#dtmf = digits;
    this.emit('onStateChange');
  }

  async startRecording() {
    this.#recordingState = RecordingState.Recording;
    this.emit('onStateChange');
  }

  async stopRecording() {
    // Without a running recording nothing happens, so NoRecording cannot turn into
    // StoppedRecording.
    if (this.#recordingState !== RecordingState.Recording) return;
    this.#recordingState = RecordingState.StoppedRecording;
    this.emit('onStateChange');
  }

  async switchParticipants() {
    // Flips each line: after the first-active fixture, true and false become false and true.
    this.#changeActiveLines(({ isActiveLine }) => !isActiveLine);
  }

  async startConference() {
    this.#changeActiveLines(() => true);
  }

  async startWarmTransfer() {}

  async stopWarmTransfer() {
    // Dropping the parties and the transfer together brings back the single derived party and
    // takes the transfer controls away.
    this.#participants = undefined;
    this.#transfer = undefined;
    this.setState(CallModelState.Established);
  }

  async toggleAiProcessing() {
    this.#aiProcessingPaused = !this.#aiProcessingPaused;
    this.emit('onStateChange');
  }

  startIdleTimeout() {}
  async changeInputDevice() {}
  async changeOutputDevice() {}
  async sendReport() {}

  async shutdown() {
    // The flag makes onShutdown fire once at most, even when shutdown is called again after a
    // termination event has already run it.
    if (this.#isShutDown) return;
    this.#isShutDown = true;
    this.emit('onShutdown');
  }

  /** Shows one or two parties, of whom those named are heard. */
  setParticipantFixture(kind: ParticipantFixture): void {
    const now = Date.now();
    // A call that is already established keeps its time, so switching between fixtures does not
    // restart its duration.
    this.#establishedAt ??= now;
    // Tests for the one excluded kind, so the first party is active in the other three; it joined
    // 30 seconds before the second.
    this.#participants = [this.#createParticipant('INITIAL', now - 30_000, kind !== 'second-active')];
    this.#transfer = undefined;
    if (kind !== 'single-active') {
      // The helper fills in the remote number of the call, so the second party must override it to
      // be a different one.
      this.#participants.push({
        ...this.#createParticipant('TARGET', now, kind !== 'first-active'),
        phoneNumber: TARGET_NUMBER,
      });
      // Having a transfer is what makes #getAllowedActions offer the transfer controls outside a
      // conference.
      this.#transfer = { transferId: 'mock-warm-transfer', type: 'zel' };
    }
    this.setState(CallModelState.Established);
  }

  setWarmTransferFixture(role: CallParticipantRole): void {
    this.setParticipantFixture(role === 'INITIAL' ? 'first-active' : 'second-active');
  }

  #establish(): void {
    this.#establishedAt = Date.now();
    this.setState(CallModelState.Established);
  }

  #getAllowedActions() {
    // The conference state is asked first, since a conference can still have its transfer set.
    if (isConferenceState(this.#state)) return conferenceCallControls;
    return this.#transfer ? transferCallControls : defaultCallControls;
  }

  #createParticipant(role: CallParticipantRole, joinedAt: number, isActiveLine: boolean): CallParticipant {
    const phoneNumber = normalizeStoredPhoneNumber(this.#callEvent.remotePhoneNumber);
    return { role, phoneNumber, joinedAt, establishedAt: null, leftAt: null, isActiveLine };
  }

  #changeActiveLines(isActive: (participant: CallParticipant) => boolean): void {
    // Builds new objects instead of changing the old ones, so a snapshot that a listener took
    // earlier keeps its values.
    this.#participants = this.#participants?.map((party) => ({ ...party, isActiveLine: isActive(party) }));
    this.emit('onStateChange');
  }
}
