/*
 * Keeps the list of surveys. Each load replaces the list instead of adding to it, so an empty
 * payload empties it.
 */
import { createSlice, type PayloadAction } from '@reduxjs/toolkit';
import type { SurveyDocument } from '@/renderer/data';

const surveysSlice = createSlice({
  name: 'surveys',
  initialState: { surveys: [] as SurveyDocument[] },
  reducers: {
    loadSurveys(state, { payload }: PayloadAction<SurveyDocument[]>) {
      state.surveys = payload;
    },
  },
});

export const surveysReducer = surveysSlice.reducer;
export const { loadSurveys } = surveysSlice.actions;
