/** No statistics for longer than this mean that no packets came. */
const GAP_MS = 500;
/**
 * A smaller step in time is taken as the same sample reported again and is not counted.
 */
const SAME_SAMPLE_MS = 0.01;
/**
 * In percent, so the limit is a level of 0.001; a level of 0.0005 is 0.05 percent and counts as
 * comfort noise.
 */
const COMFORT_NOISE_PERCENT = 0.1;

/** Adds up for how long one direction of a call carried speech, quiet or nothing. */
export class AudioLevelAnalyzer {
  #lastSampleAt: number;
  readonly #durations = { noAudio: 0, empty: 0, comfortNoise: 0, normal: 0, disabled: 0 };
  /**
   * Stays null until the first counted sample above zero, then never changes.
   */
  #initialDelay: number | null = null;
  #isExpectingAudio = true;

  constructor(lastSampleAt = performance.now()) {
    this.#lastSampleAt = lastSampleAt;
  }

  setExpectingAudio(isExpectingAudio: boolean): void {
    this.#isExpectingAudio = isExpectingAudio;
  }

  /** Level from 0 to 1; time on the page's monotonic clock. */
  onAudioLevel(level: number, time: number): void {
    const elapsed = time - this.#lastSampleAt;
    // Moved on before the early returns, so that no stretch of time is counted twice.
    this.#lastSampleAt = time;
    if (!this.#isExpectingAudio) {
      this.#durations.disabled += elapsed;
      return;
    }
    if (elapsed > GAP_MS) {
      this.#durations.noAudio += elapsed;
      return;
    }
    if (elapsed < SAME_SAMPLE_MS) return;
    // Rounds to hundredths of a percent, so a level below 0.00005 becomes 0 and counts as empty.
    const percent = Math.round(level * 10_000) / 100;
    if (percent > COMFORT_NOISE_PERCENT) this.#durations.normal += elapsed;
    else if (percent > 0) this.#durations.comfortNoise += elapsed;
    else this.#durations.empty += elapsed;
    // Starting at 0, a silent sample at 20 ms and speech at 40 ms give a delay of 20. Disabled
    // time is left out.
    if (percent > 0) this.#initialDelay ??= this.#durations.noAudio + this.#durations.empty;
  }

  getReport(now = performance.now()) {
    const gap = now - this.#lastSampleAt;
    // Books a long open gap and moves the clock, so a second report does not add it again. With
    // the last sample at 1000 and now at 1800, 800 ms are added; a gap of 500 or less waits for
    // the next sample.
    if (gap > GAP_MS) {
      this.#durations[this.#isExpectingAudio ? 'noAudio' : 'disabled'] += gap;
      this.#lastSampleAt = now;
    }
    const { noAudio, empty, comfortNoise, normal, disabled } = this.#durations;
    const total = noAudio + empty + comfortNoise + normal + disabled;
    return {
      initial_delay: this.#initialDelay ?? total,
      no_rtp_duration: noAudio,
      empty_rtp_duration: empty,
      comfort_noise_duration: comfortNoise,
      normal_audio_duration: normal,
      total_duration: total,
      disabled_audio_duration: disabled,
    };
  }

  getLogTable(): Record<string, number> {
    // Goes through getReport, so an open gap is booked here as well.
    const report = this.getReport();
    return {
      'Initial delay (ms)': this.#initialDelay ?? 0,
      'No Audio (ms)': report.no_rtp_duration,
      'Empty Audio (ms)': report.empty_rtp_duration,
      'Comfort Noise (ms)': report.comfort_noise_duration,
      'Normal Audio (ms)': report.normal_audio_duration,
      'Expected No Audio (ms)': report.disabled_audio_duration,
      'Total Audio (ms)': report.total_duration,
    };
  }
}
