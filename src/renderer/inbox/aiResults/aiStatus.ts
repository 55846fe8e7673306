/*
 * Decides whether AI content can be expected for a conversation, and which message explains a
 * missing transcript or summary. The message is found by walking a list of conditions in order of
 * priority and translating the text key of the first that holds.
 */
import { k, t } from '@/i18n';
import { findAiQuota } from '@/renderer/ai/quota/useAiQuota';
import type { InboxEvent, InboxEventDocumentation } from '@/renderer/data';
import {
  type CurrentUser,
  isCallAnalysisDeleted,
  isCallAnalysisDisabled,
  isPartEmpty,
  isSummaryEmpty,
} from '@/renderer/store';

/** The user's own conversation, and the user has AI switched on. */
export const isAiContentExpected = ({ owner, call }: InboxEvent, user: CurrentUser): boolean =>
  owner === user.webUserId &&
  !!(findAiQuota(user) && (user.hasCallSummary || user.hasCallTranscription) && call.establishedAt);

/** Why a transcript or a summary is missing; nothing when both are there. */
export function getAiStatusText({ transcription, summary }: InboxEventDocumentation): string | undefined {
  // The order is the priority. The check on both parts being deleted has to come before those on a
  // single part, or a transcript with status 'deleted' would end the search first.
  const reasons = [
    [isCallAnalysisDisabled(transcription, summary), k.inboxEventDetail_aiFeatures_disabled],
    [transcription?.status === 'error', k.inboxEventDetail_summarySection_transcript_error_v2],
    [isPartEmpty(transcription), k.inboxEventDetail_summarySection_transcript_empty_v2],
    [
      isCallAnalysisDeleted(transcription, summary),
      k.inboxEventDetail_summarySection_transcriptAndSummary_deleted,
    ],
    [transcription?.status === 'deleted', k.inboxEventDetail_summarySection_transcript_deleted],
    [summary?.status === 'deleted', k.inboxEventDetail_summarySection_summary_deleted],
    [summary?.status === 'error', k.inboxEventDetail_summarySection_summary_error],
    [isSummaryEmpty(summary), k.inboxEventDetail_summarySection_summary_empty],
  ] as const;
  // If no condition holds, the empty array leaves text undefined, and the function returns that
  // without translating.
  const [, text] = reasons.find(([holds]) => holds) ?? [];
  return text && t(text);
}
