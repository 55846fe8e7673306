/*
 * Checks the quality record of a call from raw statistics to the sent report, and the frame
 * detectors on made-up waveforms. The call tests go through runCall, which joins a fake Connection
 * to a real analyzer while fake timers move the clock in steps of the sampling interval. The
 * detector tests build frames from a formula per sample and compare the names of the detectors
 * that fired. AudioLevelAnalyzer and NetworkAnalyzer are covered only through the record.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { extractWebRTCStats } from './extractWebRTCStats';
import {
  computeFrameMetrics,
  consecutiveFrameCrackleDetector,
  energyDropoutDetector,
  extremeSpikeDetector,
  startupAnomalyOptions,
  strongSingleFrameCrackleDetector,
} from './frameDetectors';
import { type QualityReportDetails, WebRTCStatsAnalyzer } from './WebRTCStatsAnalyzer';
import type { WebRTCStatsReport } from './WebRTCStatsReport';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

const details: QualityReportDetails = {
  callId: 'call',
  accountId: 'account',
  channelId: 'channel',
  sessionId: 'session',
  userId: 'user',
  direction: 'outbound',
  pbx_type: 'zel',
};

/** A peer connection whose figures the test sets. */
class Connection {
  /**
   * The starting values are good ones: 10 ms of jitter and 100 ms per round trip are below the
   * limits of 30 and 300 ms.
   */
  jitter = 0.01;
  roundTripTime = 0.1;
  heard = 0.1;
  spoken = 0.1;
  /**
   * Makes getStats answer null, so no sample is taken at all. That differs from heard = 0, which
   * is a sample of silence.
   */
  isSilent = false;

  /**
   * An arrow function, since it is handed to the analyzer without its object and still needs this.
   */
  getStats = async () => {
    if (this.isSilent) return null;
    const entries = [
      {
        id: 'in',
        type: 'inbound-rtp',
        jitter: this.jitter,
        audioLevel: this.heard,
        packetsReceived: 50,
        packetsLost: 2,
      },
      { id: 'out', type: 'outbound-rtp', packetsSent: 40, mediaSourceId: 'mic' },
      { id: 'mic', type: 'media-source', kind: 'audio', audioLevel: this.spoken },
      { id: 'far', type: 'remote-inbound-rtp', roundTripTime: this.roundTripTime, packetsLost: 1 },
    ];
    // A Map offers the get and forEach that extractWebRTCStats uses, which is all it needs of a
    // real report.
    return extractWebRTCStats(
      new Map(entries.map((entry) => [entry.id, entry])) as unknown as RTCStatsReport,
    );
  };
}

async function runCall(play: (connection: Connection, analyzer: WebRTCStatsAnalyzer) => Promise<void>) {
  const reports: WebRTCStatsReport[] = [];
  const connection = new Connection();
  // The constructor reads its first sample here, before play can change a figure.
  const analyzer = new WebRTCStatsAnalyzer(connection.getStats, async (_name, report) =>
    reports.push(report),
  );
  await play(connection, analyzer);
  analyzer.sendReport(details);
  // The second call must add no record, and the timer count below shows that the interval was
  // cleared.
  analyzer.sendReport(details);
  expect(reports).toHaveLength(1);
  expect(vi.getTimerCount()).toBe(0);
  return reports[0]!;
}

test('one record tells how long each direction was heard, quiet, held and gone', async () => {
  const report = await runCall(async (connection, analyzer) => {
    connection.heard = 0;
    await vi.advanceTimersByTimeAsync(300);
    connection.heard = 0.0005;
    await vi.advanceTimersByTimeAsync(300);
    connection.heard = 0.002;
    await vi.advanceTimersByTimeAsync(300);
    connection.isSilent = true;
    await vi.advanceTimersByTimeAsync(700);
    connection.isSilent = false;
    await vi.advanceTimersByTimeAsync(30);
    // Hold covers the inbound side and mute the outbound one, so both are needed for 600 ms of
    // disabled audio each way.
    analyzer.setHold(true);
    analyzer.setMute(true);
    await vi.advanceTimersByTimeAsync(600);
  });
  expect(report).toMatchObject({
    inbound_initial_delay: 300,
    inbound_empty_rtp_duration: 300,
    inbound_comfort_noise_duration: 300,
    inbound_normal_audio_duration: 300,
    inbound_disabled_audio_duration: 600,
    outbound_normal_audio_duration: 900,
    outbound_disabled_audio_duration: 600,
    inbound_packets_sent: 50,
    inbound_packets_lost: 2,
    outbound_packets_sent: 40,
    outbound_packets_lost: 1,
    has_early_audio_anomaly: false,
  });
  // Samples fall on multiples of 30 ms. The last before the gap is at 900 and the next at 1620,
  // 720 ms apart though 700 were played, hence a lower bound.
  expect(report.inbound_no_rtp_duration).toBeGreaterThanOrEqual(700);
});

test('jitter and round trips are averaged, and the bad ones counted', async () => {
  const report = await runCall(async (connection) => {
    for (const [jitter, roundTripTime] of [
      [0.05, 0.2],
      [0.02, 0.4],
    ] as const) {
      // Each pass lasts one interval and so gives one sample. Jitter becomes (10 + 50 + 20) / 3 =
      // 26.7 ms with just 50 above 30, round trips (100 + 200 + 400) / 3 = 233.3 ms with just 400
      // above 300.
      Object.assign(connection, { jitter, roundTripTime });
      await vi.advanceTimersByTimeAsync(30);
    }
  });
  // The first sample, taken at once, had 10 and 100 ms.
  expect(report).toMatchObject({
    jitter_average: 26.7,
    jitter_count: 3,
    jitter_bad_count: 1,
    round_trip_time_average: 233.3,
    round_trip_time_bad_count: 1,
  });
});

test('a call that ended before any figures came still has a record that can be sent', async () => {
  const report = await runCall(async (connection) => {
    // The constructor's sample has already read its figures, but it is still being awaited when
    // the report goes out, so the analyzer drops it.
    connection.isSilent = true;
  });
  expect(JSON.parse(JSON.stringify(report))).toMatchObject({
    jitter_average: null,
    round_trip_time_average: null,
    inbound_first_rtp_duration: null,
  });
  // JSON turns NaN into null, so the check above can't tell them apart; this one looks at the raw
  // record.
  expect(Object.values(report).filter(Number.isNaN)).toEqual([]);
});

/**
 * The length and the 0.08 match fftSize and deltaThreshold in startupAnomalyOptions.
 */
const frame = (sampleAt: (index: number) => number) =>
  computeFrameMetrics(
    Float32Array.from({ length: 2048 }, (_, index) => sampleAt(index)),
    0.08,
  );
/**
 * A sine's peak is √2 times its RMS, so level is the RMS. Even at 0.2 neighbouring samples differ
 * by less than 0.03, far from a crackle.
 */
const tone = (level: number) => frame((index) => level * Math.SQRT2 * Math.sin(index / 10));
const silence = frame(() => 0);
/**
 * Each peak of 0.11 makes two jumps of about 0.1 per 20 samples, a ratio near 0.1: above the 0.04
 * for a run, below the 0.12 for a strong crackle.
 */
const crackle = frame((index) => (index % 2 ? 0.01 : -0.01) + (index % 20 === 0 ? 0.12 : 0));
/**
 * Jumps of 0.4 lie between the strong crackle's 0.33 and the spike's 0.5, so just one detector
 * fires.
 */
const strongCrackle = frame((index) => (index % 2 ? 0.2 : -0.2));
/**
 * Two jumps in 2048 samples are a ratio of 0.001, below the 0.02 that a spike needs.
 */
const oneSpike = frame((index) => (index === 1000 ? 0.6 : 0));
/**
 * 26 peaks make 52 jumps, a ratio of 0.025: enough for a spike, too few for a crackle.
 */
const spikes = frame((index) => (index % 80 === 0 ? 0.6 : 0));

test.each([
  { name: 'silence', frames: [silence, silence], found: [] },
  { name: 'speech', frames: [tone(0.05), tone(0.2)], found: [] },
  { name: 'a single spike', frames: [oneSpike], found: [] },
  { name: 'many spikes', frames: [spikes], found: ['spike'] },
  { name: 'an unbroken run of crackle', frames: [crackle, crackle, crackle], found: ['crackle'] },
  { name: 'a strong crackle', frames: [strongCrackle], found: ['strong crackle'] },
  { name: 'one drop to silence', frames: [tone(0.05), tone(0.002)], found: [] },
  { name: 'a second drop', frames: [tone(0.05), silence, tone(0.05), silence], found: ['dropout'] },
])('$name is judged as $found', ({ frames, found }) => {
  // Built anew for each case, as two of them carry state from frame to frame.
  const detectors = {
    crackle: consecutiveFrameCrackleDetector(startupAnomalyOptions),
    'strong crackle': strongSingleFrameCrackleDetector(startupAnomalyOptions),
    spike: extremeSpikeDetector(startupAnomalyOptions),
    dropout: energyDropoutDetector(startupAnomalyOptions),
  };
  const events = frames.flatMap((metrics) =>
    Object.entries(detectors).flatMap(([name, detect]) => (detect(metrics) ? [name] : [])),
  );
  expect(events).toEqual(found);
});
