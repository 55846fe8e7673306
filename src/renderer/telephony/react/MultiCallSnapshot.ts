import EventEmitter from 'eventemitter3';
import { type DialParams, SessionConnectionStatus } from '../contracts';
import type { CallActionsInfo, CallEngineId, CallRecord, RejectionReason } from '../vocabulary';

/** One call as screens see it; a fresh record on every change. */
export interface CallView extends CallRecord {
  actions: CallActionsInfo;
  accept(): Promise<void>;
  terminate(): Promise<void>;
  reject(reason: RejectionReason): Promise<void>;
}

export interface MultiCallEvents {
  callsChanged: (snapshot: MultiCallSnapshot) => void;
  statusChanged: (status: SessionConnectionStatus) => void;
  newOutgoingCall: (call: CallView) => void;
  newIncomingCall: (call: CallView) => void;
  onCallAccepted: (call: CallView) => void;
  /** Once, when it is over for the user. A refused transfer may give it back to them. */
  onCallEnded: (call: CallView) => void;
  onCallError: (error: unknown) => void;
}

export interface MultiCallSnapshot {
  eventEmitter: EventEmitter<MultiCallEvents>;
  /** An ended call stays for its closing animation. */
  activeCall: CallView | null;
  /** Whether any call goes on. */
  isInCall: boolean;
  /** Never fails; failures arrive as `onCallError` events. */
  _dial(params: DialParams): Promise<void>;
  canTransfer: boolean;
  _transfer(params: { toNumber: string }): Promise<void>;
  getEngine(): CallEngineId;
  sessionConnectionStatus: SessionConnectionStatus;
  reconnectSession(): Promise<void>;
  canDial(numbers: string | string[]): boolean;
}

/** What screens see before and without a call manager. */
export const defaultMultiCallSnapshot: MultiCallSnapshot = {
  eventEmitter: new EventEmitter(),
  activeCall: null,
  isInCall: false,
  _dial: async () => {},
  canTransfer: false,
  _transfer: async () => {},
  getEngine: () => 'corvex',
  sessionConnectionStatus: SessionConnectionStatus.CONNECTING,
  reconnectSession: async () => {},
  canDial: () => false,
};
