import { createSlice, type PayloadAction } from '@reduxjs/toolkit';
import type { FeatureFlagsDocument } from '@/renderer/data';
import { fillFlags, pickFlags } from './flags';

const FLAGS = [
  'isPremium',
  'isTestAccount',
  'hasIntegrationsPreviewEnabled',
  'isExperimental',
  'hasDevTelephony',
  'hasIntegrationEntityCallLogging',
  'hasContactStreaming',
  'hasTulvoTelephony',
  'hasAssistant',
  'useSipClient',
  'hasCallHeadline',
  'hasSmartAnswers',
  'isTestPoolCandidate',
] as const satisfies (keyof FeatureFlagsDocument)[];

/** Every flag is null until the document has arrived. */
type FeatureFlagsState = Record<(typeof FLAGS)[number], boolean | null> & { loading: boolean };

const featureFlagsSlice = createSlice({
  name: 'feature-flags',
  initialState: { ...fillFlags(FLAGS, null), loading: true } as FeatureFlagsState,
  reducers: {
    updateFeatureFlags: (_state, { payload }: PayloadAction<FeatureFlagsDocument>) => ({
      ...pickFlags(FLAGS, payload),
      loading: false,
    }),
  },
});

export const featureFlagsReducer = featureFlagsSlice.reducer;
export const { updateFeatureFlags } = featureFlagsSlice.actions;
