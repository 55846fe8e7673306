/*
 * Keeps the smart answers questions that were delivered last. An update replaces the whole list,
 * so a question missing from the payload is gone.
 */
import { createSlice, type PayloadAction } from '@reduxjs/toolkit';
import type { SmartAnswersQuestion } from '@/renderer/data';

const smartAnswersSlice = createSlice({
  name: 'smart-answers',
  initialState: { questions: [] as SmartAnswersQuestion[] },
  reducers: {
    updateSmartAnswers(state, { payload }: PayloadAction<SmartAnswersQuestion[]>) {
      state.questions = payload;
    },
  },
});

export const smartAnswersReducer = smartAnswersSlice.reducer;
export const { updateSmartAnswers } = smartAnswersSlice.actions;
