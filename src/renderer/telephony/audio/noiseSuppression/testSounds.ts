/**
 * Makes an artificial voice and noise at 48 kHz and measures their levels. Speaking and measuring
 * share a syllable clock that starts at the first sample, so samples cut in the middle of a
 * syllable would be measured in the wrong places.
 */
export const SAMPLE_RATE = 48_000;
const SYLLABLE_S = 0.4;
const VOICED_S = 0.28;
/** Frequency and strength of the resonances of an "a". */
const FORMANTS = [
  [700, 1],
  [1200, 0.5],
  [2600, 0.2],
] as const;

/** Somebody who says "a" every 0.4 seconds, with a pause in between. */
export function speak(seconds: number): Float32Array {
  const samples = new Float32Array(seconds * SAMPLE_RATE);
  let phase = 0;
  return samples.map((_, index) => {
    const time = index / SAMPLE_RATE;
    const pitch = 130 + 25 * Math.sin(5 * Math.PI * time);
    // The pitch wavers between 105 and 155 Hz, so the phase is summed up sample by sample. That
    // keeps the wave continuous while its frequency changes.
    phase += pitch / SAMPLE_RATE;
    const inSyllable = time % SYLLABLE_S;
    if (inSyllable > VOICED_S) return 0;
    let sample = 0;
    for (let harmonic = 1; harmonic < 30; harmonic++) {
      const strength = FORMANTS.reduce(
        (sum, [center, gain]) => sum + gain / (1 + ((harmonic * pitch - center) / 120) ** 2),
        0,
      );
      sample += strength * Math.sin(2 * Math.PI * harmonic * phase);
    }
    // Half a sine wave, 0 at the start and again after 0.28 s, so that a syllable begins and ends
    // without a click.
    return 0.12 * sample * Math.sin((Math.PI * inSyllable) / VOICED_S);
  });
}

/**
 * The sum of two random numbers less 1 lies between -1 and 1, so no sample is louder than the
 * given level.
 */
export const hiss = (seconds: number, level = 0.05): Float32Array =>
  Float32Array.from({ length: seconds * SAMPLE_RATE }, () => level * (Math.random() + Math.random() - 1));

/** Level of the syllables and of the pauses between them. */
export function measureSpeech(samples: Float32Array): { voice: number; pauses: number } {
  const levelBetween = (from: number, to: number) => {
    const chosen = samples.filter((_, index) => {
      const inSyllable = (index / SAMPLE_RATE) % SYLLABLE_S;
      return inSyllable > from && inSyllable < to;
    });
    return Math.sqrt(chosen.reduce((sum, sample) => sum + sample ** 2, 0) / chosen.length);
  };
  // Both windows keep clear of the edges at 0.28 and 0.4 s, so a small shift doesn't mix voice
  // into the pauses.
  return { voice: levelBetween(0.06, 0.2), pauses: levelBetween(0.31, 0.38) };
}
