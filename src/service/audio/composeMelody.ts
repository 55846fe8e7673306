import { createRandom } from '../demo/random';
import { MP3_FRAME, MP3_SAMPLE_RATE, Mp3Writer } from './Mp3Writer';

const PHRASE_FRAMES = 80;
const PHRASE_SAMPLES = PHRASE_FRAMES * MP3_FRAME.samples;
const PHRASE_SECONDS = PHRASE_SAMPLES / MP3_SAMPLE_RATE;
const BEAT_SECONDS = PHRASE_SECONDS / 8;

/** Semitones above middle C, one per beat. All are of one pentatonic scale, so any phrase may follow any other. */
const QUESTIONS = [
  [7, 9, 12, null, 16, 14],
  [12, null, 9, 7, 9, 14],
  [16, 14, 12, 14, null, 7],
];
const ANSWERS = [
  [4, 2, 0, null, -3, 0],
  [-5, 0, 4, 2, null, 0],
  [7, null, 4, 2, 4, -3],
];
const VOLUMES = [0.06, 0.11, 0.17, 0.24];
/** However long a file is, its loudness changes about this often, which gives its waveform a shape. */
const SWELLS = 48;

const encodedPhrases = new Map<string, Buffer>();

/** A soft mallet: a quick attack, a long decay, and an overtone that fades first. */
function strike(semitones: number, seconds: number): number {
  if (seconds < 0) return 0;
  const phase = 2 * Math.PI * 261.63 * 2 ** (semitones / 12) * seconds;
  const overtone = 0.2 * Math.exp(-9 * seconds) * Math.sin(4 * phase);
  return Math.min(1, seconds / 0.008) * Math.exp(-4 * seconds) * (Math.sin(phase) + overtone);
}

function encodePhrase(notes: readonly (number | null)[], volume: number): Buffer {
  const samples = new Int16Array(PHRASE_SAMPLES);
  for (let index = 0; index < PHRASE_SAMPLES; index++) {
    const seconds = index / MP3_SAMPLE_RATE;
    let wave = 0;
    notes.forEach((note, beat) => {
      if (note !== null) wave += strike(note, seconds - beat * BEAT_SECONDS);
    });
    // Silent before its end, so that nothing clicks where two phrases meet.
    const fade = Math.max(0, Math.min(1, (PHRASE_SECONDS - 0.15 - seconds) / 0.3));
    samples[index] = 32_767 * volume * fade * wave;
  }
  const writer = new Mp3Writer();
  writer.write(samples);
  return writer.finish().subarray(0, PHRASE_FRAMES * MP3_FRAME.bytes);
}

/** An MP3 file that stands in for speech: two marimbas that take turns. The same name gives the same tune. */
export function composeMelody(name: string, seconds: number): Buffer {
  const random = createRandom([...name].reduce((sum, letter) => (sum * 31 + letter.charCodeAt(0)) | 0, 17));
  const swells = Array.from({ length: SWELLS }, () => random.pick(VOLUMES));
  const count = Math.ceil(seconds / PHRASE_SECONDS);
  const phrases = Array.from({ length: count }, (_, index) => {
    const notes = random.pick(index % 2 ? ANSWERS : QUESTIONS);
    const volume = swells[Math.floor((index / count) * SWELLS)]!;
    const key = `${notes} ${volume}`;
    if (!encodedPhrases.has(key)) encodedPhrases.set(key, encodePhrase(notes, volume));
    return encodedPhrases.get(key)!;
  });
  const frames = Math.round((seconds * MP3_SAMPLE_RATE) / MP3_FRAME.samples);
  return Buffer.concat(phrases, frames * MP3_FRAME.bytes);
}
