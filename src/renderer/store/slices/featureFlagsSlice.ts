/*
 * Holds the account of feature flags, with their names taken from the document's schema. Each
 * update replaces the whole state, so a flag that was on and is absent from the new document goes
 * off.
 */
import { createSlice, type PayloadAction } from '@reduxjs/toolkit';
import { type FeatureFlagsDocument, FeatureFlagsDocumentSchema } from '@/renderer/data';
import { fillFlags, pickFlags } from './flags';

/**
 * A flag added to the schema gets its place in the state from here.
 */
const FLAGS = FeatureFlagsDocumentSchema.keyof().options;

/** Every flag is null until the document has arrived. */
type FeatureFlagsState = Record<keyof FeatureFlagsDocument, boolean | null> & { loading: boolean };

const featureFlagsSlice = createSlice({
  name: 'feature-flags',
  initialState: { ...fillFlags(FLAGS, null), loading: true } as FeatureFlagsState,
  reducers: {
    // After this no flag is null: whatever isn't exactly true becomes false.
    updateFeatureFlags: (_state, { payload }: PayloadAction<FeatureFlagsDocument>) => ({
      ...pickFlags(FLAGS, payload),
      loading: false,
    }),
  },
});

export const featureFlagsReducer = featureFlagsSlice.reducer;
export const { updateFeatureFlags } = featureFlagsSlice.actions;
