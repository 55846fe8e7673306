/*
 * Ties the two call-logging blocks to the stored user. Each hook takes its value from the user,
 * holds it with useOptimisticValue and returns props that are spread into its block. Some changes
 * wait for an answer first: removing the last record type has to be confirmed, and turning on the
 * summary may need consent.
 */
import { k, t } from '@/i18n';
import { useAiPrivacyConsent } from '@/renderer/ai/consent/useAiPrivacyConsent';
import { amplitudeTrack, amplitudeUpdateUserProperty } from '@/renderer/core/analytics';
import type { IntegrationEntityType, SupportedIntegration } from '@/renderer/data';
import { updateUser, useCurrentUser, useIntegrationsState } from '@/renderer/store';
import { Divider, SettingsCard, useConfirmDialog, useOptimisticValue } from '@/renderer/ui';
import { DefaultEntityTypesSetting, SummaryAutoPushSetting } from './CallLoggingSettings';

/** One CRM's call-logging settings. Each change is written at once, and only into this CRM's entry. */
export function StoredCallLoggingCard({ integration }: { integration: SupportedIntegration }) {
  // Without the grant the settings stay visible but can't be changed.
  const disabled = !useIntegrationsState().grantedFeatures.includes('CALL_EVENT');
  return (
    <SettingsCard>
      <DefaultEntityTypesSetting
        integration={integration}
        disabled={disabled}
        {...useDefaultEntityTypes(integration)}
      />
      <Divider />
      <SummaryAutoPushSetting
        integrationName={integration.name}
        disabled={disabled}
        {...useSummaryAutoPush(integration)}
      />
    </SettingsCard>
  );
}

/**
 * The list travels as text: ['contacts', 'deals'] is held as 'contacts,deals' and split again for
 * the boxes and the write. toList checks for an empty text because split would turn it into a list
 * with one empty entry, and chosen would no longer count as empty.
 */
function useDefaultEntityTypes({ name, displayName }: SupportedIntegration) {
  const askToConfirm = useConfirmDialog();
  const user = useCurrentUser();
  // Held as one text, so that the server's answer compares equal to the choice.
  const toList = (text: string) => (text ? text.split(',') : []) as IntegrationEntityType[];
  const [types, setTypes] = useOptimisticValue(
    user.defaultCallLoggingEntityTypes?.[name]?.join() ?? '',
    (text) => updateUser(user.id, { [`defaultCallLoggingEntityTypes.${name}`]: toList(text) }),
    { logMessage: 'Error updating user call logging entity types' },
  );

  function onChange(chosen: IntegrationEntityType[]) {
    // A choice with something left in it is written without a question. Clearing the last type
    // goes on to the dialog, and until that is confirmed nothing is set, so the box stays ticked.
    if (chosen.length > 0) return setTypes(chosen.join());
    // Counts the attempt, whether or not it is confirmed afterwards.
    amplitudeTrack({
      name: 'Last Default Entity Deselected',
      properties: { contact_integration_name: name },
    });
    askToConfirm({
      title: t(k.settingsIntegrations_defaultEntities_dialogHeadline),
      text: t(k.settingsIntegrations_defaultEntities_dialogText, displayName),
      critical: true,
      onAction: () => setTypes(''),
    });
  }

  return { chosen: toList(types), onChange };
}

function useSummaryAutoPush({ name, displayName }: SupportedIntegration) {
  const user = useCurrentUser();
  const askForConsent = useAiPrivacyConsent();
  // The other CRMs' entries are needed only for the analytics property in write.
  const { [name]: own, ...others } = user.integrationConfiguration;

  async function write(summaryAutoPushEnabled: boolean) {
    await updateUser(user.id, {
      [`integrationConfiguration.${name}`]: { summaryAutoPushEnabled },
      // There is no summary to push without these.
      ...(summaryAutoPushEnabled && { hasCallTranscription: true, hasCallSummary: true }),
    });
    // The property covers all CRMs: turning this one off while another is on still reports true.
    // The new value is checked by itself because others leaves this CRM out.
    const isOnAnywhere =
      summaryAutoPushEnabled || Object.values(others).some((other) => other.summaryAutoPushEnabled);
    amplitudeUpdateUserProperty('call_log_setting_ai_summary_autopush', isOnAnywhere);
  }
  // A missing entry counts as off; only a stored true ticks the box.
  const [isEnabled, setIsEnabled] = useOptimisticValue(own?.summaryAutoPushEnabled === true, write, {
    logMessage: `Error updating user with integration config for ${displayName}`,
  });

  // The order keeps the question rare: turning off never asks, nor does turning on with
  // transcription already enabled. If consent is refused, nothing is set and the box stays as it
  // was.
  async function onChange(isOn: boolean) {
    if (!isOn || user.hasCallTranscription || (await askForConsent())) setIsEnabled(isOn);
  }

  return { isEnabled, hasCallSummary: !!user.hasCallSummary, onChange };
}
