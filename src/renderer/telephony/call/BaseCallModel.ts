/*
 * Keeps the state of a call and offers the actions that work alike on every PBX, while accepting,
 * ending, transfers and conferences are left to subclasses. Hold, recording and quality are done
 * by helpers that share the call's session or audio. Changes of state, mute, hold and recording
 * come together in notifyChange, which updates the quality analyzer and then emits onStateChange.
 * Errors go out as onCallError, and release ends with onShutdown.
 */
import EventEmitter from 'eventemitter3';
import { createCallLogger, type Logger } from '@/renderer/core/logging';
import { within } from '@/renderer/core/waiting';
import { holdInThisWindow } from '@/renderer/core/windowLocks';
import type { KelmTerminationReason } from '@/renderer/data';
import { type CallModelEvents, IDLE_TIMEOUT_MS } from '../contracts';
import type { HeadsetSession } from '../headset/HeadsetSession';
import {
  type CallActionsInfo,
  CallError,
  CallErrorCode,
  type CallEventIdentifier,
  type CallInfo,
  CallModelState,
  type CallParticipant,
  getIncomingCallSource,
  isInvalidStateChange,
  isOverForUser,
} from '../vocabulary';
import type { CallAudio } from './CallAudio';
import { CallHold } from './CallHold';
import { CallQuality } from './CallQuality';
import { CallRecording } from './CallRecording';
import type { CallSession } from './CallSession';
import { createActionsInfo } from './createActionsInfo';

/** No other call can be placed or taken until this one is released, so a slow service isn't waited for. */
const RELEASE_LIMIT_MS = 1000;

/** What is the same for every call, whichever PBX runs it. */
export abstract class BaseCallModel extends EventEmitter<CallModelEvents> {
  protected readonly logger: Logger;
  protected readonly holding: CallHold;
  protected readonly quality: CallQuality;
  protected state: CallModelState = CallModelState.Initial;
  protected establishedAt: number | null = null;
  protected terminatedAt: number | null = null;
  protected terminationReason: KelmTerminationReason | null = null;
  readonly #createdAt = Date.now();
  #idleTimer: ReturnType<typeof setTimeout> | undefined;
  /**
   * Does nothing until occupyUser puts the real release here, so setState and release can call it
   * without asking whether the user was ever occupied.
   */
  #freeUser = () => {};
  readonly #recording: CallRecording;
  readonly #callSession: CallSession;
  readonly #audio: CallAudio;

  constructor(
    callSession: CallSession,
    audio: CallAudio,
    protected readonly headsetSession: HeadsetSession,
  ) {
    super();
    this.#callSession = callSession;
    this.#audio = audio;
    // The id and the session id are read from the call session, so that field has to be set before
    // this line.
    this.logger = createCallLogger({ callId: this.id, sessionId: this.sessionId });
    this.holding = new CallHold(callSession, audio.microphone, () => this.notifyChange());
    this.quality = new CallQuality(callSession.options, audio);
    this.#recording = new CallRecording(callSession, () => this.notifyChange());
    // Nobody waits for an action begun on the headset, so a failed accept is reported as an event
    // instead of being lost as an unhandled rejection.
    headsetSession.on('onHeadsetAcceptCall', () => void this.accept().catch(this.reportError));
    headsetSession.on('onHeadsetTerminateCall', () => void this.terminate());
    // An outgoing call occupies the user from the start. An incoming one doesn't until occupyUser
    // is called for it.
    if (!this.isIncoming) this.occupyUser();
  }

  abstract accept(): Promise<void>;
  abstract terminate(): Promise<void>;
  abstract onTerminatedEvent(event: { timestamp: number; reason?: KelmTerminationReason }): Promise<void>;
  abstract sendDTMF(digits: string): void;
  abstract startWarmTransfer(number: string, note?: string): Promise<void>;
  abstract stopWarmTransfer(): Promise<void>;
  abstract switchParticipants(): Promise<void>;
  abstract startConference(): Promise<void>;

  get id(): string {
    return this.#callSession.options.id;
  }

  get inboxEventIdentifier(): CallEventIdentifier {
    return this.#callSession.options.inboxEventIdentifier;
  }

  get sessionId(): string {
    return this.inboxEventIdentifier.docId;
  }

  getState(): CallModelState {
    return this.state;
  }

  getDeviceId(): string {
    return this.#callSession.options.deviceId;
  }

  /**
   * The participant counts as joined when this model is created, not when the call is answered;
   * establishedAt tells the latter. On hold the line isn't the active one.
   */
  getInitialParticipant(): CallParticipant {
    return {
      role: 'INITIAL',
      phoneNumber: this.#callSession.options.remotePhoneNumber,
      joinedAt: this.#createdAt,
      establishedAt: this.establishedAt,
      leftAt: this.terminatedAt,
      leftReason: this.terminationReason ?? undefined,
      isActiveLine: !this.holding.isHolding,
    };
  }

  getActionsInfo(): CallActionsInfo {
    return createActionsInfo(this, {
      isMuted: this.#audio.microphone.conditions.isMuted,
      recordingState: this.#recording.state,
      dtmf: this.#callSession.dtmf,
      // Mute and recording state are those of this moment, but the statistics are fetched anew
      // whenever this function is called.
      getStats: () => this.#audio.getStats(),
    });
  }

  /**
   * Answers true for a change that must not happen, and logs it. setState doesn't check this
   * itself, so a caller that may come too late, for example with a delayed event, has to ask here
   * first.
   */
  isInvalidState(next: CallModelState): boolean {
    if (!isInvalidStateChange(this.state, next)) return false;
    this.logger.warn(
      `Invalid CallState change from ${this.state} to ${next} for call ${this.id} with sessionId ${this.sessionId}.`,
    );
    return true;
  }

  setState(state: CallModelState): void {
    this.logger.info(`Call ${this.id} state changed to ${state}.`);
    this.state = state;
    // The user is freed as soon as the call is over for them and doesn't have to wait for release,
    // which may take longer.
    if (isOverForUser(state)) this.#freeUser();
    this.notifyChange();
  }

  startIdleTimeout(): void {
    this.#idleTimer = setTimeout(() => {
      // Answering doesn't clear the timer, only release does. So the state is looked at when the
      // time is up, and a call that has been answered meanwhile is left alone.
      if (this.state !== CallModelState.Ringing || !this.isIncoming) return;
      void this.onTerminatedEvent({ timestamp: Date.now(), reason: 'TERMINATED' });
    }, IDLE_TIMEOUT_MS);
  }

  async hold(): Promise<void> {
    await this.whileCallLasts(this.holding.start());
  }

  async unhold(): Promise<void> {
    await this.whileCallLasts(this.holding.stop());
  }

  /**
   * Flips only the user's own mute. Being held is a separate condition of the microphone, so a
   * held call stays silent even when it is unmuted.
   */
  toggleMute(): void {
    this.logger.info('toggleMute called.');
    const { microphone } = this.#audio;
    microphone.update({ isMuted: !microphone.conditions.isMuted });
    this.notifyChange();
  }

  startRecording = (userId: string, hasZelPbx: boolean) =>
    this.whileCallLasts(this.#recording.start(userId, hasZelPbx));
  stopRecording = (hasZelPbx: boolean) => this.whileCallLasts(this.#recording.stop(hasZelPbx));

  async toggleAiProcessing(): Promise<void> {
    this.logger.info(`Toggling AI processing for call ${this.id}`);
    await this.#callSession.toggleAiProcessing();
    // Reached only when the request has succeeded; a failure goes to the caller and the screens
    // aren't told of a change.
    this.notifyChange();
  }

  changeInputDevice = (deviceId: string) => this.#audio.changeInputDevice(deviceId);
  changeOutputDevice = (deviceId: string) => this.#audio.changeOutputDevice(deviceId);

  /** Tells the screens. */
  notifyChange(): void {
    // Has to come with every change, because this is how the analyzer learns that the user has
    // muted or held the call.
    this.quality.expectSilence(this.holding);
    this.emit('onStateChange');
  }

  /**
   * An arrow function, so that it keeps its call when it is handed on as a callback, as in the
   * constructor.
   */
  reportError = (error: unknown): void => {
    this.emit('onCallError', CallError.wrapError(error));
  };

  /** The PBX goes on with a call whose audio is gone, and so does the timer. */
  protected reportLostAudio = (): void => {
    this.logger.error(`The media connection of call ${this.id} was lost`);
    this.reportError(new CallError(CallErrorCode.AUDIO_CREATION_ERROR, 'Media connection lost'));
  };

  protected get isIncoming(): boolean {
    return this.#callSession.options.direction === 'INCOMING';
  }

  /** In their other windows the user can neither dial then nor, where the PBX rings those, take the next caller. */
  protected occupyUser(): void {
    this.#freeUser = holdInThisWindow('call');
  }

  /**
   * The ringtone isn't waited for, so a sound that is slow or blocked doesn't delay the ringing
   * state. The idle timer ends the call if it is incoming and still rings after IDLE_TIMEOUT_MS.
   */
  protected ring(): void {
    this.headsetSession.signalIncomingCall();
    this.play(this.#audio.sounds.playRingtone());
    this.setState(CallModelState.Ringing);
    this.startIdleTimeout();
  }

  /** What the PBX refuses because the call has ended meanwhile is no failure to the user. */
  protected async whileCallLasts(request: Promise<void>): Promise<void> {
    try {
      await request;
    } catch (error) {
      if (!isOverForUser(this.state)) throw error;
    }
  }

  protected describe() {
    const { inboxEventIdentifier, direction, ownPhoneNumber, phoneId } = this.#callSession.options;
    const { channelId, originalIncomingChannelId } = inboxEventIdentifier;
    // The check against CallInfo keeps the exact type of this object, so a subclass that completes
    // it still sees which fields are already there.
    return {
      state: this.state,
      onPhoneNumber: ownPhoneNumber,
      channelId,
      originalIncomingChannelId,
      incomingCallSource: getIncomingCallSource({ direction, channelId, originalIncomingChannelId }),
      direction,
      terminationReason: this.terminationReason,
      establishedAt: this.establishedAt,
      terminatedAt: this.terminatedAt,
      createdAt: this.#createdAt,
      phoneId,
      initialParticipant: this.getInitialParticipant(),
      aiProcessingPaused: this.#callSession.aiProcessingPaused,
    } satisfies Partial<CallInfo>;
  }

  /** Goes on to the end also when a step fails. */
  protected async release(steps: (() => unknown)[]): Promise<void> {
    clearTimeout(this.#idleTimer);
    this.#freeUser();
    // All steps start at once, in their order but without waiting for each other. Steps that
    // depend on one another therefore belong in one function. Each catches its own error, so
    // Promise.all can't reject and cut the others short.
    const released = steps.map(async (step) => {
      try {
        await step();
      } catch (error) {
        this.logger.error(`Could not release everything of call ${this.id}`, error);
      }
    });
    // Steps that take longer than 1000 ms aren't cancelled. They go on after onShutdown, and their
    // errors are still logged.
    await within(RELEASE_LIMIT_MS, Promise.all(released), () => {});
    this.emit('onShutdown');
  }

  /** A call without its tones is still a call. */
  protected play(sound: Promise<void>): void {
    sound.catch((error: unknown) => this.logger.warn('Could not play the sound of the call', error));
  }
}
