/*
 * Renders one labs feature as a list item: its texts, an optional settings button and the on/off
 * switch. The row keeps no state. The switch and the button report through two callbacks, and the
 * result comes back from the parent as `checked`.
 */
import clsx from 'clsx';
import { useId } from 'react';
import { t } from '@/i18n';
import { Icons } from '@/renderer/assets/icons';
import { ButtonSize, ButtonType, IconButton, Switch } from '@/renderer/ui';
import type { AiFeatureDefinition } from '../features/aiFeatures';
import { LLM_PROVIDERS, useLlmProvider } from '../provider/llmProviders';
import { Paragraphs } from '../shared/Paragraphs';
import styles from './LabsFeatureRow.module.css';

type LabsFeatureRowProps = {
  feature: AiFeatureDefinition;
  checked: boolean;
  disabled: boolean;
  isTestAccount: boolean;
  onChange: (isOn: boolean) => void;
  /**
   * Reachable just while the feature is on: the button is disabled by `!checked`, whatever
   * `disabled` says about the switch.
   */
  onSettingsClick: () => void;
};

export function LabsFeatureRow({
  feature,
  checked,
  disabled,
  isTestAccount,
  onChange,
  onSettingsClick,
}: LabsFeatureRowProps) {
  // Ties the switch to the heading, which serves as its accessible name.
  const titleId = useId();
  const title = t(feature.title);
  // Both conditions are needed. An ordinary user can still see a test feature that is already on,
  // and for them the row stays unmarked.
  const isMarked = feature.testAccountOnly && isTestAccount;
  return (
    <li className={clsx(styles.row, isMarked && styles.striped)}>
      <div className={styles.texts}>
        <div className={styles.titleLine}>
          <h3 id={titleId}>{title}</h3>
          {feature.usesLLM && <LlmProviderLogo />}
        </div>
        {isMarked && <p className={styles.testTag}>Test-Account only</p>}
        <Paragraphs text={t(feature.description)} />
        {feature.dependsOnText && <p className={styles.dependency}>{t(feature.dependsOnText)}</p>}
      </div>
      <div className={styles.actions}>
        {feature.hasSettings && (
          <IconButton
            icon={<Icons.Edit size={16} />}
            ariaLabel={`${title}-settings`}
            tooltip={false}
            buttonType={ButtonType.QUIET}
            buttonSize={ButtonSize.MICRO}
            disabled={!checked}
            onClick={onSettingsClick}
          />
        )}
        <Switch aria-labelledby={titleId} checked={checked} disabled={disabled} onChange={onChange} />
      </div>
    </li>
  );
}

/**
 * A component of its own, so that the provider hook runs just for rows with `usesLLM`. Inside the
 * row it couldn't be called conditionally.
 */
function LlmProviderLogo() {
  const { Icon, name } = LLM_PROVIDERS[useLlmProvider()];
  return (
    <span className={styles.provider}>
      <Icon />
      {name}
    </span>
  );
}
