import { type Frame, type Listener, SAMPLE_RATE } from './frames';

export interface Sound {
  /** Root mean square of the samples, 0 to 1. */
  level: number;
  /** The strongest frequency, 0 in silence. */
  hz: number;
}

const KEPT_FRAMES = 25;
const SILENCE_LEVEL = 0.003;

/** Keeps the last half second of what arrives, so that it can be measured. */
export class SoundMeter implements Listener {
  #frames: Frame[] = [];

  write(frame: Frame): void {
    this.#frames.push(frame);
    if (this.#frames.length > KEPT_FRAMES) this.#frames.shift();
  }

  measure(): Sound {
    const samples = this.#frames.flatMap((frame) => Array.from(frame, (value) => value / 32_768));
    if (samples.length === 0) return { level: 0, hz: 0 };
    const level = Math.sqrt(samples.reduce((sum, value) => sum + value * value, 0) / samples.length);
    return {
      level,
      // On demand: the search takes long enough to hold up the audio that this process carries.
      get hz() {
        return level < SILENCE_LEVEL ? 0 : strongestFrequency(samples);
      },
    };
  }
}

/** As short as lets the filters of neighbouring frequencies overlap, so that none falls between them. */
const STRETCH_SAMPLES = SAMPLE_RATE / 10;

/** The Goertzel filter for every 10 Hz of the range in which people and tones sound. */
function strongestFrequency(samples: readonly number[]): number {
  let best = { hz: 0, power: 0 };
  for (let hz = 80; hz <= 2000; hz += 10) {
    let power = 0;
    for (let start = 0; start < samples.length; start += STRETCH_SAMPLES) {
      power += powerAt(hz, samples.slice(start, start + STRETCH_SAMPLES));
    }
    if (power > best.power) best = { hz, power };
  }
  return best.hz;
}

function powerAt(hz: number, samples: readonly number[]): number {
  const factor = 2 * Math.cos((2 * Math.PI * hz) / SAMPLE_RATE);
  let [previous, beforePrevious] = [0, 0];
  for (const sample of samples) {
    [previous, beforePrevious] = [sample + factor * previous - beforePrevious, previous];
  }
  return previous ** 2 + beforePrevious ** 2 - factor * previous * beforePrevious;
}
