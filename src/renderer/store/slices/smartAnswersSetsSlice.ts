import { createSlice, type PayloadAction } from '@reduxjs/toolkit';
import type { SmartAnswersChannelConfig, SmartAnswersSet } from '@/renderer/data';

export type SmartAnswersSetsState = { sets: SmartAnswersSet[]; channels: SmartAnswersChannelConfig[] };

const smartAnswersSetsSlice = createSlice({
  name: 'smart-answers-sets',
  initialState: { sets: [], channels: [] } as SmartAnswersSetsState,
  reducers: {
    updateSmartAnswersSets(state, { payload }: PayloadAction<SmartAnswersSet[]>) {
      state.sets = payload;
    },
    updateSmartAnswersChannels(state, { payload }: PayloadAction<SmartAnswersChannelConfig[]>) {
      state.channels = payload;
    },
  },
});

export const smartAnswersSetsReducer = smartAnswersSetsSlice.reducer;
export const { updateSmartAnswersSets, updateSmartAnswersChannels } = smartAnswersSetsSlice.actions;
