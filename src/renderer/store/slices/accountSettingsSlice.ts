import { createSlice, type PayloadAction } from '@reduxjs/toolkit';
import type { AccountSettingsDocument, CustomWord } from '@/renderer/data';

const accountSettingsSlice = createSlice({
  name: 'account-settings',
  /** Words that the transcription should know. */
  initialState: { customWords: [] as CustomWord[] },
  reducers: {
    updateAccountSettings: (
      _state,
      { payload }: PayloadAction<AccountSettingsDocument & { id?: string }>,
    ) => ({
      customWords: payload.customWords ?? [],
    }),
  },
});

export const accountSettingsReducer = accountSettingsSlice.reducer;
export const { updateAccountSettings } = accountSettingsSlice.actions;
