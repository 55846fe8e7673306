/*
 * Builds the parts of a call that runs in the call service and picks the phone and device it goes
 * out with. Each call model gets its own session, audio and headset parts, while call events come
 * through the session manager. The shared contracts admit the managers and models of any engine,
 * so this one checks their class before it uses them.
 */
import { isAnonymousNumber } from '@/renderer/core/numbers/phoneNumbers';
import { anonymousCallerId, isPhoneDisabled } from '@/renderer/store';
import { getCallDetails } from '../call/CallDetails';
import type {
  CallEngine,
  CallModel,
  CallStore,
  CreateCallModelOptions,
  SessionManager,
  SessionManagerCallbacks,
} from '../contracts';
import { headsetManager } from '../headset/HeadsetManager';
import { HeadsetSession } from '../headset/HeadsetSession';
import { CallError, CallErrorCode } from '../vocabulary';
import { ClassicAudioSession } from './ClassicAudioSession';
import { ClassicCallModel } from './ClassicCallModel';
import { ClassicCallSession } from './ClassicCallSession';
import { ClassicSessionManager } from './ClassicSessionManager';
import { DeviceLease } from './DeviceLease';

/** Places and takes calls that run in the call service, for accounts without the zel PBX. */
export class ClassicCallEngine implements CallEngine {
  readonly #store: CallStore;
  readonly kind = 'classic';

  constructor(store: CallStore) {
    this.#store = store;
  }

  createCallId = () => crypto.randomUUID();
  createSessionId = () => crypto.randomUUID();

  createSessionManager(callbacks: SessionManagerCallbacks): ClassicSessionManager {
    return new ClassicSessionManager(callbacks);
  }

  createCallModel(options: CreateCallModelOptions): ClassicCallModel {
    const { callEvent, sessionManager } = options;
    if (!(sessionManager instanceof ClassicSessionManager)) {
      throw new CallError(
        CallErrorCode.INVALID_STATE_ERROR,
        'Session manager is not a classic session manager',
      );
    }
    // One lease is shared by the call session, the audio session and the reports below, so all of
    // them name the same device. It starts with the device that is active now.
    const device = new DeviceLease(this.#store.getState().devices.activeDeviceId);
    return new ClassicCallModel(
      new ClassicCallSession(getCallDetails(options, this.#store), device),
      new ClassicAudioSession(options.audio, device),
      new HeadsetSession(headsetManager, this.#store),
      {
        // Sends the news through the session manager like a pushed event. The device id is read at
        // the time of the report, not when the model is made.
        reportLost: (name, reason) =>
          sessionManager.report(name, { ...callEvent, deviceId: device.id, reason }),
        onTransferFailed: (listener) => sessionManager.onTransferFailed(callEvent.callId, listener),
      },
    );
  }

  async dial(_sessionManager: SessionManager, callModel: CallModel): Promise<void> {
    if (!(callModel instanceof ClassicCallModel)) {
      throw new CallError(CallErrorCode.INVALID_STATE_ERROR, 'Call model is not a classic call model');
    }
    await callModel.dial();
  }

  /**
   * The preferred value may be a phone's id or, with hasZelPbx, a sender number. An id that
   * matches wins, whatever the flag or the phone's state. Without the flag the list of connected
   * phones stays empty, so any other value ends in PHONE_NOT_FOUND.
   */
  resolvePhone(preferredPhoneId?: string): { callerId: string; phoneId: string } {
    const { accountFeatureFlags, phones } = this.#store.getState();
    const chosen = phones.phones.find(({ id }) => id === preferredPhoneId);
    if (chosen) return { callerId: chosen.callerId || anonymousCallerId, phoneId: chosen.id };
    // On the way to the zel PBX the app already calls by sender number, and any connected phone carries that.
    const connected = accountFeatureFlags.hasZelPbx
      ? phones.phones.filter(({ state }) => !isPhoneDisabled(state))
      : [];
    // With connected phones p1 (number A) and p2 (number B), the wish for B picks p2. The wish for
    // C picks p1, and the call still goes out with C as its caller id.
    const phone = connected.find(({ callerId }) => callerId === preferredPhoneId) ?? connected[0];
    if (!phone) {
      throw new CallError(CallErrorCode.PHONE_NOT_FOUND, `Phone with id ${preferredPhoneId} not found`);
    }
    // No wish or an anonymous number still needs a phone to carry the call; only the caller id is
    // hidden.
    const isHidden = !preferredPhoneId || isAnonymousNumber(preferredPhoneId);
    return { callerId: isHidden ? anonymousCallerId : preferredPhoneId, phoneId: phone.id };
  }

  resolveDeviceId(_sessionManager: SessionManager, callModel?: CallModel): string {
    // A running call keeps the device it holds, even if another one has become active since.
    return callModel?.getDeviceId() ?? this.#store.getState().devices.activeDeviceId;
  }
}
