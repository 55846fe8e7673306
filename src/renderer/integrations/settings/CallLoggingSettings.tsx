/*
 * Draws the two blocks of check boxes that decide what a logged call carries into a CRM: the kinds
 * of record it is attached to, and whether the AI's summary goes along with the note. Neither
 * block keeps state or saves anything. The caller passes the current value in, and a click hands
 * the new value back through onChange.
 */
import { getInterfaceLanguage, k, type TranslationEntry, t } from '@/i18n';
import { getEntityTypeLabel } from '@/renderer/core/crm/getEntityTypeLabel';
import type { IntegrationEntityType, SupportedIntegration } from '@/renderer/data';
import { toggleListValue } from '@/renderer/store';
import { Checkbox, InlineBanner, NotificationTone, SettingsSection } from '@/renderer/ui';
import styles from './CallLoggingSettings.module.css';

/**
 * A type without an entry gets no subline, because the lookup gives undefined and t isn't called.
 */
const SUBLINES: Partial<Record<IntegrationEntityType, TranslationEntry>> = {
  deals: k.settingsIntegrations_dealsSubText,
  tickets: k.settingsIntegrations_ticketsSubText,
};

type DefaultEntityTypesSettingProps = {
  integration: SupportedIntegration;
  chosen: IntegrationEntityType[];
  onChange: (chosen: IntegrationEntityType[]) => void;
  disabled?: boolean;
  /**
   * Shows the banner only while chosen is empty as well.
   */
  showDefaultEntitiesWarning?: boolean;
};

/** The kinds of record that a call log is attached to without the user picking them. */
export function DefaultEntityTypesSetting({
  integration,
  chosen,
  onChange,
  disabled,
  showDefaultEntitiesWarning,
}: DefaultEntityTypesSettingProps) {
  // Contacts lead, and the rest follow by label in the interface language. With a = 'deals' and b
  // = 'contacts' the first term is 1 - 0 = 1, so contacts move ahead; between two other types it
  // is 0 and the labels decide. toSorted works on a copy, so the integration's own list keeps its
  // order.
  const types = (integration.callLoggingEntityTypes ?? []).toSorted(
    (a, b) =>
      Number(b === 'contacts') - Number(a === 'contacts') ||
      getEntityTypeLabel(a).localeCompare(getEntityTypeLabel(b), getInterfaceLanguage()),
  );
  return (
    <SettingsSection title={t(k.settingsIntegrations_defaultEntities_headline)} className={styles.boxes}>
      {types.map((type) => (
        <Checkbox
          key={type}
          label={getEntityTypeLabel(type)}
          subline={SUBLINES[type] && t(SUBLINES[type])}
          checked={chosen.includes(type)}
          disabled={disabled}
          onCheckedChange={(isOn) => onChange(toggleListValue(chosen, type, isOn))}
        />
      ))}
      {showDefaultEntitiesWarning && chosen.length === 0 && (
        <InlineBanner
          tone={NotificationTone.WARNING}
          message={t(k.settingsIntegrations_noDefaultEntitiesWarningMessage)}
        />
      )}
    </SettingsSection>
  );
}

type SummaryAutoPushSettingProps = {
  /**
   * Becomes part of both element ids, so two blocks on one page need different names.
   */
  integrationName: string;
  isEnabled: boolean;
  /**
   * When false, a line about activation is added under the summary's box, which can still be
   * ticked.
   */
  hasCallSummary: boolean;
  /**
   * Called for the summary alone. The note's box is fixed: ticked, disabled and with an empty
   * handler.
   */
  onChange: (isEnabled: boolean) => void;
  disabled?: boolean;
};

/** Whether the AI's summary goes into the CRM with the note. */
export const SummaryAutoPushSetting = ({
  integrationName,
  isEnabled,
  hasCallSummary,
  onChange,
  disabled,
}: SummaryAutoPushSettingProps) => (
  <SettingsSection title={t(k.settingsIntegrations_integration_headline)} className={styles.boxes}>
    <Checkbox
      id={`autoPush_${integrationName}_note`}
      label={`${t(k.global_note_headline)} (${t(k.settingsIntegrations_autoPushSummary_note_hint)})`}
      checked
      disabled
      onCheckedChange={() => {}}
    />
    <Checkbox
      id={`autoPush_${integrationName}_summary`}
      label={t(k.settingsIntegrations_autoPushSummary_label)}
      subline={!hasCallSummary && t(k.settingsIntegrations_autoPushSummary_activationDescription)}
      checked={isEnabled}
      disabled={disabled}
      onCheckedChange={onChange}
    />
  </SettingsSection>
);
