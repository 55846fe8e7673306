import { createSlice, type PayloadAction } from '@reduxjs/toolkit';
import type { AccountSettingsDocument, CustomWord } from '@/renderer/data';

type AccountSettingsState = {
  /** Words that the transcription should know. */
  customWords: CustomWord[];
  status: 'loading' | 'loaded' | 'failed';
};

const accountSettingsSlice = createSlice({
  name: 'account-settings',
  initialState: { customWords: [], status: 'loading' } as AccountSettingsState,
  reducers: {
    updateAccountSettings: (
      _state,
      { payload }: PayloadAction<AccountSettingsDocument & { id?: string }>,
    ): AccountSettingsState => ({ customWords: payload.customWords ?? [], status: 'loaded' }),
    failAccountSettings(state) {
      state.status = 'failed';
    },
  },
});

export const accountSettingsReducer = accountSettingsSlice.reducer;
export const { failAccountSettings, updateAccountSettings } = accountSettingsSlice.actions;
