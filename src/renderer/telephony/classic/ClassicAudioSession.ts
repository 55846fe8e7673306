/*
 * Ties the WebRTC connection of a call to its microphone gate and its sounds. The connection is
 * made first with the gate closed to the other side, and playInCallAudio() opens it once the call
 * is answered. A microphone chosen before the connection stands is remembered and applied as soon
 * as it does.
 */
import { callLogger } from '@/renderer/core/logging';
import { MicrophoneGate } from '../audio/MicrophoneGate';
import { CallAudio } from '../call/CallAudio';
import type { CallAudioChoice } from '../contracts';
import type { WebRTCStatsSnapshot } from '../quality/WebRTCStatsSnapshot';
import { CallError, CallErrorCode } from '../vocabulary';
import type { DeviceLease } from './DeviceLease';
import { WebRTCSession } from './WebRTCSession';

/** The audio of a call on the classic PBX, over a connection to the call service that is made before the call. */
export class ClassicAudioSession extends CallAudio {
  readonly microphone: MicrophoneGate;
  readonly #webRTCSession: WebRTCSession;
  #isConnected = false;
  #isInputChangeDeferred = false;

  constructor(audio: CallAudioChoice, device: DeviceLease) {
    super(audio);
    this.#webRTCSession = new WebRTCSession(audio.audioSettings, this.inputDeviceId, device);
    // The tracks are looked up through a function, as the input stream may not exist yet and can
    // change with the microphone.
    this.microphone = new MicrophoneGate(() => this.#webRTCSession.getInputStream()?.getAudioTracks() ?? [], {
      isAnswered: false,
    });
  }

  async createAudioConnection(targetCallId?: string): Promise<void> {
    await this.#webRTCSession.connect(targetCallId);
    this.sounds.playRefused();
    // Has to be set before the deferred change below, which would otherwise be deferred once more.
    // If that change fails, the connection still stands.
    this.#isConnected = true;
    if (!this.#isInputChangeDeferred) return;
    await this.changeInputDevice(this.inputDeviceId).catch((error: unknown) =>
      callLogger.warn('Could not change to the input device chosen meanwhile', error),
    );
  }

  onConnectionLost(listener: () => void): void {
    this.#webRTCSession.onLost = listener;
  }

  /** The call is answered: both sides hear each other from now on. */
  async playInCallAudio(): Promise<void> {
    const stream = this.#webRTCSession.getOutputStream();
    // Checked before the gate opens, so that a call without output doesn't send the user's voice.
    if (!stream) throw new CallError(CallErrorCode.MISSING_OUTPUT_STREAM, 'No output stream available');
    this.microphone.update({ isAnswered: true });
    await this.sounds.playVoice(stream);
    this.analyseVoice(stream);
  }

  async changeInputDevice(deviceId: string): Promise<void> {
    this.inputDeviceId = deviceId;
    this.#isInputChangeDeferred = !this.#isConnected;
    if (this.#isInputChangeDeferred) return;
    await this.#webRTCSession.changeMicrophone(deviceId);
    // A new microphone starts silent.
    this.microphone.update({});
  }

  getStats(): Promise<WebRTCStatsSnapshot | null> {
    return this.#webRTCSession.getStats();
  }

  override async shutdown(): Promise<void> {
    // Not awaited, so closing the connection doesn't wait for the sounds to finish shutting down.
    void super.shutdown();
    await this.#webRTCSession.closeConnection();
  }
}
