/*
 * Holds the app's SIP extension and the time at which it was last set. Null is a valid result too:
 * with `lastFetched` set it means that there is no extension, without it that nothing has arrived
 * yet.
 */
import { createSlice, type PayloadAction } from '@reduxjs/toolkit';

/** Holds a SIP password: lives in memory only and is never logged or shown. */
export type AppExtension = {
  id: string;
  username: string;
  password: string;
  sipServer: string;
  sipServerWebsocketUrl: string;
};

type ExtensionsState = { appExtension: AppExtension | null; lastFetched: number | null };

const extensionsSlice = createSlice({
  name: 'extensions',
  initialState: { appExtension: null, lastFetched: null } as ExtensionsState,
  reducers: {
    setExtension(state, { payload }: PayloadAction<AppExtension | null>) {
      state.appExtension = payload;
      // Stamped for null as well, which tells the two cases apart.
      state.lastFetched = Date.now();
    },
  },
});

export const extensionsReducer = extensionsSlice.reducer;
export const { setExtension } = extensionsSlice.actions;
