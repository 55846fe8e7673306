/*
 * Joins the parts of one call's sound: the WebRTC session that carries it, the gate in front of
 * the microphone and the player for tones and voice. createAudioConnection has to finish before
 * playInCallAudio, which needs the output stream that the connection brings. The chosen device ids
 * are kept here, so that a choice made while connecting can be applied afterwards and the devices
 * can be named in the report. shutdown ends all the parts together.
 */
import { callLogger } from '@/renderer/core/logging';
import { CallSounds } from '../audio/CallSounds';
import { getAudioDeviceNames } from '../audio/devices';
import { MicrophoneGate } from '../audio/MicrophoneGate';
import type { CallAudio } from '../call/CallAudio';
import type { CallAudioChoice } from '../contracts';
import { StartupAnomalyAnalyzer, type StartupAnomalyReport } from '../quality/StartupAnomalyAnalyzer';
import type { WebRTCStatsSnapshot } from '../quality/WebRTCStatsSnapshot';
import { CallError, CallErrorCode } from '../vocabulary';
import type { DeviceLease } from './DeviceLease';
import { WebRTCSession } from './WebRTCSession';

/** What one call plays and captures. */
export class ClassicAudioSession implements CallAudio {
  readonly sounds: CallSounds;
  readonly microphone: MicrophoneGate;
  readonly #webRTCSession: WebRTCSession;
  #inputDeviceId: string;
  #outputDeviceId: string;
  /**
   * Turns true once connect has succeeded; until then a change of microphone is only remembered.
   */
  #isConnected = false;
  #isInputChangeDeferred = false;
  #anomalyAnalyzer: StartupAnomalyAnalyzer | undefined;

  constructor(audio: CallAudioChoice, device: DeviceLease) {
    this.#inputDeviceId = audio.inputDevice?.id ?? '';
    this.#outputDeviceId = audio.outputDevice?.id ?? '';
    this.#webRTCSession = new WebRTCSession(audio.audioSettings, this.#inputDeviceId, device);
    // The gate gets a function instead of tracks because no input stream exists yet, and changing
    // the microphone may replace it later. Without a stream it sees an empty list.
    this.microphone = new MicrophoneGate(() => this.#webRTCSession.getInputStream()?.getAudioTracks() ?? [], {
      isAnswered: false,
    });
    this.sounds = new CallSounds({
      ringtone: audio.ringtone,
      isRingtoneMuted: audio.isRingtoneMuted,
      outputDeviceId: this.#outputDeviceId,
      additionalOutputDeviceId: audio.additionalOutputDevice?.id,
    });
  }

  async createAudioConnection(targetCallId?: string): Promise<void> {
    await this.#webRTCSession.connect(targetCallId);
    // Has to be set before the deferred change runs, or changeInputDevice would only defer it
    // again. Example: the session starts connecting with microphone A, the user picks B, and B is
    // stored; after connecting, the call below switches to B. If that fails, the call goes on and
    // the failure is logged.
    this.#isConnected = true;
    if (!this.#isInputChangeDeferred) return;
    await this.changeInputDevice(this.#inputDeviceId).catch((error: unknown) =>
      callLogger.warn('Could not change to the input device chosen meanwhile', error),
    );
  }

  onConnectionLost(listener: () => void): void {
    this.#webRTCSession.onLost = listener;
  }

  /** The call is answered: both sides hear each other from now on. */
  async playInCallAudio(): Promise<void> {
    const stream = this.#webRTCSession.getOutputStream();
    if (!stream) throw new CallError(CallErrorCode.MISSING_OUTPUT_STREAM, 'No output stream available');
    this.microphone.update({ isAnswered: true });
    await this.sounds.playVoice(stream);
    this.#startAudioAnalysis(stream);
  }

  async changeInputDevice(deviceId: string): Promise<void> {
    this.#inputDeviceId = deviceId;
    this.#isInputChangeDeferred = !this.#isConnected;
    if (this.#isInputChangeDeferred) return;
    await this.#webRTCSession.changeMicrophone(deviceId);
    // A new microphone starts silent.
    this.microphone.update({});
  }

  async changeOutputDevice(deviceId: string): Promise<void> {
    this.#outputDeviceId = deviceId;
    await this.sounds.changeOutputDevice(deviceId);
  }

  getAudioDeviceNames(): Promise<{ input?: string; output?: string }> {
    return getAudioDeviceNames({ input: this.#inputDeviceId, output: this.#outputDeviceId });
  }

  getStats(): Promise<WebRTCStatsSnapshot | null> {
    return this.#webRTCSession.getStats();
  }

  getAnomalyReport(): StartupAnomalyReport | undefined {
    return this.#anomalyAnalyzer?.getReport();
  }

  async shutdown(): Promise<void> {
    this.sounds.shutdown();
    // Nobody waits for the analyzer to stop. The reference stays, so getAnomalyReport can still
    // ask it while the call is being released.
    void this.#anomalyAnalyzer?.stop();
    await this.#webRTCSession.closeConnection();
  }

  /**
   * Catches its own errors because the analysis is optional: an error passed on to playInCallAudio
   * would make the call model terminate an answered call.
   */
  #startAudioAnalysis(stream: MediaStream): void {
    try {
      this.#anomalyAnalyzer = new StartupAnomalyAnalyzer();
      this.#anomalyAnalyzer.start(stream);
    } catch (error) {
      callLogger.warn('Could not start audio anomaly detection', error);
    }
  }
}
