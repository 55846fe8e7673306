/*
 * Turns a transfer into the data that the app reads: a named event for a piece of news, and a
 * snapshot of the state for the target's phone. Both functions only read the transfer, at the
 * moment they are called, so an event sent after a delay still shows the lines as they were.
 * Numbers go out without their leading plus.
 */
import type { Transfer, TransferNews, TransferRole } from '../calls/Call';
import type { EndCause } from '../calls/Leg';

/**
 * Partial on purpose: a cause without an entry is reported as UNKNOWN.
 */
const FAILURES: Partial<Record<EndCause, string>> = {
  busy: 'TARGET_BUSY',
  declined: 'TARGET_UNAVAILABLE',
  unavailable: 'TARGET_UNAVAILABLE',
  unknownNumber: 'TARGET_UNAVAILABLE',
  noAnswer: 'TIMEOUT',
};

/** The event that tells the app about the news, with its fields. */
export function describeNews(transfer: Transfer, news: TransferNews): { name: string; fields: object } {
  const participant = (role: TransferRole) => ({
    number: transfer.legs[role].number.replace(/^\+/, ''),
    internalNumber: null,
    id: null,
    role,
  });
  switch (news.type) {
    case 'started':
      return {
        name: 'TransferStarted',
        fields: { initiator: participant('CONCIERGE'), heldParticipant: participant('INITIAL') },
      };
    case 'dialed':
      return {
        name: 'TransferTargetDialed',
        fields: { target: participant('TARGET'), targetCallSid: null },
      };
    case 'answered':
      return { name: 'TransferTargetAnswered', fields: { target: participant('TARGET') } };
    case 'linesChanged':
      // The active lines are roles, and each is sent as a full participant in the same order.
      return {
        name: 'TransferActiveLinesChanged',
        fields: { activeLines: transfer.activeLines.map(participant) },
      };
    case 'finished':
      return {
        name: 'TransferFinished',
        fields: {
          reason: news.isCompleted ? 'COMPLETED' : 'ABORTED',
          connectedParticipants: news.connected.map(participant),
        },
      };
    case 'failed':
      return { name: 'TransferFailed', fields: { reason: FAILURES[news.cause] ?? 'UNKNOWN' } };
  }
}

/** What the target of a transfer asks for when its phone rings. */
export function describeState({ id, legs, activeLines, note, channelId, leftAt }: Transfer) {
  // The name becomes the prefix of three keys, such as initial_number. With TARGET and CONCIERGE
  // active, initial_on_hold is true and target_on_hold false; the concierge never counts as held.
  const party = (name: string, role: TransferRole) => ({
    [`${name}_number`]: legs[role].number.replace(/^\+/, ''),
    [`${name}_left_at`]: leftAt[role] ?? null,
    [`${name}_on_hold`]: role !== 'CONCIERGE' && !activeLines.includes(role),
  });
  return {
    transfer_id: id,
    concierge_channel_id: channelId ?? null,
    transfer_note: note ?? null,
    ...party('initial', 'INITIAL'),
    ...party('concierge', 'CONCIERGE'),
    ...party('target', 'TARGET'),
  };
}
