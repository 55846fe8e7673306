import { createAsyncThunk } from '@reduxjs/toolkit';
import EventEmitter from 'eventemitter3';
import { amplitudeTrack } from '@/renderer/core/analytics';
import { getCurrentUid } from '@/renderer/core/auth';
import {
  type CallLogCallInfo,
  type CallLogDraftFields,
  editCallLogDraft,
} from '@/renderer/core/crm/callLogDraft';
import { callLogLogger } from '@/renderer/core/logging';
import { getUser } from '../documents/users';
import type { CallLoggingState } from '../slices/callLoggingSlice';
import { summaryEditMetrics } from './summaryEditMetrics';

export type CallLogPush = {
  callInfo?: CallLogCallInfo;
  /** The call's session id, for analytics. */
  callId: string;
  crmEntitiesCount: number | null;
  /** Whether the push comes from the confirm dialog. */
  isDialog: boolean;
};
type ThunkConfig = { state: { callLogging: CallLoggingState } };

/** The screens tell the user about a call log that didn't get through; the store can't. */
export const callLogEvents = new EventEmitter<{ onPushFailed: () => void }>();

function trackPush(callLogging: CallLoggingState, push: CallLogPush, isInCall: boolean): void {
  if (!push.callId) {
    callLogLogger.warn('Skipping Call Log Draft Saved tracking: empty call_id (sessionId)');
    return;
  }
  amplitudeTrack({
    name: 'Call Log Draft Saved',
    properties: {
      call_id: push.callId,
      in_call: isInCall,
      call_log_draft_saved_button_location: push.isDialog ? 'dialog' : 'slide-over',
      crm_entities_count: push.crmEntitiesCount,
      ...summaryEditMetrics(callLogging.originalSummary, callLogging.summary),
    },
  });
}

/** Rejects when the draft isn't saved, so that the caller keeps what the user wrote. */
async function sendDraft({ callLogIdentifier }: CallLoggingState, fields: CallLogDraftFields): Promise<void> {
  try {
    await editCallLogDraft(callLogIdentifier, { ...fields, readyToSend: true });
  } catch (error) {
    callLogLogger
      .withContext({ sessionId: callLogIdentifier.sessionId })
      .error('Could not push the call log', error);
    callLogEvents.emit('onPushFailed');
    throw error;
  }
}

/** Whether the user lets AI summaries go to this CRM by themselves. */
async function isSummaryPushedByItself(integrationName: string | undefined): Promise<boolean> {
  const uid = getCurrentUid();
  if (!uid || !integrationName) return false;
  const user = await getUser(uid);
  return user?.integrationConfiguration[integrationName]?.summaryAutoPushEnabled === true;
}

/** Pushes the log of the call that has just ended; its note and records are on the draft already. */
export const pushCallLogPostCallEdit = createAsyncThunk<void, CallLogPush, ThunkConfig>(
  'slideover/pushCallLogPostCallEdit',
  async (push, { getState }) => {
    const { callLogging } = getState();
    trackPush(callLogging, push, true);
    const shouldIncludeSummary = await isSummaryPushedByItself(callLogging.selectedEntities[0]?.source);
    await sendDraft(callLogging, { callInfo: push.callInfo, shouldIncludeSummary });
  },
);

/** Pushes the log of a past call with everything that the user changed. */
export const pushCallLogPostCall = createAsyncThunk<void, CallLogPush, ThunkConfig>(
  'slideover/pushCallLogPostCall',
  async (push, { getState }) => {
    const { callLogging } = getState();
    trackPush(callLogging, push, false);
    await sendDraft(callLogging, {
      integrationEntities: callLogging.selectedEntities,
      callInfo: push.callInfo,
      callOutcome: callLogging.selectedCallOutcome?.id,
      note: callLogging.note?.content,
      summary: callLogging.summary || undefined,
      shouldIncludeSummary: callLogging.shouldIncludeSummary,
    });
  },
);
