/*
 * Derives yes-or-no answers about a call event from its termination reason, its state and the
 * status of its analysis parts. The functions are pure and accept a missing part. Empty and
 * deleted are kept apart throughout, so a part the user no longer has isn't taken for one without
 * results.
 */
import type {
  AiStatus,
  CallState,
  InboxEventDocument,
  InboxEventDocumentation,
  KelmTerminationReason,
} from '@/renderer/data';

type Part = { status: AiStatus } | undefined;
type ListPart = { status: AiStatus; items?: unknown[] } | undefined;
type Summary = InboxEventDocumentation['summary'];

/**
 * A cancelled call counts whatever its state; a `MISSED` one doesn't if the reason is
 * `ACCEPTED_ELSEWHERE`.
 */
export const isMissedCall = (reason: KelmTerminationReason | null, state: CallState): boolean =>
  reason === 'CANCELLED' || (state === 'MISSED' && reason !== 'ACCEPTED_ELSEWHERE');

export const hasCallAnalysis = ({ documentation }: InboxEventDocument): boolean =>
  !!(documentation?.transcription || documentation?.summary);

// ---------- One part of an event's documentation ----------

export const isPartProcessing = (part: Part): boolean =>
  part?.status === 'loading' || part?.status === 'waiting';

/** Of a transcript, to-dos, smart answers or small talk. */
export const hasPartItems = (part: ListPart): boolean => part?.status === 'success' && !!part.items?.length;

/** Nothing was found, as opposed to deleted. */
export const isPartEmpty = (part: ListPart): boolean =>
  part?.items ? part.items.length === 0 && part.status === 'success' : part?.status !== 'deleted';

/**
 * Key points without a text are enough; an empty list of them isn't.
 */
const hasSummaryText = (summary: Summary) => !!(summary?.text || summary?.keyPoints?.length);

/**
 * Not the opposite of `hasSummaryContent`: a deleted summary is neither, and one with text but
 * status `error` isn't either.
 */
export const isSummaryEmpty = (summary: Summary): boolean =>
  summary?.status !== 'deleted' && !hasSummaryText(summary);

export const hasSummaryContent = (summary: Summary): boolean =>
  summary?.status === 'success' && hasSummaryText(summary);

// ---------- Transcript and summary together ----------

export const isCallAnalysisProcessing = (transcription: Part, summary: Part): boolean =>
  isPartProcessing(transcription) || isPartProcessing(summary);

export const hasCallAnalysisError = (transcription: Part, summary: Part): boolean =>
  transcription?.status === 'error' || summary?.status === 'error';

export const isCallAnalysisDisabled = (transcription: Part, summary: Part): boolean =>
  transcription?.status === 'disabled' || summary?.status === 'disabled';

/**
 * Needs both parts, unlike the error and disabled checks, where one is enough.
 */
export const isCallAnalysisDeleted = (transcription: Part, summary: Part): boolean =>
  transcription?.status === 'deleted' && summary?.status === 'deleted';
