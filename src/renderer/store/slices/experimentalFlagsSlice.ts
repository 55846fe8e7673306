import { createSlice, type PayloadAction } from '@reduxjs/toolkit';
import { type ExperimentalFlagsDocument, ExperimentalFlagsDocumentSchema } from '@/renderer/data';
import { fillFlags, pickFlags } from './flags';

/** All flags of the document but those that the app doesn't read from there. */
const FLAGS = ExperimentalFlagsDocumentSchema.keyof().exclude([
  'hasCallSentimentAnalysis',
  'hasCallbackList',
  'hasCallHeadline',
  'hasSmartAnswers',
  'hasPopoutCallWindow',
]).options;

type ExperimentalFlagsState = Record<(typeof FLAGS)[number], boolean> & {
  /** Until it is known what the document says, and whether there is one. */
  loading: boolean;
};

const experimentalFlagsSlice = createSlice({
  name: 'experimental-flags',
  initialState: { ...fillFlags(FLAGS, false), loading: true } as ExperimentalFlagsState,
  reducers: {
    updateExperimentalFlags: (_state, { payload }: PayloadAction<ExperimentalFlagsDocument>) => ({
      ...pickFlags(FLAGS, payload),
      loading: false,
    }),
    /** There is no other document: the flags stay as they are. */
    confirmExperimentalFlags(state) {
      state.loading = false;
    },
  },
});

export const experimentalFlagsReducer = experimentalFlagsSlice.reducer;
export const { updateExperimentalFlags, confirmExperimentalFlags } = experimentalFlagsSlice.actions;
