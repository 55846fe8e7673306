/*
 * Holds two facts about the user, each set on its own. Both are undefined until their first
 * action, which keeps "not known yet" apart from a stored `false` or `null`.
 */
import { createSlice, type PayloadAction } from '@reduxjs/toolkit';

type UserState = { hasMicrosoftPresenceConnector?: boolean; webUserId?: string | null };

const userSlice = createSlice({
  name: 'user',
  initialState: {} as UserState,
  reducers: {
    setMicrosoftPresenceConnector(state, { payload }: PayloadAction<boolean>) {
      state.hasMicrosoftPresenceConnector = payload;
    },
    setWebUserId(state, { payload }: PayloadAction<string | null>) {
      state.webUserId = payload;
    },
  },
});

export const userReducer = userSlice.reducer;
export const { setMicrosoftPresenceConnector, setWebUserId } = userSlice.actions;
