/*
 * Keeps the ids of the chosen devices, the sounds of the call and the analysis of the far side's
 * voice. The microphone, the change of input and the statistics depend on how the audio is
 * carried, so subclasses supply them. The base class applies a new output device to the sounds
 * alone.
 */
import { callLogger } from '@/renderer/core/logging';
import { CallSounds } from '../audio/CallSounds';
import { getAudioDeviceNames } from '../audio/devices';
import type { MicrophoneGate } from '../audio/MicrophoneGate';
import type { CallAudioChoice } from '../contracts';
import { StartupAnomalyAnalyzer, type StartupAnomalyReport } from '../quality/StartupAnomalyAnalyzer';
import type { WebRTCStatsSnapshot } from '../quality/WebRTCStatsSnapshot';

/** What a call plays and captures, however its audio gets to the PBX. */
export abstract class CallAudio {
  readonly sounds: CallSounds;
  abstract readonly microphone: MicrophoneGate;
  protected inputDeviceId: string;
  #outputDeviceId: string;
  #anomalyAnalyzer: StartupAnomalyAnalyzer | undefined;

  constructor(audio: CallAudioChoice) {
    // No chosen device becomes an empty id, which the browser takes as the default when it sets an
    // output.
    this.inputDeviceId = audio.inputDevice?.id ?? '';
    this.#outputDeviceId = audio.outputDevice?.id ?? '';
    this.sounds = new CallSounds({
      ringtone: audio.ringtone,
      isRingtoneMuted: audio.isRingtoneMuted,
      outputDeviceId: this.#outputDeviceId,
      additionalOutputDeviceId: audio.additionalOutputDevice?.id,
    });
  }

  abstract changeInputDevice(deviceId: string): Promise<void>;
  abstract getStats(): Promise<WebRTCStatsSnapshot | null>;

  async changeOutputDevice(deviceId: string): Promise<void> {
    // Stored before the sounds have switched, so getAudioDeviceNames goes by the new device even
    // if the switch fails.
    this.#outputDeviceId = deviceId;
    await this.sounds.changeOutputDevice(deviceId);
  }

  getAudioDeviceNames(): Promise<{ input?: string; output?: string }> {
    return getAudioDeviceNames({ input: this.inputDeviceId, output: this.#outputDeviceId });
  }

  /**
   * Undefined until analyseVoice has created an analyzer. Shutdown stops the analyzer but keeps
   * it, so a report can still be asked for afterwards.
   */
  getAnomalyReport(): StartupAnomalyReport | undefined {
    return this.#anomalyAnalyzer?.getReport();
  }

  /**
   * The analyzer's stop isn't waited for. A subclass may return a promise, so callers have to
   * await the result.
   */
  shutdown(): void | Promise<void> {
    this.sounds.shutdown();
    void this.#anomalyAnalyzer?.stop();
  }

  /** Looks for faults in how the far side's voice begins. */
  protected analyseVoice(stream: MediaStream): void {
    // The analysis is an extra: if it can't start, that is logged and the call goes on.
    try {
      this.#anomalyAnalyzer = new StartupAnomalyAnalyzer();
      this.#anomalyAnalyzer.start(stream);
    } catch (error) {
      callLogger.warn('Could not start audio anomaly detection', error);
    }
  }
}
