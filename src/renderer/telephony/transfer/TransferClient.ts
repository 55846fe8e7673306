interface TransferRequest {
  /** Id made up by this app; a PBX that assigns its own ignores it. */
  transferId: string;
  sessionId: string;
  targetNumber: string;
  ownNumber?: string;
  channelId?: string;
  note?: string;
}

/** How a PBX is asked to transfer a call. */
export interface TransferClient {
  readonly type: 'classic' | 'zel';
  /** Gives the id under which the transfer runs from now on. */
  startTransfer(request: TransferRequest): Promise<string>;
  /** For a PBX that learns only later whom to call: resolves once it has begun to call them, or never will. */
  whenTargetKnown?(): Promise<void>;
  stopTransfer(sessionId: string, transferId: string): Promise<void>;
  /** Lets the user talk to the first party again, or else to the transfer's target. */
  switchActiveLine(sessionId: string, transferId: string, returnToInitial: boolean): Promise<void>;
  startConference(sessionId: string, transferId: string): Promise<void>;
  /** Drops what a started transfer has yet to send, as the call is over. */
  cancelPending?(): void;
}
