/**
 * Condenses the network samples of one call into averages, bad counts and packet totals, given out
 * as report fields or as a readable log table. Jitter and round trip time each run through a
 * TimeSeries, which keeps a sum and two counters instead of the samples. Packet figures arrive as
 * running totals, so the newest replace the older. Reading either output changes no state.
 */
const BAD_JITTER_S = 0.03;
const BAD_ROUND_TRIP_S = 0.3;

/** Totals since the call began. */
interface Packets {
  count: number;
  lost: number;
}

interface NetworkSample {
  /** Seconds. */
  jitter: number;
  roundTripTime: number;
  /** A connection that has closed knows its totals no longer. */
  inbound?: Packets;
  outbound?: Packets;
}

class TimeSeries {
  readonly #badAbove: number;
  count = 0;
  badCount = 0;
  #sum = 0;

  constructor(badAbove: number) {
    this.#badAbove = badAbove;
  }

  add(seconds: number): void {
    this.count++;
    this.#sum += seconds;
    // Strictly above the limit: with 0.03, a jitter of exactly 30 ms isn't bad.
    if (seconds > this.#badAbove) this.badCount++;
  }

  /** Null without a sample, as "not a number" can't be sent. */
  get averageMs(): number | null {
    // Turns seconds into milliseconds with one decimal: 0.08 s over 3 samples is 0.02667, which
    // times 10,000 rounds to 267 and ends as 26.7.
    return this.count ? Math.round((this.#sum / this.count) * 10_000) / 10 : null;
  }
}

/** Adds up how well the packets of one call travelled. */
export class NetworkAnalyzer {
  readonly #jitter = new TimeSeries(BAD_JITTER_S);
  readonly #roundTrip = new TimeSeries(BAD_ROUND_TRIP_S);
  #inbound: Packets = { count: 0, lost: 0 };
  #outbound: Packets = { count: 0, lost: 0 };

  addSample({ jitter, roundTripTime, inbound, outbound }: NetworkSample): void {
    this.#jitter.add(jitter);
    this.#roundTrip.add(roundTripTime);
    // The totals already cover the whole call, so adding them up would count packets twice. A
    // sample without them leaves the last known ones in place.
    this.#inbound = inbound ?? this.#inbound;
    this.#outbound = outbound ?? this.#outbound;
  }

  getReport() {
    return {
      jitter_average: this.#jitter.averageMs,
      jitter_count: this.#jitter.count,
      jitter_bad_count: this.#jitter.badCount,
      round_trip_time_average: this.#roundTrip.averageMs,
      round_trip_time_count: this.#roundTrip.count,
      round_trip_time_bad_count: this.#roundTrip.badCount,
      outbound_packets_sent: this.#outbound.count,
      outbound_packets_lost: this.#outbound.lost,
      inbound_packets_sent: this.#inbound.count,
      inbound_packets_lost: this.#inbound.lost,
    };
  }

  getLogTable(): Record<string, string> {
    const report = this.getReport();
    return {
      'Jitter average': `${report.jitter_average ?? '-'}ms`,
      'Bad Jitter': withShare(report.jitter_bad_count, report.jitter_count),
      'Round Trip Time average': `${report.round_trip_time_average ?? '-'}ms`,
      'Bad Round Trip Time': withShare(report.round_trip_time_bad_count, report.round_trip_time_count),
      'Outbound Packet Loss': withShare(this.#outbound.lost, this.#outbound.count),
      'Inbound Packet Loss': withShare(this.#inbound.lost, this.#inbound.count),
    };
  }
}

/**
 * 2 of 50 gives "2 (4.00%)"; a whole of 0 gives 0.00% where the division would give NaN.
 */
const withShare = (part: number, whole: number) =>
  `${part} (${(whole ? (part / whole) * 100 : 0).toFixed(2)}%)`;
