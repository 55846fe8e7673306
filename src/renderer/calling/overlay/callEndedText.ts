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
export const getCallEndedText = ({
  state,
  terminationReason,
}: Pick<CallView, 'state' | 'terminationReason'>): TranslationEntry =>
  textByState[state] ?? (terminationReason && textByReason[terminationReason]) ?? k.global_description_hangup;
