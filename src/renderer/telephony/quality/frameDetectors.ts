/**
 * Measures short windows of audio and judges whether they sound broken. computeFrameMetrics
 * reduces the samples to four figures, and each detector factory takes the thresholds from the
 * options and returns a function that judges those figures. The crackle run and energy dropout
 * detectors keep state in their closure, so they need one instance per stream and the frames in
 * order. The other two judge each frame by itself.
 */
export const startupAnomalyOptions = {
  analysisDurationMs: 5000,
  fftSize: 2048,
  crackle: {
    deltaThreshold: 0.08,
    deltaRatioThreshold: 0.04,
    zeroCrossingRatioThreshold: 0.12,
    minRms: 0.01,
    minConsecutiveFrames: 2,
    singleFrameCrackleDeltaRatioThreshold: 0.12,
    singleFrameCrackleMaxDeltaThreshold: 0.33,
  },
  extremeSpike: { maxDeltaThreshold: 0.5, minDiscontinuityRatio: 0.02, minRms: 0.015 },
  energyDropout: { minRms: 0.008, factor: 5, ceiling: 0.003, minEvents: 2 },
};
/**
 * Derived from the defaults, so a field added there becomes required in any other set of options.
 */
export type StartupAnomalyOptions = typeof startupAnomalyOptions;

export interface FrameMetrics {
  /** Largest jump between two neighbouring samples. */
  maxSampleDelta: number;
  /** Share of jumps that are large enough to crackle. */
  crackleThresholdViolationRatio: number;
  zeroCrossingRatio: number;
  signalStrengthRms: number;
}

export function computeFrameMetrics(samples: ArrayLike<number>, deltaThreshold: number): FrameMetrics {
  // The first sample is compared with 0, so a window that opens at 0.6 starts with a jump of 0.6.
  let previous = 0;
  let maxSampleDelta = 0;
  let violations = 0;
  let zeroCrossings = 0;
  let energy = 0;
  for (let index = 0; index < samples.length; index++) {
    const sample = samples[index]!;
    const delta = Math.abs(sample - previous);
    if (delta > maxSampleDelta) maxSampleDelta = delta;
    if (delta >= deltaThreshold) violations++;
    // A sample of exactly 0 makes the product 0, so 0.1, 0, -0.1 counts no crossing.
    if (sample * previous < 0) zeroCrossings++;
    energy += sample * sample;
    previous = sample;
  }
  // Needs at least one sample: an empty window gives NaN ratios, for which the detectors'
  // comparisons are false.
  return {
    maxSampleDelta,
    crackleThresholdViolationRatio: violations / samples.length,
    zeroCrossingRatio: zeroCrossings / samples.length,
    signalStrengthRms: Math.sqrt(energy / samples.length),
  };
}

/** Judges frame after frame; some remember the ones before. */
type FrameDetector = (frame: FrameMetrics) => boolean;

/** Fires once per unbroken run of crackling frames. */
export function consecutiveFrameCrackleDetector({ crackle }: StartupAnomalyOptions): FrameDetector {
  let run = 0;
  return (frame) => {
    const isCrackling =
      frame.signalStrengthRms >= crackle.minRms &&
      frame.crackleThresholdViolationRatio >= crackle.deltaRatioThreshold &&
      frame.zeroCrossingRatio >= crackle.zeroCrossingRatioThreshold;
    run = isCrackling ? run + 1 : 0;
    // Equality makes it fire once: with a minimum of 2, three crackling frames give false, true,
    // false. A frame that doesn't crackle resets the run.
    return run === crackle.minConsecutiveFrames;
  };
}

/**
 * Asks for three times the share of jumps that a run needs and for one of at least 0.33, but
 * ignores zero crossings.
 */
export const strongSingleFrameCrackleDetector =
  ({ crackle }: StartupAnomalyOptions): FrameDetector =>
  (frame) =>
    frame.signalStrengthRms >= crackle.minRms &&
    frame.crackleThresholdViolationRatio >= crackle.singleFrameCrackleDeltaRatioThreshold &&
    frame.maxSampleDelta >= crackle.singleFrameCrackleMaxDeltaThreshold;

/**
 * The share of jumps keeps out a lone click: in 2048 samples 0.02 takes 41 jumps, and a single
 * peak makes two.
 */
export const extremeSpikeDetector =
  ({ extremeSpike }: StartupAnomalyOptions): FrameDetector =>
  (frame) =>
    frame.signalStrengthRms >= extremeSpike.minRms &&
    frame.maxSampleDelta >= extremeSpike.maxDeltaThreshold &&
    frame.crackleThresholdViolationRatio >= extremeSpike.minDiscontinuityRatio;

/** Fires on every sudden drop to near silence once there have been enough of them. */
export function energyDropoutDetector({ energyDropout }: StartupAnomalyOptions): FrameDetector {
  let previousRms = 0;
  let dropouts = 0;
  return ({ signalStrengthRms: rms }) => {
    // From 0.05 to 0.002 is a drop, being below both 0.05 / 5 = 0.01 and the ceiling of 0.003.
    // From 0.2 to 0.01 passes the factor but not the ceiling. The first frame can't be a drop, as
    // previousRms starts at 0.
    const isDropout =
      previousRms >= energyDropout.minRms &&
      rms < previousRms / energyDropout.factor &&
      rms < energyDropout.ceiling;
    // Updated after the comparison. Lasting silence is one drop, since the next frame is compared
    // with a level that is already low.
    previousRms = rms;
    if (isDropout) dropouts++;
    return isDropout && dropouts >= energyDropout.minEvents;
  };
}
