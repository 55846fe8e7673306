/*
 * Gathers WebRTC statistics between start and sendReport and adds the call's ids, device names and
 * platform data to them. The analyzer is the state that the methods share: without one,
 * expectSilence and sendReport do nothing.
 */
import { PlatformBridge } from '@/renderer/core/platform';
import { WebRTCStatsAnalyzer } from '../quality/WebRTCStatsAnalyzer';
import type { ZelAudioSession } from './ZelAudioSession';
import type { ZelCallSession } from './ZelCallSession';

/** Watches the audio of one call from the moment it is answered and reports on it once. */
export class CallQuality {
  #analyzer: WebRTCStatsAnalyzer | undefined;

  constructor(
    private readonly callSession: ZelCallSession,
    private readonly audioSession: ZelAudioSession,
  ) {}

  start(): void {
    // A second start keeps the running analyzer and what it has gathered.
    this.#analyzer ??= new WebRTCStatsAnalyzer(() => this.audioSession.getStats());
  }

  /** Wanted silence is no fault. */
  expectSilence({ isHolding }: { isHolding: boolean }): void {
    // Mute is read from the microphone at this moment, so a later change counts only after another
    // call.
    this.#analyzer?.setMute(!this.audioSession.microphone.isOpen);
    this.#analyzer?.setHold(isHolding);
  }

  async sendReport(): Promise<void> {
    const analyzer = this.#analyzer;
    // Cleared before the await below, so a second call that comes while the device names load
    // finds no analyzer and sends nothing.
    this.#analyzer = undefined;
    if (!analyzer) return;
    const { options, sessionId, sipCallId } = this.callSession;
    const { accountId, channelId } = options.inboxEventIdentifier;
    const { input, output } = await this.audioSession.getAudioDeviceNames();
    analyzer.sendReport({
      callId: options.id,
      sipCallId,
      accountId,
      channelId,
      sessionId,
      userId: options.userId,
      webuser_id: options.webUserId,
      e_extension: options.extensionId,
      direction: options.direction === 'INCOMING' ? 'inbound' : 'outbound',
      pbx_type: 'zel',
      input_device: input,
      output_device: output,
      user_agent: `parlona ${PlatformBridge.platform()} App Version ${PlatformBridge.version()}`,
      operating_system: PlatformBridge.os(),
      anomaly_detected: this.audioSession.getAnomalyReport()?.anomalyDetected,
    });
  }
}
