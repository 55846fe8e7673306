/*
 * Samples the statistics of a call's connection from construction on and turns them into a single
 * record. Each tick fetches a snapshot and feeds it to the network analyzer and to one level
 * analyzer per direction, while the times of the first packets are kept here. setMute and setHold
 * tell the level analyzers when silence is expected. sendReport ends the sampling, logs the
 * tables, merges the analyzers' reports with the caller's details and passes the record to the
 * service; until it is called, the interval keeps running.
 */
import { callCloudFunction } from '@/renderer/core/cloud';
import { callLogger } from '@/renderer/core/logging';
import { AudioLevelAnalyzer } from './AudioLevelAnalyzer';
import { NetworkAnalyzer } from './NetworkAnalyzer';
import type { WebRTCStatsReport } from './WebRTCStatsReport';
import type { WebRTCStatsSnapshot } from './WebRTCStatsSnapshot';

/**
 * About 33 samples a second. The first-packet times can't be finer than this step either.
 */
const SAMPLE_INTERVAL_MS = 30;

export interface QualityReportDetails {
  callId: string;
  sipCallId?: string | null;
  accountId: string;
  channelId: string;
  sessionId: string;
  userId: string;
  webuser_id?: string | null;
  /** Id of the app extension that a SIP call ran over. */
  e_extension?: string | null;
  direction: WebRTCStatsReport['direction'];
  pbx_type: WebRTCStatsReport['pbx_type'];
  input_device?: string;
  output_device?: string;
  user_agent?: string | null;
  operating_system?: string | null;
  /**
   * Sent as has_early_audio_anomaly, with false when it is left out.
   */
  anomaly_detected?: boolean;
}

/** Watches the connection of one answered call and sends its quality record at the end. */
export class WebRTCStatsAnalyzer {
  readonly #getStats: () => Promise<WebRTCStatsSnapshot | null>;
  readonly #callService: (name: string, report: WebRTCStatsReport) => Promise<unknown>;
  readonly #createdAtMs = performance.now();
  readonly #inboundLevel = new AudioLevelAnalyzer();
  readonly #outboundLevel = new AudioLevelAnalyzer();
  readonly #network = new NetworkAnalyzer();
  #inboundFirstRtpMs: number | null = null;
  #outboundFirstRtpMs: number | null = null;
  readonly #timer: ReturnType<typeof setInterval>;
  #hasSentReport = false;

  constructor(
    getStats: () => Promise<WebRTCStatsSnapshot | null>,
    callService: (name: string, report: WebRTCStatsReport) => Promise<unknown> = callCloudFunction,
  ) {
    this.#getStats = getStats;
    this.#callService = callService;
    this.#timer = setInterval(() => void this.#takeSample(), SAMPLE_INTERVAL_MS);
    // The interval first fires after 30 ms, so one sample is taken at once.
    void this.#takeSample();
  }

  /** Muted by the user or by a hold: silence is no fault then. */
  setMute(isMuted: boolean): void {
    this.#outboundLevel.setExpectingAudio(!isMuted);
  }

  /**
   * Changes the inbound side alone; a hold that also silences the microphone needs setMute as
   * well.
   */
  setHold(isHeld: boolean): void {
    this.#inboundLevel.setExpectingAudio(!isHeld);
  }

  /** Sends once; later calls do nothing. */
  sendReport(details: QualityReportDetails): void {
    if (this.#hasSentReport) return;
    // Set before sending and not taken back on failure, so a record that couldn't be sent is
    // logged and not tried again.
    this.#hasSentReport = true;
    clearInterval(this.#timer);
    callLogger.table('Inbound Audio Level Report:', this.#inboundLevel.getLogTable());
    callLogger.table('Outbound Audio Level Report:', this.#outboundLevel.getLogTable());
    callLogger.table('Network Report:', this.#network.getLogTable());
    this.#callService('writeCallWebRTCStats', this.#createReport(details)).catch((error) =>
      callLogger.error('Could not send webrtc-stats', error),
    );
  }

  async #takeSample(): Promise<void> {
    // A failed or empty reading is skipped, not counted as zeros, and the next tick asks again.
    const stats = await this.#getStats().catch(() => null);
    // Checked after the await, since the report may have gone out while the figures were on their
    // way.
    if (!stats || this.#hasSentReport) return;
    const { inboundRtp, outboundRtp, remoteInboundRtp } = stats;
    const now = performance.now();
    // Neither null nor 0 packets sets the time, and ??= keeps the first one found. It is the
    // moment of the sample that saw the packets, not of their arrival.
    if (inboundRtp.packetsReceived) this.#inboundFirstRtpMs ??= now - this.#createdAtMs;
    if (outboundRtp.packetsSent) this.#outboundFirstRtpMs ??= now - this.#createdAtMs;
    // A missing jitter or round trip time goes in as 0 and still counts as a sample. Outbound
    // totals join two views: this side knows what it sent, the far side what got lost.
    this.#network.addSample({
      jitter: inboundRtp.jitter ?? 0,
      roundTripTime: remoteInboundRtp.roundTripTime ?? 0,
      inbound: toPackets(inboundRtp.packetsReceived, inboundRtp.packetsLost),
      outbound: toPackets(outboundRtp.packetsSent, remoteInboundRtp.packetsLost),
    });
    this.#inboundLevel.onAudioLevel(inboundRtp.audioLevel ?? 0, now);
    this.#outboundLevel.onAudioLevel(outboundRtp.audioLevel ?? 0, now);
  }

  #createReport(details: QualityReportDetails): WebRTCStatsReport {
    return {
      call_id: details.callId,
      sip_call_id: details.sipCallId ?? null,
      user_id: details.userId,
      webuser_id: details.webuser_id ?? null,
      e_extension: details.e_extension ?? null,
      account_id: details.accountId,
      channel_id: details.channelId,
      session_id: details.sessionId,
      direction: details.direction,
      pbx_type: details.pbx_type,
      input_audio_device_name: details.input_device,
      output_audio_device_name: details.output_device,
      ...this.#network.getReport(),
      ...withPrefix('inbound', this.#inboundLevel.getReport()),
      ...withPrefix('outbound', this.#outboundLevel.getReport()),
      user_agent: details.user_agent ?? null,
      operating_system: details.operating_system ?? null,
      has_early_audio_anomaly: details.anomaly_detected ?? false,
      inbound_first_rtp_duration: this.#inboundFirstRtpMs,
      outbound_first_rtp_duration: this.#outboundFirstRtpMs,
    };
  }
}

/**
 * Undefined tells the network analyzer to keep its last totals, while a count of 0 is a real
 * total: (50, null) gives 50 with 0 lost, (null, 2) gives undefined.
 */
const toPackets = (count: number | null, lost: number | null) =>
  count === null ? undefined : { count, lost: lost ?? 0 };

/**
 * Turns initial_delay into inbound_initial_delay, for example. Object.fromEntries loses the key
 * names, so the cast restores them and lets the compiler check the merged record against
 * WebRTCStatsReport.
 */
const withPrefix = <Prefix extends string, Name extends string>(
  prefix: Prefix,
  report: Record<Name, number>,
) =>
  Object.fromEntries(Object.entries(report).map(([name, value]) => [`${prefix}_${name}`, value])) as Record<
    `${Prefix}_${Name}`,
    number
  >;
