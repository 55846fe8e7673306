import { createSlice, type PayloadAction } from '@reduxjs/toolkit';
import { type IntegrationEntity, sameEntity, sameEntitySet } from '@/renderer/core/crm/entities';
import { callLogLogger } from '@/renderer/core/logging';
import type { CallLogDocument } from '@/renderer/data';

/** What the editor makes of no text. */
export const EMPTY_NOTE = '<p></p>';

/** Addresses one call's call log; `sessionId` is the document id of its inbox event. */
export type CallLogIdentifier = {
  accountId: string;
  channelId: string;
  sessionId: string;
  owner?: string | null;
};

type CallLogField = 'note' | 'summary' | 'associations';

/**
 * The log of a past call while the inbox shows it: what is stored, and the user's changes until they are pushed.
 * A running or just ended call has a `CallLogSession` instead.
 */
type PastCallLog = {
  callLogIdentifier: CallLogIdentifier;
  selectedEntities: IntegrationEntity[];
  originalEntities: IntegrationEntity[];
  selectedEntitiesLoading: boolean;
  selectedCallOutcome: string | null;
  hasChanges: boolean;
  changedFields: CallLogField[];
  note: { content: string } | null;
  storedNote: string;
  /** The stored note that the user's changes began with; `storedNote` goes on following the listener. */
  baseNote: string;
  noteLoading: boolean;
  summary: string | null;
  originalSummary: string | null;
  shouldIncludeSummary: boolean;
  isPushing: boolean;
  /** The call has been deleted. Its log can't be pushed any more, but what was typed stays until it is discarded. */
  isCallDeleted: boolean;
};

export type CallLoggingState = PastCallLog & {
  /** Changes whose push was under way when the user went on to another call; by session id, until they are through. */
  leftBehind: Record<string, PastCallLog>;
};

const EMPTY_LOG: PastCallLog = {
  callLogIdentifier: { accountId: '', channelId: '', sessionId: '' },
  selectedEntities: [],
  originalEntities: [],
  selectedEntitiesLoading: true,
  selectedCallOutcome: null,
  hasChanges: false,
  changedFields: [],
  note: null,
  storedNote: '',
  baseNote: '',
  noteLoading: true,
  summary: null,
  originalSummary: null,
  shouldIncludeSummary: false,
  isPushing: false,
  isCallDeleted: false,
};
const initialState: CallLoggingState = { ...EMPTY_LOG, leftBehind: {} };

/** An action that may arrive when the state has moved on to another call. */
type CallAction<Payload> = PayloadAction<Payload & { sessionId: string }>;

function markChanged(state: CallLoggingState, field: CallLogField, isChanged: boolean) {
  state.changedFields = state.changedFields.filter((changed) => changed !== field);
  if (isChanged) state.changedFields.push(field);
  state.hasChanges = state.changedFields.length > 0;
}

const callLoggingSlice = createSlice({
  name: 'callLogging',
  initialState,
  reducers: {
    setCallLogIdentifier(state, { payload }: PayloadAction<{ callLogIdentifier: CallLogIdentifier }>) {
      const { callLogIdentifier } = payload;
      const { sessionId } = callLogIdentifier;
      if (sessionId === state.callLogIdentifier.sessionId) {
        state.callLogIdentifier = callLogIdentifier;
        return state;
      }
      callLogLogger
        .withContext({ sessionId })
        .info('Setting call logging state for new sessionId', sessionId);
      const { leftBehind, ...log } = state;
      const changed = log.hasChanges ? { ...leftBehind, [log.callLogIdentifier.sessionId]: log } : leftBehind;
      const { [sessionId]: resumed = EMPTY_LOG, ...others } = changed;
      return { ...resumed, callLogIdentifier, leftBehind: others };
    },
    /** The call's changes are through, or nobody wants them any more. */
    resetCallLoggingStore(state, { payload: { sessionId } }: CallAction<object>) {
      callLogLogger.withContext({ sessionId }).info('Resetting call logging store');
      delete state.leftBehind[sessionId];
      if (sessionId === state.callLogIdentifier.sessionId) Object.assign(state, EMPTY_LOG);
    },
    /** A snapshot leaves alone what the user has changed. */
    loadCallLog(state, { payload: { sessionId, callLog } }: CallAction<{ callLog: CallLogDocument }>) {
      if (sessionId !== state.callLogIdentifier.sessionId) return;
      const { note, summary, selectedOutcome } = callLog;
      state.noteLoading = false;
      state.storedNote = note.content;
      state.originalSummary = summary.content;
      state.shouldIncludeSummary = summary.included;
      state.selectedCallOutcome = selectedOutcome?.id ?? null;
      if (state.note?.content === note.content) markChanged(state, 'note', false);
      if (!state.changedFields.includes('note')) {
        state.note = { content: note.content };
        state.baseNote = note.content;
      }
      if (!state.changedFields.includes('summary')) state.summary = summary.content;
    },
    loadCallLogEntities(
      state,
      { payload: { sessionId, entities } }: CallAction<{ entities: IntegrationEntity[] }>,
    ) {
      if (sessionId !== state.callLogIdentifier.sessionId) return;
      state.selectedEntitiesLoading = false;
      state.originalEntities = entities;
      state.selectedEntities = state.changedFields.includes('associations')
        ? state.selectedEntities.map(
            (picked) =>
              entities.find((stored) => sameEntity(picked)(stored) && stored.owner === picked.owner) ??
              picked,
          )
        : entities;
    },
    selectEntities(state, { payload }: PayloadAction<IntegrationEntity[]>) {
      state.selectedEntities = payload;
      markChanged(state, 'associations', !sameEntitySet(payload, state.originalEntities));
    },
    editNote(state, { payload: { note } }: PayloadAction<{ note: string }>) {
      state.note = { content: note };
      markChanged(state, 'note', note !== (state.storedNote || EMPTY_NOTE));
    },
    /** The caller knows what counts as a change: an AI summary is shown before the call log holds one. */
    editSummary(state, { payload }: PayloadAction<{ summary: string; hasChanges: boolean }>) {
      state.summary = payload.hasChanges ? payload.summary : state.originalSummary;
      markChanged(state, 'summary', payload.hasChanges);
    },
    setIsPushing(state, { payload: { sessionId, isPushing } }: CallAction<{ isPushing: boolean }>) {
      const log = sessionId === state.callLogIdentifier.sessionId ? state : state.leftBehind[sessionId];
      if (log) log.isPushing = isPushing;
    },
    setIsCallDeleted(
      state,
      { payload: { sessionId, isCallDeleted } }: CallAction<{ isCallDeleted: boolean }>,
    ) {
      if (sessionId !== state.callLogIdentifier.sessionId) return;
      state.isCallDeleted = isCallDeleted;
      // Only text is worth a question.
      if (isCallDeleted) markChanged(state, 'associations', false);
    },
  },
});

export const callLoggingReducer = callLoggingSlice.reducer;
export const {
  setCallLogIdentifier,
  resetCallLoggingStore,
  loadCallLog,
  loadCallLogEntities,
  selectEntities,
  editNote,
  editSummary,
  setIsPushing,
  setIsCallDeleted,
} = callLoggingSlice.actions;

type WithCallLogging = { callLogging: CallLoggingState };
export const hasAssociationChanges = ({ callLogging }: WithCallLogging) =>
  callLogging.changedFields.includes('associations');
export const hasSummaryChanges = ({ callLogging }: WithCallLogging) =>
  callLogging.changedFields.includes('summary');

/** Changes that would be lost if another call took their place. Those in a running push can't be. */
export const hasUnsavedCallLog = ({ callLogging }: WithCallLogging) =>
  callLogging.hasChanges && !callLogging.isPushing;

/** Changes that live in this page alone, also while their push is under way. */
export const hasCallLogToLose = ({ callLogging }: WithCallLogging) =>
  callLogging.hasChanges || Object.keys(callLogging.leftBehind).length > 0;

/** Also true without a change, while the owner's records wait for a push that a reload cut off or that failed. */
export const hasCallLogToPush = ({ callLogging }: WithCallLogging) =>
  callLogging.hasChanges ||
  callLogging.selectedEntities.some(
    ({ owner, logId, state }) =>
      owner === callLogging.callLogIdentifier.owner && (state === 'FAILED' || (!state && !logId)),
  );
