/*
 * Renders the pages below the AI features page: one for a single feature's settings and one for a
 * single set of smart answers. Both take the feature from the route's flag and go back to the AI
 * features page if it is unknown. A known feature gets at least a back link, and its editor if
 * there is one to show.
 */
import type { ComponentType } from 'react';
import { useParams } from 'react-router';
import { k, type TranslationEntry, t } from '@/i18n';
import { BackLink, NavigateOnMount, SettingsPageFrame, useSearchParams } from '@/renderer/ui';
import { CustomWordsEditor } from '../dictionary/CustomWordsEditor';
import { Paragraphs } from '../shared/Paragraphs';
import { useSettingsPath } from '../shared/useSettingsPath';
import { SmartAnswersOverview } from '../smartAnswers/SmartAnswersOverview';
import { SmartAnswersSetEditor } from '../smartAnswers/SmartAnswersSetEditor';
import { AiWebhookUrlField } from '../webhooks/AiWebhookUrlField';
import { type AiFlag, aiBetaFeatures, aiMainFeatures } from './aiFeatures';
import { useIsFeatureOffered } from './useIsFeatureOffered';

/**
 * A feature without an entry here has no settings to show, so its `hasSettings` in the definitions
 * should agree with this table.
 */
const EDITORS: Partial<Record<AiFlag, { description: TranslationEntry; Editor: ComponentType }>> = {
  hasSmartAnswers: {
    description: k.aiFeatures_smartAnswers_settings_overview_description,
    Editor: SmartAnswersOverview,
  },
  hasCustomWords: {
    description: k.settingsAIFeatures_detail_custom_words_settings_description,
    Editor: CustomWordsEditor,
  },
  hasWebhook: {
    description: k.settingsAIFeatures_detail_webhook_settings_description,
    Editor: AiWebhookUrlField,
  },
};

/**
 * The labs list is left out on purpose of the lookup's result: `hasWebhook` yields the beta
 * definition with its own PBX, and a flag known only to the labs yields undefined.
 */
function useRouteFeature() {
  const { flag } = useParams();
  return [...aiBetaFeatures, ...aiMainFeatures].find((feature) => feature.flag === flag);
}

/** The settings of one feature. */
export function AiFeatureDetailPage() {
  const feature = useRouteFeature();
  const isOffered = useIsFeatureOffered();
  const featuresPath = useSettingsPath('ai-features');
  if (!feature) return <NavigateOnMount to={featuresPath} replace />;
  // Falsy both for a feature the user isn't offered and for one without an editor, such as
  // `hasCallSummary`; either way only the back link remains.
  const page = isOffered(feature) && EDITORS[feature.flag];
  return (
    <>
      <Back to={featuresPath} />
      {page && (
        <SettingsPageFrame title={t(feature.title)} description={<Paragraphs text={t(page.description)} />}>
          <page.Editor />
        </SettingsPageFrame>
      )}
    </>
  );
}

export function SmartAnswersSetDetailPage() {
  const feature = useRouteFeature();
  const { id } = useParams();
  const hasWizard = useSearchParams().get('wizard') === 'true';
  const featuresPath = useSettingsPath('ai-features');
  if (!feature || !id) return <NavigateOnMount to={featuresPath} replace />;
  // The key gives each set a fresh editor, so local state of one set isn't carried over when the
  // route changes to another.
  return (
    <>
      <Back to={`${featuresPath}/${feature.flag}`} />
      {feature.flag === 'hasSmartAnswers' && (
        <SmartAnswersSetEditor key={id} setId={id} hasWizard={hasWizard} />
      )}
    </>
  );
}

const Back = ({ to }: { to: string }) => (
  <BackLink id="settings-ai-features-detail-back-button" to={to} text={t(k.global_button_back_label)} />
);
