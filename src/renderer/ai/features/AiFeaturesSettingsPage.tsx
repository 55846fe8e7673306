/*
 * Shows the AI features page: the main features, the beta features offered to this user, and the
 * test pool's checkbox. Rows and checkbox read the same flags and switch them through the one
 * `switchFeature`, so their changes queue up behind each other. A row's settings button opens the
 * feature's detail page. Nothing of this is mounted until the experimental flags have loaded.
 */
import { Fragment } from 'react';
import { k, t, translateWithNodes } from '@/i18n';
import { getWebAddress } from '@/renderer/core/paths';
import { useExperimentalFlags, useSmartAnswersSets } from '@/renderer/store';
import {
  AiBadge,
  Badge,
  Checkbox,
  Divider,
  ExternalTextLink,
  SettingsCard,
  SettingsPageFrame,
  Spinner,
} from '@/renderer/ui';
import { PrivacyPolicyLink } from '../consent/PrivacyPolicyLink';
import { LlmProviderSelect } from '../provider/LlmProviderSelect';
import { AiQuotaBanner } from '../quota/AiQuotaBanner';
import { useAiQuota } from '../quota/useAiQuota';
import { BetaBadge } from '../shared/BetaBadge';
import { AiFeatureRow } from './AiFeatureRow';
import styles from './AiFeatureRow.module.css';
import { type AiFeatureDefinition, aiBetaFeatures, aiMainFeatures } from './aiFeatures';
import { useAiFlags } from './aiFlags';
import { useAiFeatureSwitch } from './useAiFeatureSwitch';
import { useIsFeatureOffered } from './useIsFeatureOffered';

/** Before all flags are known, what is on could look off, and another switch seem the last that needs transcripts. */
export const AiFeaturesSettingsPage = () =>
  useExperimentalFlags().loading ? <Spinner className={styles.loading} /> : <AiFeatures />;

function AiFeatures() {
  const flags = useAiFlags();
  const { sets, setsStatus } = useSmartAnswersSets();
  // `every` is true for an empty list, so having no sets at all counts as having no questions,
  // while a single question in one of several sets makes it false. Waiting for `loaded` keeps the
  // error badge from appearing before the sets are known.
  const hasNoQuestions = setsStatus === 'loaded' && sets.every(({ questions }) => questions.length === 0);
  const quota = useAiQuota('desktop.settings_ai_features');
  const isOffered = useIsFeatureOffered();
  // `busyFlags` holds the switches still waiting or being written, including those whose consent
  // question is open. The row marks them as busy, and a further click on one is ignored until it
  // is done.
  const { busyFlags, switchFeature, openSettings } = useAiFeatureSwitch(flags);

  function renderRow(feature: AiFeatureDefinition) {
    const { flag } = feature;
    // The badge is for a feature that is on but has nothing to answer; while it is off, missing
    // questions are no error.
    const lacksQuestions = flag === 'hasSmartAnswers' && flags.hasSmartAnswers && hasNoQuestions;
    // For the webhook, `flags` holds the user's labs flag and not the account's. That doesn't
    // matter to its row: without `onToggle` it shows no switch and its settings button stays
    // enabled whatever `checked` is.
    return (
      <Fragment key={flag}>
        <AiFeatureRow
          feature={feature}
          checked={!!flags[flag]}
          isBusy={busyFlags.includes(flag)}
          badge={
            aiBetaFeatures.includes(feature) ? (
              <BetaBadge />
            ) : (
              lacksQuestions && <Badge type="error" label={t(k.smartAnswers_not_configured_badge_label)} />
            )
          }
          // The account's webhook is on for as long as it has an address.
          onToggle={flag === 'hasWebhook' ? undefined : (isOn) => switchFeature(flag, isOn)}
          onSettingsClicked={() => openSettings(flag)}
        />
        <Divider />
      </Fragment>
    );
  }

  // The main features are listed unfiltered, since none of them is bound to a role or PBX. The
  // test pool isn't among the features that keep transcripts on, so its checkbox changes its own
  // flag alone and asks for no consent.
  return (
    <>
      <SettingsPageFrame
        title={t(k.settingsAIFeatures_headline_v2)}
        badge={<AiBadge size="medium" />}
        description={t(k.settingsAIFeatures_headline_description_v2)}
        actions={
          <ExternalTextLink to={getWebAddress('aiHelp')}>
            {t(k.aiFeaturesSettings_externalLink_label)}
          </ExternalTextLink>
        }
      >
        {quota && <AiQuotaBanner {...quota} />}
        <SettingsCard title={t(k.settingsAIFeatures_section_features_headline)}>
          {aiMainFeatures.map(renderRow)}
        </SettingsCard>
        <SettingsCard
          title={t(k.settingsAIFeatures_betaFeatures_headline)}
          description={t(k.settingsAiFeatures_settings_beta_features_subheadline_v2)}
        >
          <LlmProviderSelect />
          {aiBetaFeatures.filter(isOffered).map(renderRow)}
        </SettingsCard>
      </SettingsPageFrame>
      <Checkbox
        checked={!!flags.hasTestPool}
        onCheckedChange={(isOn) => switchFeature('hasTestPool', isOn)}
        label={t(k.settingsAiFeatures_settings_test_pool_title)}
        subline={translateWithNodes(
          k.settingsAiFeatures_settings_test_pool_description,
          <PrivacyPolicyLink key="policy" to={getWebAddress('testPoolPrivacy')} />,
        )}
      />
    </>
  );
}
