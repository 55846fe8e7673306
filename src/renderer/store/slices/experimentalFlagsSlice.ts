import { createSlice, type PayloadAction } from '@reduxjs/toolkit';
import type { ExperimentalFlagsDocument } from '@/renderer/data';
import { fillFlags, pickFlags } from './flags';

const FLAGS = [
  'hasTestPool',
  'hasCallTopicsAnalysis',
  'hasCallbackListWidget',
  'hasTranscriptEmbeddingsSearch',
  'hasCallActionItems',
  'hasCallConversationShareStatistics',
  'hasCallSmallTalk',
  'hasCustomWords',
  'hasAiProviderPreferenceMistral',
  'hasWebhook',
  'hasPostCallAnalysis',
  'hasAiProviderPreferenceParlona',
] as const satisfies (keyof ExperimentalFlagsDocument)[];

type ExperimentalFlagsState = Record<(typeof FLAGS)[number], boolean>;

const experimentalFlagsSlice = createSlice({
  name: 'experimental-flags',
  initialState: fillFlags(FLAGS, false) as ExperimentalFlagsState,
  reducers: {
    updateExperimentalFlags: (_state, { payload }: PayloadAction<ExperimentalFlagsDocument>) =>
      pickFlags(FLAGS, payload),
  },
});

export const experimentalFlagsReducer = experimentalFlagsSlice.reducer;
export const { updateExperimentalFlags } = experimentalFlagsSlice.actions;
