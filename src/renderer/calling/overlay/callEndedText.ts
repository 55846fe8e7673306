/*
 * Picks the translation entry that tells how a call ended. The state is looked up first, then the
 * termination reason, and a plain hang-up text stands in when neither table has an entry. Both
 * tables are partial, so a state or reason without a text of its own ends in that fallback.
 */
import { k, type TranslationEntry } from '@/i18n';
import type { KelmTerminationReason } from '@/renderer/data';
import type { CallView } from '@/renderer/telephony/react';
import type { CallModelState } from '@/renderer/telephony/vocabulary';

const textByState: Partial<Record<CallModelState, TranslationEntry>> = {
  AcceptedElsewhere: k.global_description_acceptedElsewhere,
  ContinuedElsewhere: k.global_description_continuedElsewhere,
  TransferConnecting: k.global_description_transfering,
  TransferConnected: k.global_description_transferred,
};

const textByReason: Partial<Record<KelmTerminationReason, TranslationEntry>> = {
  ACCEPTED_ELSEWHERE: k.global_description_acceptedElsewhere,
  DECLINED: k.global_description_declined,
  REJECTED: k.global_description_declined,
  BUSY_HERE: k.global_description_busyEverywhere,
  BUSY_EVERYWHERE: k.global_description_busyEverywhere,
  CANCELLED: k.global_description_cancelled,
  NOT_FOUND: k.global_description_participantNotFound,
  TEMPORARILY_UNAVAILABLE: k.global_description_participantUnavailable,
  TERMINATED: k.global_description_terminated,
};

/** How the call ended. */
export function getCallEndedText({
  state,
  terminationReason,
  direction,
  establishedAt,
}: Pick<CallView, 'state' | 'terminationReason' | 'direction' | 'establishedAt'>): TranslationEntry {
  // The state wins: with `AcceptedElsewhere` the reason isn't looked at. Without a reason the text
  // stays unset.
  const text = textByState[state] ?? (terminationReason && textByReason[terminationReason]);
  // Only for the caller is whoever declines busy.
  const isDeclined =
    direction === 'INCOMING' && !establishedAt && text === k.global_description_busyEverywhere;
  // An incoming call that ended with `BUSY_HERE` before it was established reads as declined,
  // while an outgoing one keeps the busy text.
  if (isDeclined) return k.global_description_declined;
  return text ?? k.global_description_hangup;
}
