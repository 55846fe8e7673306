/*
 * Listens to a media stream for a limited time and counts signs of broken sound in it. On each
 * animation frame the loop in start reads the latest samples, turns them into metrics and passes
 * them to a judge, which runs the four detectors and writes into the current report. A timer ends
 * the run through stop, which logs the result. The report outlives its run until the next start
 * replaces it.
 */
import { callLogger } from '@/renderer/core/logging';
import {
  computeFrameMetrics,
  consecutiveFrameCrackleDetector,
  energyDropoutDetector,
  extremeSpikeDetector,
  type FrameMetrics,
  type StartupAnomalyOptions,
  startupAnomalyOptions,
  strongSingleFrameCrackleDetector,
} from './frameDetectors';

export interface StartupAnomalyReport {
  crackleEvents: number;
  extremeSpikeEvents: number;
  energyDropoutEvents: number;
  anomalyDetected: boolean;
}

interface Run {
  context: AudioContext;
  source: MediaStreamAudioSourceNode;
  animationFrame: number;
  timer: ReturnType<typeof setTimeout>;
}

/** Watches the first seconds of the far side's audio for broken playback. */
export class StartupAnomalyAnalyzer {
  readonly #options: StartupAnomalyOptions;
  #report = createReport();
  #run: Run | undefined;

  constructor(options: StartupAnomalyOptions = startupAnomalyOptions) {
    this.#options = options;
  }

  start(stream: MediaStream): true {
    // Both checks come before stop, so a call that fails here leaves a running analysis and its
    // report as they were.
    if (stream.getAudioTracks().length === 0) throw new Error('Stream has no audio track.');
    if (typeof AudioContext === 'undefined') throw new Error('AudioContext is unavailable.');
    // Up to its first await stop runs at once, so the old run is detached and its report logged
    // before the next line replaces that report.
    void this.stop();
    this.#report = createReport();
    // Has to follow the new report, as the judge holds on to the object it finds in #report.
    const judge = this.#createJudge();
    const context = new AudioContext();
    const source = context.createMediaStreamSource(stream);
    const analyser = new AnalyserNode(context, {
      fftSize: this.#options.fftSize,
      smoothingTimeConstant: 0.1,
    });
    // The analyser is connected to no output, so this path plays nothing.
    source.connect(analyser);
    const samples = new Float32Array(analyser.fftSize);
    // Reads the newest fftSize samples. At 48 kHz, 2048 of them last about 43 ms, longer than a 60
    // Hz frame, so neighbouring windows overlap and one glitch can show up in several.
    const analyse = () => {
      analyser.getFloatTimeDomainData(samples);
      judge(computeFrameMetrics(samples, this.#options.crackle.deltaThreshold));
      // Keeps the id of the pending frame, which stop needs to cancel the loop.
      run.animationFrame = requestAnimationFrame(analyse);
    };
    const run: Run = {
      context,
      source,
      animationFrame: requestAnimationFrame(analyse),
      timer: setTimeout(() => void this.stop(), this.#options.analysisDurationMs),
    };
    this.#run = run;
    return true;
  }

  /** The report stays readable. */
  async stop(): Promise<void> {
    const run = this.#run;
    if (!run) return;
    // Cleared before the await, so that a second stop, from the timer or a caller, returns early
    // instead of logging and closing twice.
    this.#run = undefined;
    cancelAnimationFrame(run.animationFrame);
    clearTimeout(run.timer);
    run.source.disconnect();
    callLogger.table('Startup audio anomalies', {
      'Crackle Events': this.#report.crackleEvents,
      'Extreme Spike Events': this.#report.extremeSpikeEvents,
      'Energy Dropout Events': this.#report.energyDropoutEvents,
      'Anomaly Detected': this.#report.anomalyDetected ? 'yes' : 'no',
    });
    try {
      await run.context.close();
    } catch (error) {
      callLogger.warn('Could not close startup anomaly AudioContext', error);
    }
  }

  getReport(): StartupAnomalyReport {
    // A copy, so a caller's report doesn't change while the run goes on.
    return { ...this.#report };
  }

  /** The first anomaly of any kind decides; afterwards only strong crackles are still counted. */
  #createJudge(): (frame: FrameMetrics) => void {
    const isCrackling = consecutiveFrameCrackleDetector(this.#options);
    const isStronglyCrackling = strongSingleFrameCrackleDetector(this.#options);
    const hasSpike = extremeSpikeDetector(this.#options);
    const hasDropout = energyDropoutDetector(this.#options);
    const report = this.#report;
    const count = (
      events: 'crackleEvents' | 'extremeSpikeEvents' | 'energyDropoutEvents',
      message: string,
    ) => {
      report[events]++;
      report.anomalyDetected = true;
      callLogger.warn(message);
    };
    return (frame) => {
      // Every detector sees every frame, as some remember the ones before.
      const crackles = isCrackling(frame);
      const drops = hasDropout(frame);
      if (crackles && !report.anomalyDetected) {
        count('crackleEvents', 'Detected crackle-like discontinuities in audio window.');
      }
      // Not held back by anomalyDetected, so one frame can count twice: it may complete a run of
      // crackling frames above and be strong enough here as well. Coming before the spike check,
      // it also makes a frame that is both count as a crackle.
      if (isStronglyCrackling(frame)) {
        count('crackleEvents', 'Detected strong single-frame crackle in audio window.');
      }
      if (hasSpike(frame) && !report.anomalyDetected) {
        count('extremeSpikeEvents', 'Detected extreme spike in audio window.');
      }
      if (drops && !report.anomalyDetected) {
        count('energyDropoutEvents', 'Detected audio energy dropout pattern.');
      }
    };
  }
}

const createReport = (): StartupAnomalyReport => ({
  crackleEvents: 0,
  extremeSpikeEvents: 0,
  energyDropoutEvents: 0,
  anomalyDetected: false,
});
