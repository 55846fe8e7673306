/*
 * Gives the tests a handle, `window.callAudio`, on the app's sounds, devices and noise
 * suppression. It replaces `window.Audio` to collect the elements that the app makes, and builds
 * artificial microphones whose sound is known, so that levels before and after cleaning can be
 * compared. The handle is set last, so whoever waits for it finds all parts in place.
 */
import { RINGTONES } from '@/renderer/assets/ringtones';
import { CallSounds } from '@/renderer/telephony/audio/CallSounds';
import { listAudioDevices } from '@/renderer/telephony/audio/devices';
import {
  createNoiseSuppression,
  swapNoiseSuppressionSource,
} from '@/renderer/telephony/audio/noiseSuppression';
import { hiss, SAMPLE_RATE, speak } from '@/renderer/telephony/audio/noiseSuppression/testSounds';

/** Every element that the product makes, to see what still plays. */
const elements: HTMLAudioElement[] = [];
// `extends Audio` is evaluated before the assignment, so the base is still the browser's own
// class. The constructor passes no address on, so a sound plays only if its `src` is set
// afterwards.
window.Audio = class extends Audio {
  constructor() {
    super();
    elements.push(this);
  }
};

const wait = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms));

/** A microphone that hears the given sound for ever. */
function createMicrophone(sound: Float32Array): MediaStream {
  const context = new AudioContext({ sampleRate: SAMPLE_RATE });
  const buffer = new AudioBuffer({ length: sound.length, sampleRate: SAMPLE_RATE });
  buffer.copyToChannel(sound as Float32Array<ArrayBuffer>, 0);
  const source = new AudioBufferSourceNode(context, { buffer, loop: true });
  const destination = context.createMediaStreamDestination();
  source.connect(destination);
  source.start();
  return destination.stream;
}

const SECONDS = 2;

/** The quietest and the loudest moment while the sound comes round: pauses and syllables of somebody who speaks. */
async function measureExtremes(stream: MediaStream): Promise<{ quietest: number; loudest: number }> {
  const context = new AudioContext({ sampleRate: SAMPLE_RATE });
  const analyser = new AnalyserNode(context, { fftSize: 1024 });
  context.createMediaStreamSource(stream).connect(analyser);
  const samples = new Float32Array(analyser.fftSize);
  const levels: number[] = [];
  const start = performance.now();
  // Two rounds of the sound, 2 * 2 * 1000 = 4000 ms, and at least 100 readings, so that pauses and
  // syllables are both met. The loop gives up after 20 seconds all the same.
  const hasHeardAll = () => levels.length >= 100 && performance.now() > start + 2 * SECONDS * 1000;
  for (; !hasHeardAll() && performance.now() < start + 20_000; await wait(10)) {
    analyser.getFloatTimeDomainData(samples);
    // Digital silence is a stream that hasn't begun, or a dropout on a busy machine.
    if (samples.filter((sample) => sample === 0).length > samples.length / 10) continue;
    // The root mean square: the values 0.3 and -0.3 give 0.3, where a plain mean would give 0.
    levels.push(Math.sqrt(samples.reduce((sum, sample) => sum + sample ** 2, 0) / samples.length));
  }
  await context.close();
  // Without a single reading this gives Infinity and -Infinity, as `Math.min` and `Math.max` do
  // when called with nothing.
  return { quietest: Math.min(...levels), loudest: Math.max(...levels) };
}

const callAudio = {
  listAudioDevices,
  elements,

  async cleanNoisyVoice() {
    const noise = hiss(SECONDS);
    const noisy = createMicrophone(speak(SECONDS).map((sample, index) => sample + noise[index]!));
    const pipeline = await createNoiseSuppression(noisy);
    await wait(2000);
    const before = await measureExtremes(noisy);
    const after = await measureExtremes(pipeline.stream);
    // The second microphone speaks without hiss. It is measured through the same
    // `pipeline.stream`, as a listener would go on hearing it.
    pipeline.source = swapNoiseSuppressionSource(pipeline, createMicrophone(speak(SECONDS)));
    await wait(500);
    const swapped = await measureExtremes(pipeline.stream);
    await pipeline.context.close();
    return { before, after, swapped };
  },

  createSounds: (outputDeviceId: string, additionalOutputDeviceId?: string) =>
    new CallSounds({ ringtone: RINGTONES[0]!.src, outputDeviceId, additionalOutputDeviceId }),

  /** Length and level of each ringtone as the browser decodes it. */
  async measureRingtones() {
    // One sample long, since the context only decodes and never renders; decoding also brings each
    // file to its sample rate.
    const context = new OfflineAudioContext(1, 1, SAMPLE_RATE);
    return Promise.all(
      RINGTONES.map(async ({ name, src }) => {
        const file = await (await fetch(src)).arrayBuffer();
        const { duration, ...audio } = await context.decodeAudioData(file).then((buffer) => ({
          duration: buffer.duration,
          samples: buffer.getChannelData(0),
        }));
        const level = Math.sqrt(
          audio.samples.reduce((sum, sample) => sum + sample ** 2, 0) / audio.samples.length,
        );
        return { name, duration, level };
      }),
    );
  },
};

declare global {
  interface Window {
    callAudio: typeof callAudio;
  }
}
window.callAudio = callAudio;
