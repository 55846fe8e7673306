/*
 * Assembles what a call over the zel PBX consists of and starts outgoing calls. Each call model is
 * put together from a call session, an audio session and a headset session, and its transfer
 * capabilities are settled at that moment. A SIP session that exists already is handed over at
 * once, while an outgoing call gets its own during dialling. Callers pass managers and models by
 * their general interfaces, so these are narrowed at run time before anything specific to zel is
 * called.
 */
import { getRemoteConfigNumber } from '@/renderer/core/cloud';
import { callLogger } from '@/renderer/core/logging';
import { getCallDetails } from '../call/CallDetails';
import type {
  AudioCaptureConstraints,
  CallEngine,
  CallEvent,
  CallModel,
  CallStore,
  CreateCallModelOptions,
  SessionManager,
  SessionManagerCallbacks,
} from '../contracts';
import { headsetManager } from '../headset/HeadsetManager';
import { HeadsetSession } from '../headset/HeadsetSession';
import { CallError, CallErrorCode } from '../vocabulary';
import { resolveTransferCapabilities } from './transferCapabilities';
import { ZelAudioSession } from './ZelAudioSession';
import { ZelCallModel } from './ZelCallModel';
import { ZelCallSession } from './ZelCallSession';
import { ZelSessionManager } from './ZelSessionManager';

/** Places and takes calls over the zel PBX. */
export class ZelCallEngine implements CallEngine {
  readonly #store: CallStore;
  readonly kind = 'zel';

  constructor(store: CallStore) {
    this.#store = store;
  }

  createCallId = () => ZelSessionManager.createCallId();
  createSessionId = () => ZelSessionManager.createSessionId();

  createSessionManager(callbacks: SessionManagerCallbacks): ZelSessionManager {
    return new ZelSessionManager(callbacks, this.#store);
  }

  createCallModel(options: CreateCallModelOptions): ZelCallModel {
    const { inboxEventIdentifier, flags, audio, sipSession } = options;
    // Collected in one object so that the log line below shows the exact inputs next to the
    // capabilities they led to.
    const rollout = {
      accountId: inboxEventIdentifier.accountId,
      isTestAccount: flags.isTestAccount ?? false,
      newZelTransfer: getRemoteConfigNumber('NEW_ZEL_TRANSFER'),
      newZelTransferConciergeOnly: getRemoteConfigNumber('NEW_ZEL_TRANSFER_CONCIERGE_ONLY'),
    };
    const capabilities = resolveTransferCapabilities(rollout);
    callLogger.info(
      `Zel transfer capabilities for account ${rollout.accountId}: ${JSON.stringify(capabilities)} because ${JSON.stringify(rollout)}`,
    );
    const details = getCallDetails(options, this.#store);
    const extensionId = this.#store.getState().extensions.appExtension?.id ?? null;
    const callModel = new ZelCallModel(
      new ZelCallSession({ ...details, ...capabilities, extensionId }),
      new ZelAudioSession(audio, { isOutgoing: details.direction === 'OUTGOING' }),
      new HeadsetSession(headsetManager, this.#store),
    );
    // The model has to know its session before it can accept, reject or hang up, as the call
    // session throws without one.
    if (sipSession) callModel.setSipSession(sipSession);
    return callModel;
  }

  async dial(
    sessionManager: SessionManager,
    callModel: CallModel,
    callEvent: CallEvent,
    constraints: AudioCaptureConstraints,
  ): Promise<void> {
    if (!(callModel instanceof ZelCallModel)) {
      throw new CallError(
        CallErrorCode.INVALID_STATE_ERROR,
        'Call model is not a Zel call model, but a classic call model',
      );
    }
    // The model plays two parts here: it receives the responses to the INVITE, and through the
    // callback it takes the session as soon as that exists.
    await toZelSessionManager(sessionManager).dial(callEvent, constraints, callModel, (session) =>
      callModel.setSipSession(session),
    );
  }

  /**
   * With no preferred phone the result is caller `anonymous` and an empty `phoneId`; with `42`
   * both fields are `42`.
   */
  resolvePhone(preferredPhoneId = ''): { callerId: string; phoneId: string } {
    return { callerId: preferredPhoneId || 'anonymous', phoneId: preferredPhoneId };
  }

  resolveDeviceId(sessionManager: SessionManager): string {
    return toZelSessionManager(sessionManager).getDeviceId();
  }
}

/**
 * Throws instead of casting, so that a manager of the other engine fails here with a clear error
 * and not later on a missing method.
 */
function toZelSessionManager(sessionManager: SessionManager): ZelSessionManager {
  if (sessionManager instanceof ZelSessionManager) return sessionManager;
  throw new CallError(
    CallErrorCode.INVALID_STATE_ERROR,
    'Session manager is not a Zel session manager, but a classic session manager',
  );
}
