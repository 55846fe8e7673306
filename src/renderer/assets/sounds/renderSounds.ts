// Writes the ringtones and tones of `public/audio`: npx tsx src/renderer/assets/sounds/renderSounds.ts
import { mkdirSync, writeFileSync } from 'node:fs';
import { Mp3Encoder } from '@breezystack/lamejs';
import {
  beep,
  bell,
  marimba,
  type Note,
  pad,
  pluck,
  pulse,
  renderTune,
  SAMPLE_RATE,
  type Tune,
  telephoneBell,
} from './synthesizer';

/**
 * Relative to the working directory, so the script has to start in the folder that holds `public`.
 */
const FOLDER = 'public/audio';
const BITS_PER_SECOND = 64_000;

/** One note after the other. */
const melody = (pitches: number[], length = 1.5): Note[] =>
  pitches.map((pitch, index) => [index, pitch, length]);
/**
 * The notes share one start, and renderTune adds up samples that overlap, so their sum may pass 1
 * until toMp3 scales it.
 */
const chord = (start: number, pitches: number[], length: number): Note[] =>
  pitches.map((pitch) => [start, pitch, length]);

/** European call tones have this pitch (425 Hz). */
const TONE_PITCH = 69 + 12 * Math.log2(425 / 440);
/**
 * A beat of one second makes the note times plain seconds. The length includes the last pause, so
 * a repeated file keeps its rhythm: tone(0.48, 0.48, 5) lasts 4.8 seconds, and its fifth beep runs
 * from 3.84 to 4.32.
 */
const tone = (onSeconds: number, offSeconds: number, count: number): Tune => ({
  voice: beep,
  beatSeconds: 1,
  seconds: count * (onSeconds + offSeconds),
  notes: Array.from({ length: count }, (_, index) => [
    index * (onSeconds + offSeconds),
    TONE_PITCH,
    onSeconds,
  ]),
});

/**
 * A key is the path below FOLDER without its extension. Those under `ringtones/` must match the
 * file names from which ringtones.ts builds its addresses. `peak` is the share of full scale that
 * the loudest sample reaches.
 */
const tunes: Record<string, { tune: Tune; peak: number }> = {
  'ringtones/cosmic': {
    peak: 0.8,
    tune: {
      voice: bell,
      beatSeconds: 0.17,
      seconds: 3.6,
      echo: 0.35,
      notes: melody([74, 81, 78, 85, 83, 90], 6),
    },
  },
  'ringtones/magic': {
    peak: 0.8,
    tune: {
      voice: pluck,
      beatSeconds: 0.11,
      seconds: 3.4,
      echo: 0.3,
      notes: melody([67, 71, 74, 79, 83, 86, 91, 86, 83, 86, 91, 95], 7),
    },
  },
  'ringtones/atmospheric': {
    peak: 0.75,
    tune: {
      voice: pad,
      beatSeconds: 1,
      seconds: 4.6,
      notes: [...chord(0, [60, 67, 71, 76], 2), ...chord(1.6, [57, 64, 69, 72], 2.4)],
    },
  },
  'ringtones/basic': {
    peak: 0.7,
    tune: { voice: beep, beatSeconds: 0.18, seconds: 2.6, notes: melody([76, 81, 76, 81], 0.9) },
  },
  'ringtones/classic': {
    peak: 0.75,
    tune: { voice: telephoneBell, beatSeconds: 1, seconds: 4, notes: [[0, 81, 1.6]] },
  },
  'ringtones/organic': {
    peak: 0.85,
    tune: {
      voice: marimba,
      beatSeconds: 0.16,
      seconds: 3.2,
      notes: melody([65, 72, 69, 77, 72, 69, 74, 77, 81], 3),
    },
  },
  'ringtones/8-bit': {
    peak: 0.5,
    tune: {
      voice: pulse,
      beatSeconds: 0.085,
      seconds: 2.6,
      notes: melody([72, 76, 79, 84, 79, 84, 88, 84, 72, 76, 79, 84, 88, 91, 96], 0.95),
    },
  },
  'ringtones/classic-2': {
    peak: 0.75,
    tune: {
      voice: telephoneBell,
      beatSeconds: 1,
      seconds: 3.6,
      notes: [
        [0, 86, 0.45],
        [0.65, 86, 0.45],
      ],
    },
  },
  'waiting-new': { peak: 0.3, tune: tone(1, 4, 1) },
  'busytone-new': { peak: 0.3, tune: tone(0.48, 0.48, 5) },
  silence: { peak: 0, tune: { voice: beep, beatSeconds: 1, seconds: 1, notes: [] } },
};

function toMp3(samples: Float32Array, peak: number): Buffer {
  // A silent tune gives 0 here, and dividing by that would yield NaN, so 1 takes its place.
  const loudest = samples.reduce((max, sample) => Math.max(max, Math.abs(sample)), 0) || 1;
  // With a peak of 0.8 the loudest sample becomes 26,213 or its negative. A peak above 1 would
  // overflow 16 bits.
  const pcm = Int16Array.from(samples, (sample) => (sample / loudest) * peak * 32_767);
  const encoder = new Mp3Encoder(1, SAMPLE_RATE, BITS_PER_SECOND / 1000);
  // Flushing comes second, as it hands out what the encoder still holds back; without it the sound
  // would lose its end.
  return Buffer.concat([encoder.encodeBuffer(pcm), encoder.flush()].map((part) => Buffer.from(part)));
}

// Must run before the loop, because writeFileSync doesn't create missing folders.
mkdirSync(`${FOLDER}/ringtones`, { recursive: true });
for (const [name, { tune, peak }] of Object.entries(tunes)) {
  writeFileSync(`${FOLDER}/${name}.mp3`, toMp3(renderTune(tune), peak));
}
