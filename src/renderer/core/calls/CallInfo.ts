import type { Direction, KelmTerminationReason } from '@/renderer/data';
import type { CallModelState } from './CallModelState';
import type { CallActionId } from './callControls';

/** Why the user refuses an incoming call. */
export const RejectionReason = { BUSY: 'busy', DND: 'dnd' } as const;
export type RejectionReason = (typeof RejectionReason)[keyof typeof RejectionReason];

/** Binds a call to its inbox event. */
export interface CallEventIdentifier {
  accountId: string;
  channelId: string;
  /** The call's session id, which is also the id of its inbox event. */
  docId: string;
  /** Incoming calls only: the user's channel whose number was called. */
  originalIncomingChannelId?: string;
  isUserInOriginalIncomingChannel?: boolean;
}

export interface IncomingCallSource {
  type: 'forwarding' | 'transfer';
  channelId?: string;
}

/** `CONCIERGE` is the colleague who hands a transfer over, as its target sees it. */
export type CallParticipantRole = 'INITIAL' | 'TARGET' | 'CONCIERGE';

export interface CallParticipant {
  role: CallParticipantRole;
  /** E.164, a short internal number, `anonymous`, or empty while the number is unknown. */
  phoneNumber: string;
  internalNumber?: string;
  joinedAt: number;
  establishedAt: number | null;
  leftAt: number | null;
  leftReason?: KelmTerminationReason;
  /** Whether the user hears this party; false for a held one. */
  isActiveLine: boolean;
  wasInitialyTargetRole?: boolean;
}

/** Which kind of engine runs a call. */
export type CallEngineKind = 'classic' | 'zel' | 'mock-engine';
/** The id under which analytics and screens name the PBX behind a call. */
export type CallEngineId = 'corvex' | 'zel';

export interface CallTransfer {
  transferId: string;
  type: 'classic' | 'zel';
}

/** One call as every consumer sees it. Times are milliseconds since the epoch. */
export interface CallInfo {
  state: CallModelState;
  /** The user's own number on this call. */
  onPhoneNumber: string;
  channelId: string;
  originalIncomingChannelId?: string;
  incomingCallSource?: IncomingCallSource;
  direction: Direction;
  terminationReason: KelmTerminationReason | null;
  establishedAt: number | null;
  terminatedAt: number | null;
  createdAt: number;
  phoneId: string;
  engine: CallEngineKind;
  /** The one or two parties to show. */
  participants: CallParticipant[];
  initialParticipant: CallParticipant;
  transfer?: CallTransfer;
  transferNote?: string;
  allowedActions: readonly CallActionId[];
  aiProcessingPaused: boolean;
}

/** A forwarded call reached the user on another channel than the one that was called. */
export function getIncomingCallSource(call: {
  direction: Direction;
  channelId: string;
  originalIncomingChannelId?: string;
}): IncomingCallSource | undefined {
  if (call.direction !== 'INCOMING' || call.originalIncomingChannelId === call.channelId) return undefined;
  return { type: 'forwarding', channelId: call.originalIncomingChannelId };
}
