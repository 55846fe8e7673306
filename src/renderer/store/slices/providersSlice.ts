/*
 * Holds the list of providers, empty at first. A load replaces the whole list, so the payload must
 * be complete.
 */
import { createSlice, type PayloadAction } from '@reduxjs/toolkit';
import type { ProviderDocument } from '@/renderer/data';

/** A preset for SIP phones. */
type Provider = ProviderDocument & { id: string };

const providersSlice = createSlice({
  name: 'provider',
  initialState: { providers: [] as Provider[] },
  reducers: {
    loadProviders(state, { payload }: PayloadAction<Provider[]>) {
      state.providers = payload;
    },
  },
});

export const providersReducer = providersSlice.reducer;
export const { loadProviders } = providersSlice.actions;
