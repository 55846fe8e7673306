import { FRAME_MS, FRAME_SAMPLES, type Frame, type Listener, SAMPLE_RATE, type Speaker } from './frames';

const SYLLABLE_MS = 220;
const SENTENCE_MS = 2200;
const BREATH_MS = 900;
const LOUDNESS = 7000;

/** How strong each harmonic of a voice is; the first carries the pitch by which people are told apart. */
const HARMONICS = [1, 0.55, 0.35, 0.2, 0.1];

export const pitchOf = (number: string): number =>
  150 + (Number(number.replace(/\D/g, '').slice(-3)) % 30) * 10;

/** Murmured sentences with a breath between them, at a pitch that belongs to the number. */
export function createVoice(number: string): Speaker & Partial<Listener> {
  const pitch = pitchOf(number);
  let sample = 0;
  return {
    read() {
      const atMs = ((sample / SAMPLE_RATE) * 1000) % (SENTENCE_MS + BREATH_MS);
      if (atMs >= SENTENCE_MS) {
        sample += FRAME_SAMPLES;
        return undefined;
      }
      return Int16Array.from({ length: FRAME_SAMPLES }, () => {
        const seconds = sample++ / SAMPLE_RATE;
        const syllable = Math.sin((Math.PI * seconds * 1000) / SYLLABLE_MS) ** 2;
        const wave = HARMONICS.reduce(
          (sum, strength, i) => sum + strength * Math.sin(2 * Math.PI * pitch * (i + 1) * seconds),
          0,
        );
        return LOUDNESS * (0.25 + 0.75 * syllable) * wave;
      });
    },
  };
}

const ECHO_DELAY_MS = 400;

/** Says what it hears, late enough to be told apart from the own voice. */
export function createEcho(): Speaker & Listener {
  const heard: Frame[] = [];
  return {
    read: () => (heard.length * FRAME_MS > ECHO_DELAY_MS ? heard.shift() : undefined),
    write: (frame) => void heard.push(frame),
  };
}
