export const SAMPLE_RATE = 44_100;

/** Loudness of a note at a moment: frequency in hertz, time since its start and its length in seconds. */
export type Voice = (frequency: number, time: number, length: number) => number;

/** Start in beats, pitch as a MIDI note number, length in beats. */
export type Note = [start: number, pitch: number, length: number];

export interface Tune {
  voice: Voice;
  notes: Note[];
  beatSeconds: number;
  /** With the pause before the sound starts anew. */
  seconds: number;
  /** Share of the sound that comes back a beat later. */
  echo?: number;
}

const sine = (frequency: number, time: number) => Math.sin(2 * Math.PI * frequency * time);

/** Keeps the ends of a note from clicking. */
const edge = (time: number, length: number, attack: number, release: number) =>
  Math.min(1, time / attack) * Math.min(1, Math.max(0, (length - time) / release));

export const bell: Voice = (frequency, time, length) =>
  Math.sin(2 * Math.PI * frequency * time + 2 * Math.exp(-4 * time) * sine(3.5 * frequency, time)) *
  Math.exp(-2.5 * time) *
  edge(time, length, 0.004, 0.05);

export const pluck: Voice = (frequency, time, length) =>
  [1, 2, 3, 4].reduce((sum, n) => sum + (sine(n * frequency, time) / n) * Math.exp(-3 * n * time), 0) *
  edge(time, length, 0.003, 0.05);

export const pad: Voice = (frequency, time, length) =>
  (sine(frequency * 0.997, time) + sine(frequency * 1.003, time) + 0.4 * sine(2 * frequency, time)) *
  edge(time, length, 0.25, 0.6);

export const marimba: Voice = (frequency, time, length) =>
  (sine(frequency, time) * Math.exp(-7 * time) + 0.4 * sine(3.9 * frequency, time) * Math.exp(-25 * time)) *
  edge(time, length, 0.002, 0.03);

export const pulse: Voice = (frequency, time, length) =>
  ((frequency * time) % 1 < 0.25 ? 0.9 : -0.3) * edge(time, length, 0.002, 0.01);

export const beep: Voice = (frequency, time, length) =>
  sine(frequency, time) * edge(time, length, 0.005, 0.02);

/** Two metal shells, struck in turn twenty times a second. */
export const telephoneBell: Voice = (frequency, time, length) => {
  const stroke = Math.floor(time * 20);
  const sinceStroke = time - stroke / 20;
  const pitch = stroke % 2 ? frequency * 1.19 : frequency;
  return (
    [1, 2.76, 5.4].reduce((sum, n) => sum + sine(n * pitch, time) / n, 0) *
    Math.exp(-9 * sinceStroke) *
    edge(time, length, 0.002, 0.15)
  );
};

const toFrequency = (pitch: number) => 440 * 2 ** ((pitch - 69) / 12);

export function renderTune({ voice, notes, beatSeconds, seconds, echo = 0 }: Tune): Float32Array {
  const samples = new Float32Array(Math.round(seconds * SAMPLE_RATE));
  for (const [start, pitch, length] of notes) {
    const first = Math.round(start * beatSeconds * SAMPLE_RATE);
    const count = Math.round(length * beatSeconds * SAMPLE_RATE);
    for (let index = 0; index < count && first + index < samples.length; index++) {
      samples[first + index]! += voice(toFrequency(pitch), index / SAMPLE_RATE, length * beatSeconds);
    }
  }
  const delay = Math.round(beatSeconds * SAMPLE_RATE);
  for (let index = delay; index < samples.length; index++) samples[index]! += echo * samples[index - delay]!;
  return samples;
}
