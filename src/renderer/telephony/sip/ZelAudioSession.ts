import type { Web } from 'sip.js';
import { isLocalAudioDebugEnabled } from '@/renderer/core/localAudioDebug';
import { callLogger } from '@/renderer/core/logging';
import { buildAudioConstraints, stopStream } from '../audio/devices';
import { MicrophoneGate } from '../audio/MicrophoneGate';
import { CallAudio } from '../call/CallAudio';
import type { AudioCaptureConstraints, CallAudioChoice } from '../contracts';
import { extractWebRTCStats } from '../quality/extractWebRTCStats';
import type { WebRTCStatsSnapshot } from '../quality/WebRTCStatsSnapshot';
import { WavRecorder } from './debugRecorder/WavRecorder';
import { captureMicrophone } from './microphoneCapture';

const OUTAGE_LIMIT_MS = 10_000;

/** The audio of a call on the zel PBX, over the connection that the SIP library makes for it. */
export class ZelAudioSession extends CallAudio {
  readonly microphone: MicrophoneGate;
  readonly #audio: CallAudioChoice;
  #handler: Web.SessionDescriptionHandler | undefined;
  #recorder: WavRecorder | undefined;
  #outageTimer: ReturnType<typeof setTimeout> | undefined;
  /** Chromium never frees a connection that is closed while it has news, nor what listens to it. */
  readonly #closing = new AbortController();

  constructor(audio: CallAudioChoice, { isOutgoing }: { isOutgoing: boolean }) {
    super(audio);
    this.#audio = audio;
    this.microphone = new MicrophoneGate(() => this.#senders.map(({ track }) => track), {
      isAnswered: isOutgoing,
    });
    // The remote audio is attached from outside, also to an element that has never played a sound.
    void this.sounds.changeOutputDevice(audio.outputDevice?.id ?? '');
    if (isLocalAudioDebugEnabled()) {
      this.#recorder = new WavRecorder(`zel_audio_${new Date().toISOString().replace(/[:.]/g, '-')}.wav`);
    }
  }

  /** The library's media handler, which owns the peer connection, comes some time after the call began. */
  connect(handler: Web.SessionDescriptionHandler): void {
    if (this.#handler === handler) return;
    const isInputOutdated = this.inputDeviceId !== this.#audio.inputDevice?.id;
    this.#handler = handler;
    this.microphone.update({});
    if (!isInputOutdated) return;
    this.changeInputDevice(this.inputDeviceId).catch((error: unknown) =>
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
      connection?.addEventListener('connectionstatechange', check, { signal: this.#closing.signal });
      check();
    });
  }

  /** Called once for each outage that no ICE restart has ended in time. */
  onConnectionLost(listener: () => void): void {
    const connection = this.#handler?.peerConnection;
    const check = () => {
      if (connection?.connectionState === 'connected') {
        clearTimeout(this.#outageTimer);
        this.#outageTimer = undefined;
      } else {
        this.#outageTimer ??= setTimeout(listener, OUTAGE_LIMIT_MS);
      }
    };
    connection?.addEventListener('connectionstatechange', check, { signal: this.#closing.signal });
  }

  getUserMediaConstraints(): AudioCaptureConstraints {
    return buildAudioConstraints(this.inputDeviceId, this.#audio.audioSettings.noiseSuppression);
  }

  /** Before the call has a connection, or when the last microphone was unplugged, the choice is only noted. */
  async changeInputDevice(deviceId: string): Promise<void> {
    this.inputDeviceId = deviceId;
    if (!this.#handler || !deviceId) return;
    const stream = await captureMicrophone(this.getUserMediaConstraints());
    const [track] = stream.getAudioTracks();
    const sender = this.#senders.find((candidate) => candidate.track?.kind === 'audio');
    if (!sender || !track || this.inputDeviceId !== deviceId) {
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
    this.analyseVoice(stream);
    this.#recorder?.start(stream).catch((error: unknown) => {
      callLogger.warn('Could not start remote audio WAV recording', error);
    });
  }

  override shutdown(): void {
    this.#closing.abort();
    clearTimeout(this.#outageTimer);
    void super.shutdown();
    // Closing the handler also stops the microphone.
    this.#handler?.close();
    this.#handler = undefined;
    void this.#recorder?.stop();
  }

  get #senders(): RTCRtpSender[] {
    return this.#handler?.peerConnection?.getSenders() ?? [];
  }
}
