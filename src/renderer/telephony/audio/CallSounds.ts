import { callLogger } from '@/renderer/core/logging';
import { CallError, CallErrorCode } from '../vocabulary';
import { setAudioOutputDevice } from './setAudioOutputDevice';

const RINGBACK = './audio/waiting-new.mp3';
const BUSY_TONE = './audio/busytone-new.mp3';
const SILENCE = './audio/silence.mp3';

export interface CallSoundsOptions {
  /** Address of the ringtone's file. */
  ringtone: string;
  isRingtoneMuted?: boolean;
  outputDeviceId: string;
  /** A second output that rings too. */
  additionalOutputDeviceId?: string | null;
}

/** Everything that one call plays: ringtone, tones and the far side's voice, on the chosen outputs. */
export class CallSounds {
  readonly #options: CallSoundsOptions;
  /** Ringtone or ringback first, then the far side's voice. */
  readonly callAudio = new Audio();
  readonly #postCallAudio = new Audio();
  readonly #additionalAudio = new Audio();
  readonly #keepAliveAudio = new Audio();
  readonly #additionalKeepAliveAudio = new Audio();
  #outputDeviceId: string;
  #isBusyTonePlaying = false;
  #isShutDown = false;

  constructor(options: CallSoundsOptions) {
    this.#options = options;
    this.#outputDeviceId = options.outputDeviceId;
    // Some headsets fall asleep without sound and then swallow the first seconds of the call.
    this.#play(this.#keepAliveAudio, SILENCE, { loop: true }).catch((error) =>
      callLogger.warn('Could not start keep-alive audio', error),
    );
    this.#playAdditional(
      this.#additionalKeepAliveAudio,
      SILENCE,
      'Could not start additional keep-alive audio',
    );
  }

  async playRingtone(): Promise<void> {
    if (this.#options.isRingtoneMuted) return;
    this.#playAdditional(this.#additionalAudio, this.#options.ringtone, 'Could not play additional ringtone');
    await this.#play(this.callAudio, this.#options.ringtone, { loop: true });
  }

  /** Before anybody has touched the page, the browser refuses to play anything until the microphone is open. */
  playRefused(): void {
    const ringing = [this.callAudio, this.#additionalAudio];
    for (const element of [...ringing, this.#keepAliveAudio, this.#additionalKeepAliveAudio]) {
      if (element.paused && element.hasAttribute('src')) element.play().catch(() => {});
    }
  }

  stopAdditionalRingtone(): void {
    stop(this.#additionalAudio);
  }

  playRingback(): Promise<void> {
    return this.#play(this.callAudio, RINGBACK, { loop: true });
  }

  /** Played once; it goes on to its end when the call shuts down meanwhile. */
  playBusyTone(): Promise<void> {
    this.#isBusyTonePlaying = true;
    return this.#play(this.#postCallAudio, BUSY_TONE);
  }

  playVoice(stream: MediaStream): Promise<void> {
    this.stopAdditionalRingtone();
    return this.#play(this.callAudio, stream);
  }

  async changeOutputDevice(deviceId: string): Promise<void> {
    this.#outputDeviceId = deviceId;
    for (const element of [this.callAudio, this.#postCallAudio, this.#keepAliveAudio]) {
      await this.#route(element, deviceId);
    }
  }

  shutdown(): void {
    this.#isShutDown = true;
    stop(this.callAudio);
    stop(this.#additionalAudio);
    stop(this.#keepAliveAudio);
    stop(this.#additionalKeepAliveAudio);
    if (!this.#isBusyTonePlaying) stop(this.#postCallAudio);
  }

  #playAdditional(element: HTMLAudioElement, sound: string, failure: string): void {
    const deviceId = this.#options.additionalOutputDeviceId;
    if (!deviceId) return;
    this.#play(element, sound, { loop: true, deviceId }).catch((error) => callLogger.warn(failure, error));
  }

  async #play(
    element: HTMLAudioElement,
    sound: string | MediaStream,
    { loop = false, deviceId = this.#outputDeviceId } = {},
  ): Promise<void> {
    if (this.#isShutDown && element !== this.#postCallAudio) return;
    stop(element);
    if (typeof sound === 'string') element.src = sound;
    else element.srcObject = sound;
    element.loop = loop;
    element.load();
    const { src, srcObject } = element;
    const isCurrent = () => element.src === src && element.srcObject === srcObject;
    await this.#route(element, deviceId);
    if (!isCurrent()) return;
    try {
      await element.play();
    } catch (error) {
      // Another sound took this one's place before it began: nothing is wrong.
      if (!isCurrent()) return;
      throw new CallError(CallErrorCode.PLAY_AUDIO_FAILED, 'Could not play audio', error);
    }
  }

  async #route(element: HTMLAudioElement, deviceId: string): Promise<void> {
    try {
      await setAudioOutputDevice(element, deviceId);
    } catch (error) {
      callLogger.warn(
        `Could not set output device ${deviceId} for audio. Playing on default device...`,
        error,
      );
    }
  }
}

function stop(element: HTMLAudioElement): void {
  element.pause();
  element.removeAttribute('src');
  element.srcObject = null;
  element.load();
}
