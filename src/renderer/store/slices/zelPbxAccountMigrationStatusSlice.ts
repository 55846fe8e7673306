/*
 * Holds the two migration states of an account, both null until the first update.
 */
import { createSlice, type PayloadAction } from '@reduxjs/toolkit';

/** Null while the account has never been moved; `COMPLETED` once it has. */
type ZelPbxAccountMigrationStatus = {
  parlonaAccountMigrationStatus: string | null;
  inboxMigrationStatus: string | null;
};

const zelPbxAccountMigrationStatusSlice = createSlice({
  name: 'zel-pbx-account-migration-status',
  initialState: {
    parlonaAccountMigrationStatus: null,
    inboxMigrationStatus: null,
  } as ZelPbxAccountMigrationStatus,
  reducers: {
    // Builds a new state from the two named fields, so nothing else that the payload may carry
    // gets into the store. Both are overwritten together: a null in the payload replaces a status
    // that was there.
    updateZelPbxAccountMigrationStatus: (
      _state,
      { payload }: PayloadAction<ZelPbxAccountMigrationStatus>,
    ) => ({
      parlonaAccountMigrationStatus: payload.parlonaAccountMigrationStatus,
      inboxMigrationStatus: payload.inboxMigrationStatus,
    }),
  },
});

export const zelPbxAccountMigrationStatusReducer = zelPbxAccountMigrationStatusSlice.reducer;
export const { updateZelPbxAccountMigrationStatus } = zelPbxAccountMigrationStatusSlice.actions;
