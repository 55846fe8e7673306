/*
 * Asks the PBX API which transfer a session belongs to and reshapes the flat answer into a list of
 * participants with roles. The request and its error handling are kept apart from the mapping,
 * which does no I/O. Callers get undefined when there is no transfer, while failures other than a
 * 404 reach them as errors.
 */
import { createApiClient, HttpError } from '@/renderer/core/http';
import { normalizeRemoteNumber } from '@/renderer/core/numbers/phoneNumbers';
import { restPath } from '@/renderer/core/paths';
import type { TransferParticipantRole } from '../transfer/transferEvents';

interface TransferMetadataParticipant {
  role: TransferParticipantRole;
  number: string;
  leftAt: number | null;
  /**
   * For INITIAL and TARGET this is the reverse of the hold flag. The answer has no such flag for
   * CONCIERGE, who counts as active until a leaving time is set.
   */
  isActiveLine: boolean;
}

/** The transfer that an incoming call is part of. */
export interface TransferMetadata {
  transferId: string;
  /** The channel of the colleague who hands the call over. */
  conciergeChannelId?: string;
  ownRole: TransferParticipantRole;
  participants: TransferMetadataParticipant[];
  note?: string;
}

export interface IncomingCallMetadata {
  transfer?: TransferMetadata;
}

/**
 * The answer as the API spells it. A null concierge channel or note becomes undefined in the
 * mapping, whereas a null leaving time stays null.
 */
interface TransferState {
  transfer_id: string;
  concierge_channel_id: string | null;
  initial_number: string | null;
  initial_left_at: number | null;
  initial_on_hold: boolean;
  concierge_number: string | null;
  concierge_left_at: number | null;
  target_number: string | null;
  target_left_at: number | null;
  target_on_hold: boolean;
  transfer_note: string | null;
}

/** Gives nothing for a call that isn't part of a transfer. */
export async function fetchTransferState(sessionId: string): Promise<IncomingCallMetadata | undefined> {
  try {
    const client = await createApiClient();
    const { data } = await client.get<TransferState | undefined>(
      restPath`/v3/zelPBX/client/transfers/${sessionId}/state`,
    );
    // A missing body skips the mapping, which would throw on reading its fields.
    return data && { transfer: toTransferMetadata(data) };
  } catch (error) {
    if (error instanceof HttpError && error.status === 404) return undefined;
    throw error;
  }
}

/**
 * Lists the three roles in a fixed order, even those whose number is null. With the initial party
 * on hold, the concierge gone and the target not on hold, only TARGET is an active line.
 */
function toTransferMetadata(state: TransferState): TransferMetadata {
  return {
    transferId: state.transfer_id,
    conciergeChannelId: state.concierge_channel_id ?? undefined,
    // Only the one who is called asks.
    ownRole: 'TARGET',
    participants: [
      {
        role: 'INITIAL',
        number: normalizeRemoteNumber(state.initial_number),
        leftAt: state.initial_left_at,
        isActiveLine: !state.initial_on_hold,
      },
      {
        role: 'CONCIERGE',
        number: normalizeRemoteNumber(state.concierge_number),
        leftAt: state.concierge_left_at,
        isActiveLine: !state.concierge_left_at,
      },
      {
        role: 'TARGET',
        number: normalizeRemoteNumber(state.target_number),
        leftAt: state.target_left_at,
        isActiveLine: !state.target_on_hold,
      },
    ],
    note: state.transfer_note ?? undefined,
  };
}
