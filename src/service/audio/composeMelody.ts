import { createRandom } from '../demo/random';
import { encodeMp3, MP3_FRAME, MP3_SAMPLE_RATE } from './encodeMp3';

const PHRASE_FRAMES = 80;
const PHRASE_SAMPLES = PHRASE_FRAMES * MP3_FRAME.samples;
const BEAT_SAMPLES = PHRASE_SAMPLES / 8;
/** The last note has died away before its phrase ends, so nothing clicks where two phrases meet. */
const NOTE_SAMPLES = 2.5 * BEAT_SAMPLES;

/** Semitones above middle C, one per beat. All are of one pentatonic scale, so any phrase may follow any other. */
const QUESTIONS = [
  [7, 9, 12, null, 16, 14],
  [12, null, 9, 7, 9, 14],
];
const ANSWERS = [
  [4, 2, 0, null, -3, 0],
  [-5, 0, 4, 2, null, 0],
];
const VOLUMES = [0.08, 0.15, 0.24];
/** However long a file is, its loudness changes about this often, which gives its waveform a shape. */
const SWELLS = 48;

/** A file ends in mid-phrase, and a note that was cut off would click. */
const FADE_SAMPLES = 8 * MP3_FRAME.samples;
/** The encoder delays the sound by about two frames. */
const SILENT_END_FRAMES = 3;

const struckNotes = new Map<number, Float32Array>();
const encodedPhrases = new Map<string, Promise<Buffer>>();

/** A soft mallet: a quick attack, a long decay, and an overtone that fades first. */
function strike(semitones: number): Float32Array {
  const hz = 261.63 * 2 ** (semitones / 12);
  return new Float32Array(NOTE_SAMPLES).map((_, index) => {
    const seconds = index / MP3_SAMPLE_RATE;
    const phase = 2 * Math.PI * hz * seconds;
    const overtone = 0.2 * Math.exp(-9 * seconds) * Math.sin(4 * phase);
    const envelope = Math.min(1, seconds / 0.008) * Math.exp(-3 * seconds) * (1 - index / NOTE_SAMPLES);
    return envelope * (Math.sin(phase) + overtone);
  });
}

async function encodePhrase(
  notes: readonly (number | null)[],
  volume: number,
  frames: number,
): Promise<Buffer> {
  const samples = new Int16Array(PHRASE_SAMPLES);
  for (const [beat, note] of notes.entries()) {
    if (note === null) continue;
    const sound = struckNotes.get(note) ?? strike(note);
    struckNotes.set(note, sound);
    for (let index = 0; index < NOTE_SAMPLES; index++) {
      samples[beat * BEAT_SAMPLES + index]! += 32_767 * volume * sound[index]!;
    }
  }
  const end = (frames - SILENT_END_FRAMES) * MP3_FRAME.samples;
  const faded = samples
    .subarray(0, frames * MP3_FRAME.samples)
    .map((sample, index) => sample * Math.max(0, Math.min(1, (end - index) / FADE_SAMPLES)));
  return (await encodeMp3([faded])).subarray(0, frames * MP3_FRAME.bytes);
}

/** An MP3 file that stands in for speech: two marimbas that take turns. The same name gives the same tune. */
export async function composeMelody(name: string, seconds: number): Promise<Buffer> {
  const random = createRandom([...name].reduce((sum, letter) => (sum * 31 + letter.charCodeAt(0)) | 0, 17));
  const swells = Array.from({ length: SWELLS }, () => random.pick(VOLUMES));
  const allFrames = Math.round((seconds * MP3_SAMPLE_RATE) / MP3_FRAME.samples);
  const count = Math.ceil(allFrames / PHRASE_FRAMES);
  const phrases = Array.from({ length: count }, (_, index) => {
    const notes = random.pick(index % 2 ? ANSWERS : QUESTIONS);
    const volume = swells[Math.floor((index / count) * SWELLS)]!;
    const frames = Math.min(PHRASE_FRAMES, allFrames - index * PHRASE_FRAMES);
    const key = `${notes} ${volume} ${frames}`;
    if (!encodedPhrases.has(key)) encodedPhrases.set(key, encodePhrase(notes, volume, frames));
    return encodedPhrases.get(key)!;
  });
  return Buffer.concat(await Promise.all(phrases));
}
