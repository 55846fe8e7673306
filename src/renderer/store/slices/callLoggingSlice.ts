import { createSlice, type PayloadAction } from '@reduxjs/toolkit';
import { entityHash, type IntegrationEntity } from '@/renderer/core/crm/entities';
import { callLogLogger } from '@/renderer/core/logging';
import { Timestamp } from '@/renderer/data';

/** Addresses one call's call log; `sessionId` is the document id of its inbox event. */
export type CallLogIdentifier = {
  accountId: string;
  channelId: string;
  sessionId: string;
  owner?: string | null;
};

export type SelectedEntity = IntegrationEntity & { hash: string };
export type CallOutcome = { id: string; displayValue: string };
export type CallLogNote = {
  content: string;
  extractedData?: unknown[];
  createdAt?: Timestamp;
  updatedAt?: Timestamp;
};

export type CallLoggingState = {
  callLogIdentifier: CallLogIdentifier;
  selectedEntities: SelectedEntity[];
  selectedEntitiesLoading: boolean;
  selectedCallOutcome: CallOutcome | null;
  hasChanges: boolean;
  changedFields: string[];
  note: CallLogNote | null;
  noteLoading: boolean;
  summary: string | null;
  originalSummary: string | null;
  shouldIncludeSummary: boolean;
};

const initialState: CallLoggingState = {
  callLogIdentifier: { accountId: '', channelId: '', sessionId: '' },
  selectedEntities: [],
  selectedEntitiesLoading: true,
  selectedCallOutcome: null,
  hasChanges: false,
  changedFields: [],
  note: null,
  noteLoading: false,
  summary: null,
  originalSummary: null,
  shouldIncludeSummary: false,
};

const withHashes = (entities: IntegrationEntity[]): SelectedEntity[] =>
  entities.map((entity) => ({ ...entity, hash: entityHash(entity) }));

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
      return { ...initialState, callLogIdentifier };
    },
    resetCallLoggingStore() {
      callLogLogger.info('Resetting call logging store');
      return initialState;
    },
    selectEntitiesInCall(state, { payload }: PayloadAction<{ selectedEntities: IntegrationEntity[] }>) {
      state.selectedEntities = withHashes(payload.selectedEntities);
      state.selectedEntitiesLoading = false;
    },
    loadCallLogEntities(state, { payload }: PayloadAction<{ firestoreEntities: IntegrationEntity[] }>) {
      state.selectedEntities = withHashes(payload.firestoreEntities);
      state.selectedEntitiesLoading = false;
    },
    setHasChanges(state, { payload }: PayloadAction<{ field: string; hasChanges: boolean }>) {
      const { field, hasChanges } = payload;
      if (!field) return;
      if (hasChanges) state.changedFields.push(field);
      else state.changedFields = state.changedFields.filter((changed) => changed !== field);
      state.hasChanges = state.changedFields.length > 0;
    },
    clearHasChanges(state) {
      state.changedFields = [];
      state.hasChanges = false;
    },
    selectCallOutcome(state, { payload }: PayloadAction<{ selectedCallOutcome: CallOutcome | null }>) {
      state.selectedCallOutcome = payload.selectedCallOutcome;
    },
    loadCallLogNote(state, { payload }: PayloadAction<{ note: CallLogNote | null }>) {
      state.note = payload.note;
    },
    editNote(state, { payload }: PayloadAction<{ note: string }>) {
      const { extractedData = [], createdAt, updatedAt } = state.note ?? {};
      state.note = {
        content: payload.note,
        extractedData,
        createdAt: createdAt ?? Timestamp.now(),
        updatedAt: updatedAt ?? Timestamp.now(),
      };
    },
    editSummary(state, { payload }: PayloadAction<{ summary: string | null }>) {
      state.summary = payload.summary;
    },
    setOriginalSummary(state, { payload }: PayloadAction<{ summary: string | null }>) {
      if (payload.summary !== null) state.originalSummary = payload.summary;
    },
    setShouldIncludeSummary(state, { payload }: PayloadAction<boolean | null | undefined>) {
      state.shouldIncludeSummary = !!payload;
    },
  },
});

export const callLoggingReducer = callLoggingSlice.reducer;
export const {
  setCallLogIdentifier,
  resetCallLoggingStore,
  selectEntitiesInCall,
  loadCallLogEntities,
  setHasChanges,
  clearHasChanges,
  selectCallOutcome,
  loadCallLogNote,
  editNote,
  editSummary,
  setOriginalSummary,
  setShouldIncludeSummary,
} = callLoggingSlice.actions;

type WithCallLogging = { callLogging: CallLoggingState };
export const hasAssociationChanges = ({ callLogging }: WithCallLogging) =>
  callLogging.changedFields.includes('associations');
export const hasSummaryChanges = ({ callLogging }: WithCallLogging) =>
  callLogging.changedFields.includes('summary');
