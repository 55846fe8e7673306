import type { CallDetails } from './CallDetails';

/** What every PBX can be asked to do with a call. */
export interface CallSession {
  readonly options: Readonly<CallDetails>;
  /** Everything typed on the dial pad during the call. */
  readonly dtmf: string;
  readonly aiProcessingPaused: boolean;
  hold(): Promise<void>;
  unhold(): Promise<void>;
  startRecording(userId: string, hasZelPbx: boolean): Promise<void>;
  stopRecording(hasZelPbx: boolean): Promise<void>;
  toggleAiProcessing(): Promise<void>;
}
