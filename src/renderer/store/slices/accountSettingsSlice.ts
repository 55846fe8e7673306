/*
 * Keeps the account's custom words and how far loading them has come. A load starts as 'loading'
 * and ends in either 'loaded' or 'failed'; a retry returns it to 'loading' and raises a counter
 * that outlives later updates.
 */
import { createSlice, type PayloadAction } from '@reduxjs/toolkit';
import type { AccountSettingsDocument, CustomWord } from '@/renderer/data';

type AccountSettingsState = {
  /** Words that the transcription should know. */
  customWords: CustomWord[];
  status: 'loading' | 'loaded' | 'failed';
  /** Each retry has the session start the failed listener anew, at once. */
  retries: number;
};

const accountSettingsSlice = createSlice({
  name: 'account-settings',
  initialState: { customWords: [], status: 'loading', retries: 0 } as AccountSettingsState,
  reducers: {
    // Returns a whole new state, so `retries` has to be carried over by hand. Other payload
    // fields, `id` among them, are dropped.
    updateAccountSettings: (
      { retries },
      { payload }: PayloadAction<AccountSettingsDocument & { id?: string }>,
    ): AccountSettingsState => ({ customWords: payload.customWords ?? [], status: 'loaded', retries }),
    failAccountSettings(state) {
      state.status = 'failed';
    },
    retryAccountSettings(state) {
      state.status = 'loading';
      // The words loaded earlier stay in place during a retry.
      state.retries += 1;
    },
  },
});

export const accountSettingsReducer = accountSettingsSlice.reducer;
export const { failAccountSettings, retryAccountSettings, updateAccountSettings } =
  accountSettingsSlice.actions;
