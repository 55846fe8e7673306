import type { WebRTCStatsSnapshot } from '../quality/WebRTCStatsSnapshot';

export const RecordingState = { NoRecording: 0, Recording: 1, StoppedRecording: 2 } as const;
export type RecordingState = (typeof RecordingState)[keyof typeof RecordingState];

/** The in-call operations; what can fail does so with a `CallError`. */
export interface CallActionsInfo {
  /** The user's own mute, not the one that hold applies. */
  isMuted: boolean;
  recordingState: RecordingState;
  /** Everything typed on the dial pad during this call. */
  dtmf: string;
  hold(): Promise<void>;
  unhold(): Promise<void>;
  toggleMute(): void;
  /** Takes the whole text typed so far and sends the tones of what is new. */
  sendDTMF(digits: string): void;
  startRecording(userId: string, hasZelPbx: boolean): Promise<void>;
  stopRecording(hasZelPbx: boolean): Promise<void>;
  getStats(): Promise<WebRTCStatsSnapshot | null>;
  startConference(): Promise<void>;
  switchParticipants(): Promise<void>;
  stopWarmTransfer(): Promise<void>;
  startWarmTransfer(number: string, note?: string): Promise<void>;
  toggleAiProcessing(): Promise<void>;
}
