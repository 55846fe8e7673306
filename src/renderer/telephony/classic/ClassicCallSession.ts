import { callLogger } from '@/renderer/core/logging';
import type { CallDetails } from '../call/CallDetails';
import type { CallSession } from '../call/CallSession';
import type { RejectionReason } from '../vocabulary';
import { updateSkipTranscriptionAndSummary } from './callDocuments';
import { callServiceApi } from './callServiceApi';
import type { DeviceLease } from './DeviceLease';
import { DtmfQueue } from './DtmfQueue';

const TOGGLE_RECORDING_CODE = '*6';

/** What the call service is asked to do with one call. */
export class ClassicCallSession implements CallSession {
  aiProcessingPaused = false;
  /** Everything typed on the dial pad during the call. */
  dtmf = '';
  readonly #keys = new DtmfQueue(async (keys) => {
    const isSent = await callServiceApi.sendDtmf(this.options.id, keys);
    if (!isSent) throw new Error('The call service refused the keys');
  });
  /** Whether the service knows the call, so that it has to be told of its end. */
  #isRunning: boolean;

  constructor(
    readonly options: CallDetails,
    readonly device: DeviceLease,
  ) {
    this.#isRunning = options.direction === 'INCOMING';
  }

  async dial(): Promise<void> {
    const { id, inboxEventIdentifier, remotePhoneNumber, ownPhoneNumber, phoneId } = this.options;
    await callServiceApi.dial({
      phoneNumber: remotePhoneNumber,
      senderPhoneNumber: ownPhoneNumber,
      callId: id,
      sessionId: inboxEventIdentifier.docId,
      channelId: inboxEventIdentifier.channelId,
      phoneId,
      deviceId: this.device.id,
    });
    this.#isRunning = true;
  }

  /** False when the service refuses. */
  async hangup(): Promise<boolean> {
    if (!this.#isRunning) return true;
    this.#isRunning = false;
    return callServiceApi.hangup(this.options.id);
  }

  accept = () => callServiceApi.accept(this.options.id, this.device.id);
  reject = (reason: RejectionReason) => callServiceApi.reject(this.options.id, reason);
  hold = () => callServiceApi.hold(this.options.id);
  unhold = () => callServiceApi.unhold(this.options.id);

  /** Accounts on the zel PBX record there alone, by the code. */
  async startRecording(userId: string, hasZelPbx: boolean): Promise<void> {
    callLogger.info(`Start recording for call ${this.options.id}`);
    if (!hasZelPbx && !(await callServiceApi.startRecording(userId, this.options.id, this.device.id))) {
      throw new Error('The call service refused to start the recording');
    }
    await this.#sendRecordingCode(hasZelPbx);
  }

  async stopRecording(hasZelPbx: boolean): Promise<void> {
    callLogger.info(`Stop recording for call ${this.options.id}`);
    if (!hasZelPbx && !(await callServiceApi.stopRecording(this.options.id))) {
      throw new Error('The call service refused to stop the recording');
    }
    await this.#sendRecordingCode(hasZelPbx);
  }

  /** Takes the whole text typed so far; its last character is the new key. */
  async sendDTMF(value: string): Promise<void> {
    this.dtmf = value;
    await this.pressKeys(value.slice(-1));
  }

  pressKeys(keys: string): Promise<void> {
    return this.#keys.press(keys);
  }

  async toggleAiProcessing(): Promise<void> {
    const { userId, id, inboxEventIdentifier } = this.options;
    const isPaused = !this.aiProcessingPaused;
    await updateSkipTranscriptionAndSummary(userId, id, inboxEventIdentifier, isPaused);
    this.aiProcessingPaused = isPaused;
  }

  /** Keys that haven't left yet belong to a call that is over. */
  shutdown(): void {
    this.#keys.clear();
  }

  /** Off the zel PBX the request before it has decided whether the call is recorded, whatever becomes of the code. */
  async #sendRecordingCode(hasZelPbx: boolean): Promise<void> {
    try {
      await this.pressKeys(TOGGLE_RECORDING_CODE);
    } catch (error) {
      if (hasZelPbx) throw error;
      callLogger.warn(`Could not send the recording code for call ${this.options.id}`, error);
    }
  }
}
