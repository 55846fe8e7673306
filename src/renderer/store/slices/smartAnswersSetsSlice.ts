/*
 * Holds the smart answers sets and the channel settings, each replaced whole by its own update.
 * The status follows the sets alone: it starts as `loading`, and a delivery, a failure or a retry
 * moves it, while a channel update leaves it as it is.
 */
import { createSlice, type PayloadAction } from '@reduxjs/toolkit';
import type { SmartAnswersChannelConfig, SmartAnswersSet } from '@/renderer/data';

type SmartAnswersSetsState = {
  sets: SmartAnswersSet[];
  setsStatus: 'loading' | 'loaded' | 'failed';
  /** Each retry has the session start the failed listener anew, at once. */
  setsRetries: number;
  channels: SmartAnswersChannelConfig[];
};

const smartAnswersSetsSlice = createSlice({
  name: 'smart-answers-sets',
  initialState: { sets: [], setsStatus: 'loading', setsRetries: 0, channels: [] } as SmartAnswersSetsState,
  reducers: {
    updateSmartAnswersSets(state, { payload }: PayloadAction<SmartAnswersSet[]>) {
      state.sets = payload;
      state.setsStatus = 'loaded';
    },
    failSmartAnswersSets(state) {
      // The sets from before stay, so a failure after a delivery leaves a filled list with the
      // status `failed`.
      state.setsStatus = 'failed';
    },
    retrySmartAnswersSets(state) {
      state.setsStatus = 'loading';
      // The count differs after every retry, where the status alone would look the same after two
      // in a row.
      state.setsRetries += 1;
    },
    updateSmartAnswersChannels(state, { payload }: PayloadAction<SmartAnswersChannelConfig[]>) {
      state.channels = payload;
    },
  },
});

export const smartAnswersSetsReducer = smartAnswersSetsSlice.reducer;
export const {
  failSmartAnswersSets,
  retrySmartAnswersSets,
  updateSmartAnswersSets,
  updateSmartAnswersChannels,
} = smartAnswersSetsSlice.actions;
