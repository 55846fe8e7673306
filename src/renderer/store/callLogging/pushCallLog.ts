import { createAsyncThunk } from '@reduxjs/toolkit';
import { amplitudeTrack } from '@/renderer/core/analytics';
import { callLogLogger } from '@/renderer/core/logging';
import { readCallInfo } from '../documents/callLogs';
import type { AppDispatch, RootState } from '../rootReducer';
import { resetCallLoggingStore, setIsPushing } from '../slices/callLoggingSlice';
import { getCallLogSessionId, hideSlideover } from '../slices/slideoverSlice';
import type { PublishOptions } from './CallLogSession';
import { callLogEvents } from './callLogEvents';
import { callLogSessionManager } from './callLogSessionManager';
import { draftOf } from './DraftWriter';
import { mergeNotes } from './mergeNotes';
import { summaryEditMetrics } from './summaryEditMetrics';
import { findLeftCallLog, markDraftSent } from './unsentCallLogs';

/** During the call, right after it, or later from the inbox. */
export type CallLoggingPhase = 'in_call' | 'post_call_editing' | 'post_call';

type CallLogPush = {
  /** The call's session id. */
  callId: string;
  /** Whether the push comes from the confirm dialog. */
  isDialog: boolean;
  /** Of a review: whether its user pushes it, or it ends by itself. */
  isByHand?: boolean;
};
type ThunkConfig = { state: Pick<RootState, 'callLogging' | 'slideover'> };
type PushSource = 'dialog' | 'slide-over' | 'auto-call-log-draft';

function publishSession(sessionId: string, source: PushSource, options: PublishOptions): Promise<void> {
  const isReviewed = source !== 'auto-call-log-draft';
  const session = callLogSessionManager.getSession(sessionId);
  if (session && !session.isPublishing) {
    amplitudeTrack({
      name: 'Call Log Draft Saved',
      properties: {
        call_id: sessionId,
        in_call: isReviewed,
        call_log_draft_saved_button_location: source,
        crm_entities_count: session.getViewState().selectedEntities.length,
        ...summaryEditMetrics(null, null),
      },
    });
  }
  return callLogSessionManager.publishSession(sessionId, { isReviewed, ...options });
}

/** Pushes the log of the call that has just been reviewed. */
export const pushCallLogPostCallEdit = createAsyncThunk<void, CallLogPush>(
  'slideover/pushCallLogPostCallEdit',
  ({ callId, isDialog, isByHand = isDialog }) =>
    publishSession(callId, isDialog ? 'dialog' : 'slide-over', { isByHand }),
);

/** Pushes the log of a past call with everything that the user changed. */
const pushCallLogPostCall = createAsyncThunk<void, CallLogPush, ThunkConfig>(
  'slideover/pushCallLogPostCall',
  async ({ callId, isDialog }, { dispatch, getState }) => {
    const { callLogIdentifier, selectedEntities, selectedCallOutcome, note, ...log } = getState().callLogging;
    const detail = getState().slideover.currentSlideover;
    amplitudeTrack({
      name: 'Call Log Draft Saved',
      properties: {
        call_id: callId,
        in_call: false,
        call_log_draft_saved_button_location: isDialog ? 'dialog' : 'slide-over',
        crm_entities_count: selectedEntities.length,
        ...summaryEditMetrics(log.originalSummary, log.summary),
      },
    });
    dispatch(setIsPushing({ sessionId: callId, isPushing: true }));
    callLogEvents.emit('onPushStarted', callId);
    try {
      // The call's own push comes first, if it is slow or has failed. Its outcome is newer than the stored one.
      const left = await findLeftCallLog(callLogIdentifier);
      const hadSession = !!(callLogSessionManager.getSession(callId) ?? left);
      const unsentNote = (await callLogSessionManager.findUnsentNote(callLogIdentifier)) ?? '';
      await callLogSessionManager.publishSession(callId);
      await callLogSessionManager.sendUnsent(callLogIdentifier, callId);
      await draftOf(callLogIdentifier).send(
        {
          // A list that hasn't arrived isn't an empty one.
          integrationEntities: log.selectedEntitiesLoading ? undefined : selectedEntities,
          callInfo: await readCallInfo(callLogIdentifier),
          callOutcome: hadSession ? undefined : (selectedCallOutcome ?? undefined),
          summary: log.summary || undefined,
          shouldIncludeSummary: log.shouldIncludeSummary,
          readyToSend: true,
        },
        (stored = log.storedNote) => mergeNotes(note?.content ?? '', stored, unsentNote, log.baseNote),
      );
      // The records of a caller who can't be looked up yet are still to come, unless the user has picked some.
      const lacksRecords = left?.push?.isCallerUnclear && selectedEntities.length === 0;
      if (left) markDraftSent(callLogIdentifier, lacksRecords);
    } catch (error) {
      callLogLogger.withContext({ sessionId: callId }).error('Could not push the call log', error);
      callLogEvents.emit('onPushFailed', callId, detail);
      throw error;
    } finally {
      dispatch(setIsPushing({ sessionId: callId, isPushing: false }));
    }
  },
  {
    condition: ({ callId }, { getState }) => {
      const { callLogIdentifier, isPushing, isCallDeleted } = getState().callLogging;
      return callLogIdentifier.sessionId === callId && !isPushing && !isCallDeleted;
    },
  },
);

/** Whether the slide-over has the call's own log, and not its detail in the inbox. */
const isSessionShown = ({ slideover: { currentSlideover } }: RootState, sessionId: string): boolean =>
  currentSlideover?.type === 'callLogging' && getCallLogSessionId(currentSlideover) === sessionId;

export const closeCallLog = (sessionId: string) => (dispatch: AppDispatch) => {
  dispatch(hideSlideover(sessionId));
  dispatch(resetCallLoggingStore({ sessionId }));
};

/** Resolves to whether the log got through. Only then its view closes, so a failure leaves the user their text. */
export const pushAndCloseCallLog =
  (phase: CallLoggingPhase, push: CallLogPush) =>
  async (dispatch: AppDispatch, getState: () => RootState): Promise<boolean> => {
    if (phase === 'in_call') return false;
    const { meta } = await dispatch(
      phase === 'post_call' ? pushCallLogPostCall(push) : pushCallLogPostCallEdit(push),
    );
    if (meta.requestStatus === 'rejected') return false;
    // The user may have left a review for the same call in the inbox, and be writing there.
    if (phase === 'post_call' || isSessionShown(getState(), push.callId)) dispatch(closeCallLog(push.callId));
    return true;
  };

/** For the sign-out: all logs are pushed as they stand. What doesn't get through in time waits for the next page. */
export const pushAllCallLogs = () => (dispatch: AppDispatch) =>
  Promise.all([
    callLogSessionManager.publishRunningCalls(),
    ...callLogSessionManager
      .listEndedCalls()
      .map((callId) => dispatch(pushAndCloseCallLog('post_call_editing', { callId, isDialog: false }))),
  ]);

/** The push without a review. A failure reaches the user through `callLogEvents`. */
export const publishCallLog = (sessionId: string) => (dispatch: AppDispatch, getState: () => RootState) => {
  const isShown = () => isSessionShown(getState(), sessionId);
  publishSession(sessionId, 'auto-call-log-draft', { waitsForTyping: isShown() }).then(
    () => {
      if (isShown()) dispatch(closeCallLog(sessionId));
    },
    () => {},
  );
};
