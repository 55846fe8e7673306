/*
 * Lets the user choose how contact names are written and by which name they are sorted. Both
 * settings share one path: the platform's setting is handed the restart confirmation and a
 * function that saves the field to the user, and the choice is tracked only once it is saved. A
 * hint about integrations that know full names only is added where the last name comes first.
 */
import { k, t } from '@/i18n';
import { amplitudeTrack, amplitudeUpdateUserProperty } from '@/renderer/core/analytics';
import { PlatformBridge } from '@/renderer/core/platform';
import { withWriteLimit } from '@/renderer/core/withWriteLimit';
import type { UserDocument } from '@/renderer/data';
import {
  getFullNameOnlyIntegrationNames,
  updateUser,
  useCurrentUser,
  useIntegrationsState,
} from '@/renderer/store';
import {
  NotificationTone,
  RadioCard,
  RadioGroup,
  RadioGroupItem,
  SettingsSection,
  useSnackbar,
  useTheme,
} from '@/renderer/ui';
import styles from './NameSettings.module.css';
import { useConfirmRestart } from './useConfirmRestart';

export function ContactNameFormatSetting() {
  // Users without a stored format see the first name first, and that card is marked.
  const format = useCurrentUser().contactNameFormat ?? 'FIRST_NAME_LAST_NAME';
  // Part of the image's file name: in the dark theme the first card loads
  // "FirstName-LastName-Dark.svg". The spelling has to match the files.
  const shade = useTheme() === 'dark' ? 'Dark' : 'Light';
  const hint = useFullNameHint();
  const choose = useNameChoice('contactNameFormat', (chosen) => {
    amplitudeUpdateUserProperty('contact_name_format', chosen);
    amplitudeTrack({ name: 'Contact Name Format Changed', properties: { contact_name_format: chosen } });
  });
  // The hint appears only while the last name leads, as the first name's order doesn't depend on
  // telling the two apart.
  return (
    <SettingsSection
      title={t(k.settingsPreferences_section_heading_nameFormat)}
      description={format === 'LAST_NAME_FIRST_NAME' && hint}
    >
      <RadioGroup
        value={format}
        onValueChange={choose}
        ariaLabel={t(k.settings_buttongroup_nameFormat_system_label)}
      >
        <RadioCard
          value="FIRST_NAME_LAST_NAME"
          label={t(k.settings_radioCard_firstName_lastName_label)}
          image={`./images/name-format/FirstName-LastName-${shade}.svg`}
          size="medium"
        />
        <RadioCard
          value="LAST_NAME_FIRST_NAME"
          label={t(k.settings_radioCard_lastName_firstName_label)}
          image={`./images/name-format/LastName-FirstName-${shade}.svg`}
          size="medium"
        />
      </RadioGroup>
    </SettingsSection>
  );
}

/**
 * Works like the name format, but with its own field: a user can show the first name first and
 * still sort by last name.
 */
export function SortContactsBySetting() {
  const order = useCurrentUser().sortContactsBy ?? 'FIRST_NAME';
  const hint = useFullNameHint();
  // Runs after a successful save, so a failed or declined choice never reaches the analytics.
  const choose = useNameChoice('sortContactsBy', (chosen) => {
    amplitudeUpdateUserProperty('sort_contacts_by', chosen);
    amplitudeTrack({ name: 'Sort Contacts By Changed', properties: { sort_contacts_by: chosen } });
  });
  const title = t(k.settingsPreferences_section_heading_sortBy);
  return (
    <SettingsSection title={title} description={order === 'LAST_NAME' && hint}>
      <RadioGroup value={order} onValueChange={choose} ariaLabel={title} className={styles.orders}>
        <RadioGroupItem value="FIRST_NAME" label={t(k.settings_radioItem_firstName_label)} />
        <RadioGroupItem value="LAST_NAME" label={t(k.settings_radioItem_lastName_label)} />
      </RadioGroup>
    </SettingsSection>
  );
}

/** Asks, saves the field and restarts. A failed save is told, and nothing restarts. */
function useNameChoice<Field extends 'contactNameFormat' | 'sortContactsBy'>(
  field: Field,
  track: (chosen: NonNullable<UserDocument[Field]>) => void,
) {
  const { id } = useCurrentUser();
  const confirmRestart = useConfirmRestart();
  const { showSnackbar } = useSnackbar();
  // The type of the value follows from the field, so a sort order can't be saved as a name format.
  return (chosen: NonNullable<UserDocument[Field]>) =>
    PlatformBridge.settings[field].setSetting(confirmRestart, async () => {
      // The error is shown and then thrown again. Without the throw the catch would turn the
      // failure into a success: the choice would be tracked, and the caller would take it as
      // saved.
      await withWriteLimit(() => updateUser(id, { [field]: chosen })).catch((error) => {
        showSnackbar(t(k.global_notification_errorSomethingWentWrong), NotificationTone.CRITICAL);
        throw error;
      });
      track(chosen);
    });
}

/** Names the CRMs whose contacts can't be told apart by last name. */
function useFullNameHint(): string | undefined {
  const { connectedIntegrations, supportedIntegrations } = useIntegrationsState();
  const names = getFullNameOnlyIntegrationNames(connectedIntegrations, supportedIntegrations);
  // With two such integrations the text gets both names, joined as "A, B". With none the result is
  // undefined, and the section has no description.
  return names.length > 0 ? t(k.settingsPreferences_nameFormat_hint_label, names.join(', ')) : undefined;
}
