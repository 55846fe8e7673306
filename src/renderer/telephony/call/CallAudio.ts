import type { CallSounds } from '../audio/CallSounds';
import type { MicrophoneGate } from '../audio/MicrophoneGate';
import type { StartupAnomalyReport } from '../quality/StartupAnomalyAnalyzer';
import type { WebRTCStatsSnapshot } from '../quality/WebRTCStatsSnapshot';

/** What a call plays and captures, however its audio gets to the PBX. */
export interface CallAudio {
  readonly sounds: CallSounds;
  readonly microphone: MicrophoneGate;
  changeInputDevice(deviceId: string): Promise<void>;
  changeOutputDevice(deviceId: string): Promise<void>;
  getAudioDeviceNames(): Promise<{ input?: string; output?: string }>;
  getStats(): Promise<WebRTCStatsSnapshot | null>;
  getAnomalyReport(): StartupAnomalyReport | undefined;
}
