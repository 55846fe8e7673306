/*
 * Puts the outcome of a call into words and yes-or-no answers for the inbox. The label says what
 * kind of event it is, the status how the call stands or ended; they are worked out separately, in
 * different orders of precedence. Everything is derived from the call's fields, and nothing is
 * stored.
 */
import { k, t } from '@/i18n';
import type { InboxEventDocument } from '@/renderer/data';
import { isMissedCall } from '@/renderer/store';

type Call = InboxEventDocument['call'];

export const isVoicemailEvent = ({ call }: Pick<InboxEventDocument, 'call'>): boolean =>
  call.forwardingInfo?.type === 'VOICEMAIL';

/** Whether somebody else got the call; a voicemail or an announcement is nobody. */
export const isForwardedToTarget = (forwardingInfo: Call['forwardingInfo']): boolean =>
  !!forwardingInfo && forwardingInfo.type !== 'VOICEMAIL' && forwardingInfo.type !== 'ANNOUNCEMENT';

/**
 * Goes by terminatedAt alone, whatever the state says.
 */
export const isRunningCall = ({ terminatedAt }: Call): boolean => !terminatedAt;

/** Whether the call ended without a conversation. */
export const isUnanswered = (call: Call): boolean =>
  !isRunningCall(call) && (isMissedCall(call.terminatedReason, call.state) || !call.establishedAt);

/** What an event is called when AI hasn't named it. */
export function getInboxEventLabel({ call }: Pick<InboxEventDocument, 'call'>): string {
  // Comes first, so an outgoing call nobody took is never labelled as missed or forwarded.
  if (call.direction === 'OUTGOING') return t(k.global_inboxEvent_outgoing_label);
  if (isVoicemailEvent({ call })) return t(k.global_inboxEvent_with_voicemail_label);
  // Must precede the missed test, which a forwarded call can meet as well.
  if (isForwardedToTarget(call.forwardingInfo)) return t(k.global_inboxEvent_forwarded_label);
  if (isMissedCall(call.terminatedReason, call.state)) return t(k.global_inboxEvent_missed_label);
  return t(k.global_inboxEvent_incoming_label);
}

/** How the call stands or ended, in a word. */
export const getCallStatusText = (call: Call): string => t(getCallStatusEntry(call));

function getCallStatusEntry({ direction, establishedAt, forwardingInfo, state, terminatedReason }: Call) {
  // A call that was once established reads as accepted, whatever reason ended it.
  if (establishedAt) return k.call_text_statusCallAccepted;
  const isIncoming = direction === 'INCOMING';
  if (state === 'RINGING')
    return isIncoming ? k.global_zelPbxStatus_label_ringing : k.call_description_dialing;
  const isForwarded = isForwardedToTarget(forwardingInfo);
  switch (terminatedReason) {
    case 'DECLINED':
    case 'REJECTED':
      return k.call_text_statusDeclined;
    case 'BUSY_HERE':
    case 'BUSY_EVERYWHERE':
      return k.call_text_statusBusy;
    case 'CANCELLED':
      // An incoming missed call leaves the switch here, so that the state below can tell forwarded
      // from missed.
      if (state !== 'MISSED' || !isIncoming) return k.call_text_statusCallCancelled;
      break;
    case 'NOT_FOUND':
      return k.call_text_statusNotFound;
    case 'TEMPORARILY_UNAVAILABLE':
      return k.call_text_statusNotReachable;
    case 'TERMINATED':
      return k.call_text_statusTerminated;
    case 'ACCEPTED_ELSEWHERE':
      return k.call_text_statusAcceptedElsewhere;
    case 'PRECONDITION_FAILURE':
      return k.call_text_statusPreconditionFailure;
  }
  // Reached with no reason, with one not listed above, or by the break. An outgoing call with
  // state MISSED and reason null ends up as cancelled.
  if (state === 'MISSED') {
    if (isForwarded) return k.call_text_statusForwarded;
    return isIncoming ? k.call_text_statusMissed : k.call_text_statusCallCancelled;
  }
  // Only for reasons without their own text: REJECTED with DECLINED has already returned as
  // declined.
  if (state === 'REJECTED') return k.call_text_statusRejected;
  return state === 'FINISHED' ? k.call_text_statusCallAccepted : k.call_text_statusCallUnknown;
}
