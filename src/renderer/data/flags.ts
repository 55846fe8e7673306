/*
 * Schemas for three documents of boolean flags, each built by one helper from a plain list of
 * names. A flag may be missing, so an empty document is valid and an unset flag reads as undefined
 * and not false. Keys that aren't listed are stripped from the result, and a null or a text in
 * place of a boolean fails the parse.
 */
import { z } from 'zod';

const flag = z.boolean().optional();
/**
 * Object.fromEntries forgets the exact keys, so the cast restores them: flags('isPremium') is
 * typed as an object with just isPremium.
 */
const flags = <const T extends string>(...names: T[]) =>
  z.object(Object.fromEntries(names.map((name) => [name, flag])) as Record<T, typeof flag>);

/** `FeatureFlags/{uid}` */
export const FeatureFlagsDocumentSchema = flags(
  'isTestAccount',
  'isPremium',
  'hasDevTelephony',
  'hasIntegrationsPreviewEnabled',
  'isExperimental',
  'hasIntegrationEntityCallLogging',
  'hasContactStreaming',
  'hasTulvoTelephony',
  'hasAssistant',
  'useSipClient',
  'hasCallHeadline',
  'hasSmartAnswers',
  'isTestPoolCandidate',
);
export type FeatureFlagsDocument = z.output<typeof FeatureFlagsDocumentSchema>;

/** `AccountFeatureFlags/{accountId}` */
export const AccountFeatureFlagsDocumentSchema = flags(
  'hasZelPbx',
  'hasAiDisabled',
  'hasAiProviderPreferenceMistral',
  'hasWebhook',
);
export type AccountFeatureFlagsDocument = z.output<typeof AccountFeatureFlagsDocumentSchema>;

/** `ExperimentalFlags/{uid}` */
export const ExperimentalFlagsDocumentSchema = flags(
  'hasTestPool',
  'hasCallSentimentAnalysis',
  'hasCallTopicsAnalysis',
  'hasCallbackList',
  'hasCallbackListWidget',
  'hasTranscriptEmbeddingsSearch',
  'hasCallActionItems',
  'hasCallConversationShareStatistics',
  'hasCallSmallTalk',
  'hasCallHeadline',
  'hasSmartAnswers',
  'hasCustomWords',
  'hasAiProviderPreferenceMistral',
  'hasWebhook',
  'hasPostCallAnalysis',
  'hasPopoutCallWindow',
  'hasAiProviderPreferenceParlona',
);
export type ExperimentalFlagsDocument = z.output<typeof ExperimentalFlagsDocumentSchema>;
