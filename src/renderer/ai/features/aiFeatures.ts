/*
 * Defines the AI flags and the features shown for them, in three lists: main, beta and labs. A
 * definition is plain data; the pages take texts and order from it, `useIsFeatureOffered` reads
 * its role and PBX limits, and `useAiFeatureSwitch` reads what follows an activation. The file
 * also reports a flag's change to analytics.
 */
import { k, type TranslationEntry } from '@/i18n';
import { amplitudeTrackWithUpdatedUserProps } from '@/renderer/core/analytics';

/**
 * These four are stored apart from the others: `writeAiFlags` picks them out by name and treats
 * the rest as experiments. A flag added here has to be added there too. `hasCallTranscription` has
 * no row of its own, as it follows the other features.
 */
type AiMainFlag = 'hasCallTranscription' | 'hasCallSummary' | 'hasCallHeadline' | 'hasSmartAnswers';
type ExperimentalAiFlag =
  | 'hasTestPool'
  | 'hasCallActionItems'
  | 'hasCallConversationShareStatistics'
  | 'hasCallSmallTalk'
  | 'hasCustomWords';
type LabsAiFlag = 'hasPostCallAnalysis' | 'hasAiProviderPreferenceParlona';
/** `hasWebhook` names two flags: the account's among the beta features, the user's own in the labs. */
export type AiFlag = AiMainFlag | ExperimentalAiFlag | LabsAiFlag | 'hasWebhook';

export type AiFeatureDefinition = {
  flag: AiFlag;
  title: TranslationEntry;
  description: TranslationEntry;
  /** Every feature needs transcripts, which are switched on with it. Summaries have to be on beforehand. */
  needsSummaries?: boolean;
  dependsOnText?: TranslationEntry;
  usesLLM?: boolean;
  /**
   * Puts a settings button on the feature's row; the page behind it needs an editor for the same
   * flag.
   */
  hasSettings?: boolean;
  /**
   * On the AI features page the settings open only after the flags were written, and not if the
   * page has been left meanwhile. That lookup covers the beta list alone.
   */
  openSettingsAfterActivation?: boolean;
  adminOnly?: boolean;
  /** The feature exists on this PBX alone. */
  pbx?: 'zel' | 'classic';
  testAccountOnly?: boolean;
};

/**
 * A feature added to this or the beta list also counts as a user of transcripts: switching it on
 * brings them, and they stay until the last such feature is off. The beta webhook is the
 * exception.
 */
export const aiMainFeatures: AiFeatureDefinition[] = [
  {
    flag: 'hasCallSummary',
    title: k.settingsAIFeatures_features_summary_headline,
    description: k.settingsAIFeatures_features_summary_description,
  },
  {
    flag: 'hasCallHeadline',
    title: k.settingsAIFeatures_features_callHeadline_headline,
    description: k.settingsAIFeatures_features_callHeadline_description,
  },
  {
    flag: 'hasSmartAnswers',
    title: k.settingsAIFeatures_features_smartAnswers_headline,
    description: k.settingsAIFeatures_features_smartAnswers_description,
    hasSettings: true,
  },
];

export const aiBetaFeatures: AiFeatureDefinition[] = [
  {
    flag: 'hasCallActionItems',
    title: k.settingsLabs_settings_call_actionItems_title,
    description: k.settingsLabs_settings_call_actionItems_description,
  },
  {
    flag: 'hasCallConversationShareStatistics',
    title: k.settingsLabs_settings_conversation_share_title,
    description: k.settingsLabs_settings_conversation_share_description,
  },
  {
    flag: 'hasCallSmallTalk',
    title: k.settingsLabs_settings_call_small_talk_title,
    description: k.settingsLabs_settings_call_small_talk_description,
  },
  {
    flag: 'hasCustomWords',
    title: k.settingsLabs_settings_custom_words_title_v2,
    description: k.settingsLabs_settings_custom_words_description,
    hasSettings: true,
    openSettingsAfterActivation: true,
  },
  {
    flag: 'hasWebhook',
    title: k.settingsLabs_settings_webhook_title_v2,
    description: k.settingsLabs_settings_webhook_description,
    hasSettings: true,
    adminOnly: true,
    pbx: 'zel',
  },
];

/**
 * The webhook here and the one among the beta features share a flag but name different PBXs, so an
 * account is offered one of them at most. A lookup by flag therefore has to choose its list first.
 */
export const labsFeatures: AiFeatureDefinition[] = [
  {
    flag: 'hasAiProviderPreferenceParlona',
    title: k.settingsLabs_settings_parlona_llm_title,
    description: k.settingsLabs_settings_parlona_llm_description,
    needsSummaries: true,
    dependsOnText: k.settingsLabs_settings_requiresCallTranscription,
    testAccountOnly: true,
  },
  {
    flag: 'hasPostCallAnalysis',
    title: k.settingsLabs_settings_post_call_analysis_title,
    description: k.settingsLabs_settings_post_call_analysis_description,
    needsSummaries: true,
    dependsOnText: k.settingsLabs_settings_requiresCallTranscription,
    usesLLM: true,
  },
  {
    flag: 'hasWebhook',
    title: k.settingsLabs_settings_webhook_title,
    description: k.settingsLabs_settings_webhook_description,
    dependsOnText: k.settingsLabs_settings_activatesCallTranscription,
    hasSettings: true,
    openSettingsAfterActivation: true,
    adminOnly: true,
    pbx: 'classic',
  },
];

/**
 * Takes one flag per call. Switching on summaries while transcripts are off changes two flags, so
 * `useAiFeatureSwitch` calls this twice, once the write has succeeded.
 */
export const trackAiFeatureState = (flag: string, enabled: boolean) =>
  amplitudeTrackWithUpdatedUserProps(
    { name: 'AI Feature State Changed', properties: { feature_name: flag, enabled } },
    { ai_features_enabled: [flag] },
    enabled,
  );
