import type { Web } from 'sip.js';
import { isLocalAudioDebugEnabled } from '@/renderer/core/localAudioDebug';
import { callLogger } from '@/renderer/core/logging';
import { CallSounds } from '../audio/CallSounds';
import { buildAudioConstraints, getAudioDeviceNames, stopStream } from '../audio/devices';
import { MicrophoneGate } from '../audio/MicrophoneGate';
import type { CallAudio } from '../call/CallAudio';
import type { AudioCaptureConstraints, CallAudioChoice } from '../contracts';
import { extractWebRTCStats } from '../quality/extractWebRTCStats';
import { StartupAnomalyAnalyzer, type StartupAnomalyReport } from '../quality/StartupAnomalyAnalyzer';
import type { WebRTCStatsSnapshot } from '../quality/WebRTCStatsSnapshot';
import { WavRecorder } from './debugRecorder/WavRecorder';
import { captureMicrophone } from './microphoneCapture';

const OUTAGE_LIMIT_MS = 10_000;

/** What one call plays, and the microphone on the connection that the SIP library makes for it. */
export class ZelAudioSession implements CallAudio {
  readonly sounds: CallSounds;
  readonly microphone: MicrophoneGate;
  readonly #audio: CallAudioChoice;
  #inputDeviceId: string;
  #outputDeviceId: string;
  #handler: Web.SessionDescriptionHandler | undefined;
  #anomalyAnalyzer: StartupAnomalyAnalyzer | undefined;
  #recorder: WavRecorder | undefined;
  #outageTimer: ReturnType<typeof setTimeout> | undefined;

  constructor(audio: CallAudioChoice, { isOutgoing }: { isOutgoing: boolean }) {
    this.#audio = audio;
    this.#inputDeviceId = audio.inputDevice?.id ?? '';
    this.#outputDeviceId = audio.outputDevice?.id ?? '';
    this.microphone = new MicrophoneGate(() => this.#senders.map(({ track }) => track), {
      isAnswered: isOutgoing,
    });
    this.sounds = new CallSounds({
      ringtone: audio.ringtone,
      isRingtoneMuted: audio.isRingtoneMuted,
      outputDeviceId: this.#outputDeviceId,
      additionalOutputDeviceId: audio.additionalOutputDevice?.id,
    });
    // The remote audio is attached from outside, also to an element that has never played a sound.
    void this.sounds.changeOutputDevice(this.#outputDeviceId);
    if (isLocalAudioDebugEnabled()) {
      this.#recorder = new WavRecorder(`zel_audio_${new Date().toISOString().replace(/[:.]/g, '-')}.wav`);
    }
  }

  /** The library's media handler, which owns the peer connection, comes some time after the call began. */
  connect(handler: Web.SessionDescriptionHandler): void {
    if (this.#handler === handler) return;
    const isInputOutdated = this.#inputDeviceId !== this.#audio.inputDevice?.id;
    this.#handler = handler;
    this.microphone.update({});
    if (!isInputOutdated) return;
    this.changeInputDevice(this.#inputDeviceId).catch((error: unknown) =>
      callLogger.warn('Could not change to the input device chosen meanwhile', error),
    );
  }

  /** True once ICE and DTLS have connected, false when they fail. */
  waitForConnection(): Promise<boolean> {
    const connection = this.#handler?.peerConnection;
    return new Promise((resolve) => {
      const check = () => {
        if (connection?.connectionState === 'connected') resolve(true);
        if (!connection || connection.connectionState === 'failed') resolve(false);
      };
      connection?.addEventListener('connectionstatechange', check);
      check();
    });
  }

  /** Called once for each outage that no ICE restart has ended in time. */
  onConnectionLost(listener: () => void): void {
    const connection = this.#handler?.peerConnection;
    connection?.addEventListener('connectionstatechange', () => {
      if (connection.connectionState === 'connected') {
        clearTimeout(this.#outageTimer);
        this.#outageTimer = undefined;
      } else {
        this.#outageTimer ??= setTimeout(listener, OUTAGE_LIMIT_MS);
      }
    });
  }

  getUserMediaConstraints(): AudioCaptureConstraints {
    return buildAudioConstraints(this.#inputDeviceId, this.#audio.audioSettings.noiseSuppression);
  }

  /** Before the call has a connection, or when the last microphone was unplugged, the choice is only noted. */
  async changeInputDevice(deviceId: string): Promise<void> {
    this.#inputDeviceId = deviceId;
    if (!this.#handler || !deviceId) return;
    const stream = await captureMicrophone(this.getUserMediaConstraints());
    const [track] = stream.getAudioTracks();
    const sender = this.#senders.find((candidate) => candidate.track?.kind === 'audio');
    if (!sender || !track || this.#inputDeviceId !== deviceId) {
      stopStream(stream);
      if (!sender) callLogger.warn('Cannot change input device, no audio sender found');
      return;
    }
    const previous = sender.track;
    try {
      await sender.replaceTrack(track);
      previous?.stop();
    } catch (error) {
      // The call ended meanwhile; nobody else would close this microphone.
      stopStream(stream);
      throw error;
    }
    this.microphone.guard(track);
  }

  async changeOutputDevice(deviceId: string): Promise<void> {
    this.#outputDeviceId = deviceId;
    await this.sounds.changeOutputDevice(deviceId);
  }

  getAudioDeviceNames(): Promise<{ input?: string; output?: string }> {
    return getAudioDeviceNames({ input: this.#inputDeviceId, output: this.#outputDeviceId });
  }

  async getStats(): Promise<WebRTCStatsSnapshot | null> {
    const connection = this.#handler?.peerConnection;
    return connection ? extractWebRTCStats(await connection.getStats()) : null;
  }

  startAudioAnalysis(): void {
    const stream = this.sounds.callAudio.srcObject;
    if (!(stream instanceof MediaStream)) {
      callLogger.debug('Could not start audio analysis, stream is not a MediaStream');
      return;
    }
    try {
      this.#anomalyAnalyzer = new StartupAnomalyAnalyzer();
      this.#anomalyAnalyzer.start(stream);
    } catch (error) {
      callLogger.warn('Could not start audio anomaly detection', error);
    }
    this.#recorder?.start(stream).catch((error: unknown) => {
      callLogger.warn('Could not start remote audio WAV recording', error);
    });
  }

  getAnomalyReport(): StartupAnomalyReport | undefined {
    return this.#anomalyAnalyzer?.getReport();
  }

  shutdown(): void {
    clearTimeout(this.#outageTimer);
    this.sounds.shutdown();
    // Closing the handler also stops the microphone.
    this.#handler?.close();
    this.#handler = undefined;
    void this.#anomalyAnalyzer?.stop();
    void this.#recorder?.stop();
  }

  get #senders(): RTCRtpSender[] {
    return this.#handler?.peerConnection?.getSenders() ?? [];
  }
}
