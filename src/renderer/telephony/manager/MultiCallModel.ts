/*
 * Decides which calls a user gets and carries events between the engine, the managed calls and the
 * interface. Incoming calls arrive through the host's callbacks, are held until they can ring and
 * are then admitted or refused; outgoing ones start in `dial`. Both ways meet in `#createCall`,
 * which stores the call synchronously, so that the check for a free place just before it stays
 * true. A changed call list or store makes the host look again at which engine is due. After
 * `shutdown` an instance is no longer usable, as its subscription and connection are gone.
 */
import EventEmitter from 'eventemitter3';
import type { Invitation } from 'sip.js';
import type { AudioDevice } from '@/renderer/core/calls/AudioDevice';
import { callLogger, createCallLogger } from '@/renderer/core/logging';
import {
  extractDialableCharacters,
  isAnonymousNumber,
  normalizeRemoteNumber,
} from '@/renderer/core/numbers/phoneNumbers';
import { wait } from '@/renderer/core/waiting';
import { isHeldInAnyWindow, isKeptInAnyWindow } from '@/renderer/core/windowLocks';
import { buildAudioConstraints } from '../audio/devices';
import type {
  CallAudioChoice,
  CallEngine,
  CallEvent,
  CallModel,
  CallStore,
  CallUser,
  DialParams,
  SessionConnectionStatus,
} from '../contracts';
import { ParticipantContactModel } from '../participantContacts/ParticipantContactModel';
import { CallError, CallErrorCode, isCallElsewhereState, isOverForUser } from '../vocabulary';
import { CallEngineHost, type CreateEngine } from './CallEngineHost';
import { getCallAudioChoice } from './callAudioChoice';
import { toDeviceError, trackDialedCall } from './dialOutcome';
import { EarlyCalls } from './EarlyCalls';
import { getInboxEventIdentifier } from './inboxEventIdentifier';
import { type ManagedCall, ManagedCalls } from './ManagedCalls';

export interface MultiCallModelEvents {
  /** A call was added or removed. */
  callsChanged: () => void;
  newOutgoingCall: (callId: string) => void;
  newIncomingCall: (callId: string) => void;
  /**
   * Also comes when another device has accepted the call.
   */
  onCallAccepted: (callId: string) => void;
  onCallError: (error: CallError) => void;
  sessionConnectionChanged: (status: SessionConnectionStatus) => void;
}

export interface MultiCallModelOptions {
  getUser: () => CallUser;
  store: CallStore;
  createEngine: CreateEngine;
}

/** Two seconds in steps, so that a page that has just woken handles what has arrived between them. */
const CANCEL_STEP_MS = 100;
const CANCEL_STEPS = 20;

/** The one call manager of a signed-in user. It admits one call at a time. */
export class MultiCallModel extends EventEmitter<MultiCallModelEvents> {
  readonly #getUser: () => CallUser;
  readonly #store: CallStore;
  readonly #calls: ManagedCalls;
  readonly #earlyCalls: EarlyCalls;
  readonly #host: CallEngineHost;
  readonly #unsubscribe: () => void;
  /**
   * The devices that running calls were last told to use. `#updateDevices` compares each new
   * choice with it.
   */
  #audio: CallAudioChoice;

  constructor(options: MultiCallModelOptions) {
    super();
    this.#getUser = options.getUser;
    this.#store = options.store;
    this.#audio = getCallAudioChoice(this.#store.getState());
    this.#calls = new ManagedCalls(this.#store);
    this.#calls.on('onCallError', (error) => this.emit('onCallError', error));
    this.#earlyCalls = new EarlyCalls(this.#store);
    this.#host = new CallEngineHost({
      store: this.#store,
      createEngine: options.createEngine,
      callbacks: {
        onCallReceived: (event, sipSession) => this.#receiveCall(event, sipSession),
        onCallAccepted: (event) => void this.#processAccepted(event),
        onCallTerminated: (event) => void this.#processTerminated(event),
        getAudioMedia: (sessionId) => this.#getAudioMedia(sessionId),
      },
    });
    this.#host.on('statusChanged', (status) => this.emit('sessionConnectionChanged', status));
    // Store changes alone aren't enough for the engine: a switch that had to wait for a call
    // becomes possible when the last call is removed.
    this.#calls.on('changed', () => {
      this.emit('callsChanged');
      this.#updateEngine();
    });
    this.#unsubscribe = this.#store.subscribe(() => {
      this.#updateEngine();
      this.#updateDevices();
    });
  }

  getEngineKind(): 'classic' | 'zel' {
    return this.#host.getEngineKind();
  }

  getEngine(): CallEngine {
    return this.#host.engine;
  }

  getSessionConnectionStatus(): SessionConnectionStatus {
    return this.#host.status;
  }

  reconnectSession(): Promise<void> {
    return this.#host.reconnect();
  }

  getManagedCalls(): ManagedCall[] {
    return this.#calls.getAll();
  }

  /** Never fails: failures are reported as `onCallError`. */
  async dial(params: DialParams): Promise<void> {
    // Without this, a call that only shows its end would stay next to the new one until its timer
    // fires.
    await this.#calls.cleanupEnded();
    const isUserInCall = await isHeldInAnyWindow('call');
    // Read only after the waits, because removing the last call may have led the host to another
    // engine.
    const { engine } = this.#host;
    const callId = engine.createCallId();
    const sessionId = engine.createSessionId();
    const logger = createCallLogger({ callId, sessionId });
    // Declared outside the `try` so that the error can name the device. It stays `null` when
    // dialling fails before a device is chosen.
    let inputDevice: AudioDevice | null = null;
    try {
      // Nothing may wait from here until the call is stored, or two clicks make two calls.
      const number = extractDialableCharacters(params.toNumber);
      if (!number) throw new CallError(CallErrorCode.INVALID_PHONE_NUMBER, 'Number not dialable');
      const { callerId, phoneId } = engine.resolvePhone(params.preferredPhoneId);
      // The answer about the other windows was fetched before, as it needs a wait. The calls of
      // this window are checked here, at the last moment, so a call stored meanwhile is noticed.
      if (isUserInCall || !this.canCreateNewCall()) {
        throw new CallError(CallErrorCode.DIAL_ERROR_ALREADY_IN_CALL, 'Cannot create new call');
      }
      const sessionManager = this.#host.getSessionManager();
      const callEvent: CallEvent = {
        callId,
        sessionId,
        onPhoneNumber: callerId,
        remotePhoneNumber: number,
        preferredContact: params.targetContact,
        phoneId,
        deviceId: engine.resolveDeviceId(sessionManager),
        targetChannelId: params.channelId,
        direction: 'OUTGOING',
      };
      const { audioSettings, ...devices } = getCallAudioChoice(this.#store.getState());
      inputDevice = devices.inputDevice;
      logger.info(`[${engine.kind}] Dialing call ${sessionId} from ${callerId} to ${number}.`);
      const callModel = this.#createCall(callEvent);
      // Comes before the engine dials, so listeners may hear of a call that still fails. They then
      // get `onCallError`, and `callsChanged` once it is removed.
      this.emit('newOutgoingCall', callId);
      const constraints = buildAudioConstraints(inputDevice?.id ?? '', audioSettings.noiseSuppression);
      await engine.dial(sessionManager, callModel, callEvent, constraints);
      trackDialedCall(callModel, params, this.#store.getState().favorites.favorites);
      logger.info(`Received onCallCreated for call ${callId}.`);
    } catch (error) {
      logger.error('Error dialing call', { callee: params.toNumber, sessionId }, error);
      this.emit('onCallError', toDeviceError(error, inputDevice));
      // Finds nothing to do when the failure came before the call was stored, for example for a
      // number without dialable characters. Otherwise the call goes at once, without its closing
      // animation.
      await this.#calls.cleanupCall(callId);
    }
  }

  canDial(numbers: string | string[]): boolean {
    return this.isNumberDialable(numbers) && this.#host.status === 'CONNECTED' && this.canCreateNewCall();
  }

  /**
   * One number that is on a running call rules out the whole list. Numbers are compared as
   * strings, so they have to be in the form in which the call keeps them. The check for anonymous
   * numbers applies only to a list of one.
   */
  isNumberDialable(numbers: string | string[]): boolean {
    const list = [numbers].flat();
    if (list.length === 1 && isAnonymousNumber(list[0])) return false;
    const isOnCall = (number: string) =>
      this.#getRunningCalls().some(
        ({ callModel }) => callModel.getInitialParticipant().phoneNumber === number,
      );
    return !list.some(isOnCall);
  }

  canCreateNewCall(): boolean {
    return this.#getRunningCalls().length === 0;
  }

  /** Without those that only show their end: they leave as soon as their place is needed. */
  #getRunningCalls(): ManagedCall[] {
    return this.getManagedCalls().filter(({ callModel }) => !isOverForUser(callModel.getState()));
  }

  /** Whoever is just being handed a call can't hand it on yet. */
  canTransfer(): boolean {
    // Counts ended calls as well, unlike `canCreateNewCall`: a second call that only shows its end
    // still prevents a transfer.
    const [first, ...others] = this.getManagedCalls();
    if (!first || others.length > 0) return false;
    const { state, allowedActions } = first.callModel.getCallInfo();
    return state === 'Established' && allowedActions.includes('addParticipant');
  }

  /**
   * Rejects instead of emitting `onCallError`, unlike `dial`, so the caller has to handle the
   * error. A missing call and one that can't be transferred have different codes.
   */
  async transfer({ toNumber }: { toNumber: string }): Promise<void> {
    const [first] = this.getManagedCalls();
    if (!first) {
      throw new CallError(
        CallErrorCode.TRANSFER_FAILED_MISSING_CALL_SESSION,
        'No call session found to start warm transfer',
      );
    }
    if (!this.canTransfer()) {
      throw new CallError(CallErrorCode.TRANSFER_FAILED, 'Current call is not eligible for transfer');
    }
    await first.callModel.startWarmTransfer(toNumber);
  }

  async shutdown(): Promise<void> {
    // First of all, so that a store change during the shutdown can't bring the host to update its
    // engine.
    this.#unsubscribe();
    // Calls that are still held return from `hold` with false and end there, without ringing or
    // being refused.
    this.#earlyCalls.dropAll();
    this.#host.disconnect();
    await this.#calls.shutdown();
  }

  /**
   * Holds the call until there may be room, then checks in a fixed order: dropped, duplicate, busy
   * in another window, busy here. The duplicate has to be recognised before the check for a free
   * place, because the call it repeats takes that place, and a 603 would be sent for it.
   */
  async #receiveCall(callEvent: CallEvent, sipSession?: Invitation): Promise<void> {
    const { callId } = callEvent;
    const logger = createCallLogger(callEvent);
    // A failed refusal is only logged, so that the steps after it, such as the cleanup, still run.
    const refuse = async (statusCode: number) => {
      try {
        await this.#host.getSessionManager().rejectCall(callId, sipSession, statusCode);
      } catch (error) {
        logger.warn('Could not reject incoming call', error);
      }
    };
    // Set by `makeRoom` while the call is held, and read after the duplicate check.
    let isInCallElsewhere = false;
    const makeRoom = async () => {
      // A repeated invitation would otherwise find its own call ringing in `#waitForCancel` and
      // wait the full two seconds for it.
      if (this.#calls.get(callId)) return;
      await this.#waitForCancel();
      await this.#calls.cleanupEnded();
      // The server-side PBX judges by itself.
      isInCallElsewhere = !!sipSession && this.canCreateNewCall() && (await isKeptInAnyWindow('call'));
    };
    // Whoever dropped the call has already settled it, so there is nobody left to refuse.
    if (!(await this.#earlyCalls.hold(callId, makeRoom))) return;
    // Asked again after the wait: of two invitations that arrive together, neither finds the other
    // in `makeRoom`.
    if (this.#calls.get(callId)) {
      logger.info(`Duplicate SIP invite for call ${callId}, rejecting with 480.`);
      // The call service knows both under one id: refusing there would end the call that lives.
      if (sipSession) await refuse(480);
      return;
    }
    if (isInCallElsewhere) {
      logger.info(`Could not create call ${callId}: The user is in a call in another window.`);
      // Unlike a 603, it leaves the caller to that window, which may just have accepted this very call.
      await refuse(480);
      return;
    }
    // What still runs now is established, outgoing or has kept ringing through the whole wait.
    if (!this.canCreateNewCall()) {
      const held = this.getManagedCalls().map(({ callModel }) => callModel.id);
      logger.info(
        `Could not create call ${callId}: Max parallel calls reached, got calls ${held}. Rejecting call with 603.`,
      );
      await refuse(603);
      return;
    }
    let callModel: CallModel;
    try {
      // Throws before the call is stored, for example without a microphone, so this branch has no
      // call to clean up.
      callModel = this.#createCall(callEvent, sipSession);
    } catch (error) {
      const { error: code, message } = CallError.wrapError(error);
      logger.error(`Error creating call ${callId}: [${code}] ${message}`, error);
      this.emit('onCallError', CallError.wrapError(error));
      // Unlike a 603, it leaves the caller to the user's other devices.
      await refuse(480);
      return;
    }
    try {
      await callModel.prepareIncomingCall();
    } catch (error) {
      // When the call was taken elsewhere during the preparation, the failure no longer matters:
      // it is neither reported nor refused. The call is removed in both cases.
      if (!isCallElsewhereState(callModel.getState())) {
        logger.error(`Error creating call ${callId}. Rejecting call with 480.`, error);
        this.emit(
          'onCallError',
          toDeviceError(error, getCallAudioChoice(this.#store.getState()).inputDevice),
        );
        await refuse(480);
      }
      await this.#calls.cleanupCall(callId);
      return;
    }
    // Whoever gave up before it rang doesn't bring the window to the front.
    if (!isOverForUser(callModel.getState())) this.emit('newIncomingCall', callId);
  }

  /**
   * After the computer has slept, a caller who has given up still rings first: the PBX may send a CANCEL only once the
   * INVITE is answered. Whoever rings now must not be refused for them.
   */
  async #waitForCancel(): Promise<void> {
    // Only an unanswered incoming call is worth waiting for. With an established or outgoing call
    // the loop ends before its first step, and the new caller is refused without delay.
    const isRinging = () =>
      this.#getRunningCalls().some(({ callModel }) => {
        const { direction, establishedAt } = callModel.getCallInfo();
        return direction === 'INCOMING' && establishedAt === null;
      });
    // Looks again after each 100 ms: a CANCEL handled after 250 ms ends the wait at 300 ms, and
    // without one it gives up after 20 steps, at 2000 ms.
    for (let step = 0; step < CANCEL_STEPS && isRinging(); step++) await wait(CANCEL_STEP_MS);
  }

  async #processAccepted({ callId, deviceId }: CallEvent): Promise<void> {
    // A call that is still held has never rung here, so the acceptance must come from another
    // device.
    this.#earlyCalls.drop(callId);
    const callModel = this.#calls.get(callId)?.callModel;
    if (!callModel) return;
    try {
      // The event doesn't say whether it means this device, so its device id is compared with the
      // engine's own id for this call.
      const ownDeviceId = this.#host.engine.resolveDeviceId(this.#host.getSessionManager(), callModel);
      const isAcceptedElsewhere = ownDeviceId !== deviceId;
      await callModel.onAcceptedEvent(isAcceptedElsewhere);
      this.emit('onCallAccepted', callId);
      // A call accepted here goes on and must not get a cleanup timer.
      if (!isAcceptedElsewhere) return;
      callLogger.info(
        `Accepted call ${callId} on another device ${deviceId} (own: ${callModel.getDeviceId()}), cleaning up after animation duration.`,
      );
      this.#calls.scheduleCleanupCall(callId);
    } catch (error) {
      callLogger.error('Could not process accepted callback', error);
    }
  }

  async #processTerminated({ callId, reason }: CallEvent): Promise<void> {
    this.#earlyCalls.drop(callId);
    const callModel = this.#calls.get(callId)?.callModel;
    if (!callModel) return;
    try {
      // Awaited before the cleanup is scheduled, so the model has dealt with its end when
      // `scheduleCleanupCall` looks at its call info.
      await callModel.onTerminatedEvent({ timestamp: Date.now(), reason });
    } catch (error) {
      callLogger.error('Could not process terminated callback', error);
    }
    // Runs after a failure too, or the ended call would stay. If the model's `onShutdown` has
    // already set a timer, that one is kept.
    this.#calls.scheduleCleanupCall(callId);
  }

  /**
   * Must stay synchronous, as `dial` and `#receiveCall` rely on nothing happening between their
   * check and the stored call. Throws a `CallError` when a device is missing, before any model
   * exists.
   */
  #createCall(callEvent: CallEvent, sipSession?: Invitation): CallModel {
    const { callId, sessionId, remotePhoneNumber, preferredContact } = callEvent;
    const user = this.#getUser();
    const state = this.#store.getState();
    const audio = getCallAudioChoice(state);
    const { inputDevice, outputDevice, additionalOutputDevice } = audio;
    if (!inputDevice) throw new CallError(CallErrorCode.INPUT_DEVICE_NOT_FOUND, 'Input device is required');
    if (!outputDevice)
      throw new CallError(CallErrorCode.OUTPUT_DEVICE_NOT_FOUND, 'Output device is required');
    callLogger.info(`Initializing call (${callId}) with the following audio devices:`, {
      inputDevice,
      outputDevice,
      additionalOutputDevice,
    });
    const callModel = this.#host.engine.createCallModel({
      callEvent,
      inboxEventIdentifier: getInboxEventIdentifier(callEvent, state.account.channels, user),
      user,
      flags: state.featureFlags,
      audio,
      sessionManager: this.#host.getSessionManager(),
      sipSession,
    });
    const participantContactModel = new ParticipantContactModel(this.#store, {
      sessionId,
      callId,
      remotePhoneNumber: normalizeRemoteNumber(remotePhoneNumber),
      region: user.getPhoneNumberRegion(),
      preferredContact,
    });
    // The last step, because it emits `changed` at once: listeners then find a complete call, and
    // the host learns that the engine is in use.
    this.#calls.add({ callModel, participantContactModel });
    return callModel;
  }

  /**
   * Matches the `docId` of the inbox event, not the session id of the call event. An unknown
   * session throws, while a known call without media may give `null`.
   */
  #getAudioMedia(sessionId: string): HTMLAudioElement | null {
    const session = this.getManagedCalls().find(
      ({ callModel }) => callModel.inboxEventIdentifier.docId === sessionId,
    );
    if (!session) throw new Error(`Call for session ${sessionId} not found`);
    return session.callModel.getAudioMedia();
  }

  #updateEngine(): void {
    try {
      // Calls that only show their end count as well, so the engine isn't replaced before their
      // models are released.
      this.#host.update(this.#calls.size > 0);
    } catch (error) {
      this.emit('onCallError', CallError.wrapError(error));
    }
  }

  /** A replaced device record counts as a change even under the same id: the system's default may have moved. */
  #updateDevices(): void {
    // Only the side that differs is passed on: a change from `Desk` to `Headset` as input leaves
    // the output of the call untouched.
    const previous = this.#audio;
    this.#audio = getCallAudioChoice(this.#store.getState());
    const { inputDevice, outputDevice } = this.#audio;
    if (inputDevice !== previous.inputDevice) {
      this.#changeDevice('input', inputDevice, (call, id) => call.changeInputDevice(id));
    }
    if (outputDevice !== previous.outputDevice) {
      this.#changeDevice('output', outputDevice, (call, id) => call.changeOutputDevice(id));
    }
  }

  /**
   * Starts the change for each managed call without waiting. A failure is reported for that call
   * alone and doesn't keep the others from changing.
   */
  #changeDevice(
    type: AudioDevice['type'],
    device: AudioDevice | null,
    change: (callModel: CallModel, deviceId: string) => Promise<void>,
  ): void {
    for (const { callModel } of this.getManagedCalls()) {
      callLogger.info(`Updating ${type} device for call ${callModel.id} to:`, device);
      change(callModel, device?.id ?? '').catch((error) => {
        callLogger.error(`Could not update ${type} device for call ${callModel.id}`, error);
        this.emit('onCallError', toDeviceError(error, device));
      });
    }
  }
}
