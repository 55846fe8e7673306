/*
 * Runs a statistics analyzer over the audio of a call, keeps it informed of mute and hold, and
 * finally sends its findings together with what is known of the call, the PBX and the devices. The
 * analyzer exists only from start to sendReport; before and after that, expectSilence does
 * nothing.
 */
import { PlatformBridge } from '@/renderer/core/platform';
import { type QualityReportDetails, WebRTCStatsAnalyzer } from '../quality/WebRTCStatsAnalyzer';
import type { CallAudio } from './CallAudio';
import type { CallDetails } from './CallDetails';

/** What only the PBX of the call knows. */
export type PbxDetails = Pick<QualityReportDetails, 'pbx_type' | 'sipCallId' | 'e_extension'>;

/** Watches the audio of one call from the moment it is answered and reports on it once. */
export class CallQuality {
  readonly #details: CallDetails;
  readonly #audio: CallAudio;
  #analyzer: WebRTCStatsAnalyzer | undefined;

  constructor(details: CallDetails, audio: CallAudio) {
    this.#details = details;
    this.#audio = audio;
  }

  start(): void {
    // A second start keeps the running analyzer and what it has gathered so far.
    this.#analyzer ??= new WebRTCStatsAnalyzer(() => this.#audio.getStats());
  }

  /** Wanted silence is no fault. */
  expectSilence({ isHolding }: { isHolding: boolean }): void {
    // A hold closes the microphone too, so a held call is passed on as both muted and held.
    this.#analyzer?.setMute(!this.#audio.microphone.isOpen);
    this.#analyzer?.setHold(isHolding);
  }

  async sendReport(pbxDetails: PbxDetails): Promise<void> {
    const analyzer = this.#analyzer;
    // Cleared before the first await, so a second call that comes while the device names are being
    // fetched finds no analyzer and sends nothing. A call that was never started ends here as
    // well.
    this.#analyzer = undefined;
    if (!analyzer) return;
    const { id, userId, webUserId, direction, inboxEventIdentifier } = this.#details;
    const { accountId, channelId, docId } = inboxEventIdentifier;
    const { input, output } = await this.#audio.getAudioDeviceNames();
    // The fields of the PBX come first, so none of them can replace one that is set here. The
    // anomaly flag stays undefined when the far side's voice was never analysed.
    analyzer.sendReport({
      ...pbxDetails,
      callId: id,
      accountId,
      channelId,
      sessionId: docId,
      userId,
      webuser_id: webUserId,
      direction: direction === 'INCOMING' ? 'inbound' : 'outbound',
      input_device: input,
      output_device: output,
      user_agent: `parlona ${PlatformBridge.platform()} App Version ${PlatformBridge.version()}`,
      operating_system: PlatformBridge.os(),
      anomaly_detected: this.#audio.getAnomalyReport()?.anomalyDetected,
    });
  }
}
