/*
 * Holds the list of phones with two separate times, one for loading the list and one for syncing.
 * Both are epoch milliseconds, and null until the first time.
 */
import { createSlice, type PayloadAction } from '@reduxjs/toolkit';
import type { PhoneDocument } from '@/renderer/data';

/** A SIP phone of the classic PBX; `callerId` in the form with "+". */
export type Phone = Omit<PhoneDocument, 'id'> & { id: string };

type PhonesState = { phones: Phone[]; lastFetched: number | null; lastSynced: number | null };

const phonesSlice = createSlice({
  name: 'phones',
  initialState: { phones: [], lastFetched: null, lastSynced: null } as PhonesState,
  reducers: {
    loadPhones(state, { payload }: PayloadAction<Phone[]>) {
      state.phones = payload;
      state.lastFetched = Date.now();
    },
    // Touches neither the phones nor `lastFetched`.
    setSynced(state) {
      state.lastSynced = Date.now();
    },
  },
});

export const phonesReducer = phonesSlice.reducer;
export const { loadPhones, setSynced } = phonesSlice.actions;
