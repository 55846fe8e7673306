import { FRAME_SAMPLES, SAMPLE_RATE, type Speaker } from './frames';

export interface Tone {
  /** The first is the loudest, so it is the one that a measurement finds. */
  hz: readonly number[];
  onMs?: number;
  offMs?: number;
  volume?: number;
}

export const RINGBACK: Tone = { hz: [425], onMs: 1000, offMs: 4000, volume: 0.15 };
export const HOLD_MUSIC: Tone = { hz: [523, 659, 784], onMs: 700, offMs: 300, volume: 0.12 };

/** Fades of a few milliseconds, without which every start and end of a tone clicks. */
const FADE_SAMPLES = SAMPLE_RATE / 200;

export function createTone({ hz, onMs = Number.POSITIVE_INFINITY, offMs = 0, volume = 0.25 }: Tone): Speaker {
  const on = (onMs * SAMPLE_RATE) / 1000;
  const period = on + (offMs * SAMPLE_RATE) / 1000;
  const weights = hz.map((_, i) => 1 / (1 + i));
  const scale = (32_767 * volume) / weights.reduce((a, b) => a + b, 0);
  let sample = 0;
  return {
    read() {
      const frame = new Int16Array(FRAME_SAMPLES);
      for (let i = 0; i < FRAME_SAMPLES; i++, sample++) {
        const at = Number.isFinite(period) ? sample % period : sample;
        if (at >= on) continue;
        const fade = Math.min(1, at / FADE_SAMPLES, (on - at) / FADE_SAMPLES);
        const wave = hz.reduce(
          (sum, f, k) => sum + weights[k]! * Math.sin((2 * Math.PI * f * sample) / SAMPLE_RATE),
          0,
        );
        frame[i] = Math.round(scale * fade * wave);
      }
      return frame;
    },
  };
}
