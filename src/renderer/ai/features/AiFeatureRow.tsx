/*
 * Shows one AI feature as a row with title, badge, description and, if the feature has settings, a
 * button that opens them. The row holds no state: the parent passes in whether the feature is on
 * and gets the clicks back.
 */
import { type ReactNode, useId } from 'react';
import { k, t } from '@/i18n';
import { Icons } from '@/renderer/assets/icons';
import { Button, ButtonSize, Switch } from '@/renderer/ui';
import styles from './AiFeatureRow.module.css';
import type { AiFeatureDefinition } from './aiFeatures';

type AiFeatureRowProps = {
  feature: AiFeatureDefinition;
  checked: boolean;
  isBusy: boolean;
  badge: ReactNode;
  /** Without it the row has no switch. */
  onToggle?: (isOn: boolean) => void;
  onSettingsClicked: () => void;
};

export function AiFeatureRow({
  feature,
  checked,
  isBusy,
  badge,
  onToggle,
  onSettingsClicked,
}: AiFeatureRowProps) {
  // The settings buttons of all rows have the same label, so each is described by its feature's
  // title. The id sits on the inner span to keep the badge out of that description.
  const titleId = useId();
  const description = t(feature.description);
  const title = (
    <span className={styles.title}>
      <span id={titleId}>{t(feature.title)}</span> {badge}
    </span>
  );
  return (
    <div className={styles.row}>
      {onToggle ? (
        <Switch
          label={title}
          subline={description}
          checked={checked}
          aria-busy={isBusy}
          onChange={onToggle}
        />
      ) : (
        <div>
          {title}
          <p className={styles.description}>{description}</p>
        </div>
      )}
      {feature.hasSettings && (
        <Button
          buttonSize={ButtonSize.MICRO}
          aria-describedby={titleId}
          disabled={!!onToggle && !checked}
          onClick={onSettingsClicked}
        >
          <Icons.Edit size={16} />
          {t(k.settingsAIFeatures_smartAnswers_configure_button_label)}
        </Button>
      )}
    </div>
  );
}
