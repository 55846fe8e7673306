/*
 * Holds the account's feature flags, which decide among other things whether the zel or the
 * classic PBX applies. Each update replaces the whole state with the flags picked from the new
 * document.
 */
import { createSlice, type PayloadAction } from '@reduxjs/toolkit';
import { type AccountFeatureFlagsDocument, AccountFeatureFlagsDocumentSchema } from '@/renderer/data';
import { pickFlags } from './flags';

/**
 * Taken from the schema, so a flag added there is picked without a change here.
 */
const FLAGS = AccountFeatureFlagsDocumentSchema.keyof().options;

/** Null until the first document; kept across restarts, so that a change meanwhile is noticed. */
type AccountFeatureFlagsState = {
  /**
   * Checks for truthiness, as in `getWebuserStatus`, treat null like the classic PBX.
   */
  hasZelPbx: boolean | null;
  hasAiDisabled: boolean | null;
  hasAiProviderPreferenceMistral?: boolean;
  hasWebhook: boolean | null;
};

const accountFeatureFlagsSlice = createSlice({
  name: 'account-feature-flags',
  initialState: { hasZelPbx: null, hasAiDisabled: null, hasWebhook: null } as AccountFeatureFlagsState,
  reducers: {
    updateAccountFeatureFlags: (_state, { payload }: PayloadAction<AccountFeatureFlagsDocument>) =>
      pickFlags(FLAGS, payload),
  },
});

export const accountFeatureFlagsReducer = accountFeatureFlagsSlice.reducer;
export const { updateAccountFeatureFlags } = accountFeatureFlagsSlice.actions;
