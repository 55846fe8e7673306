/*
 * Writes the wizard's choices to the user and then records that they were made. It first settles
 * whether consent to AI processing is needed, then sends one update with the fields of all CRMs.
 * Only after that do the analytics, the marks and onSaved follow. A refused consent or a failed
 * write ends earlier, so the dialog keeps its choices and no CRM is marked.
 */
import { useState } from 'react';
import { k, t } from '@/i18n';
import { useAiPrivacyConsent } from '@/renderer/ai/consent/useAiPrivacyConsent';
import { amplitudeTrack, amplitudeUpdateUserProperty } from '@/renderer/core/analytics';
import { appLogger } from '@/renderer/core/logging';
import { withWriteLimit } from '@/renderer/core/withWriteLimit';
import { updateUser, useCurrentUser } from '@/renderer/store';
import { NotificationTone, useSnackbar } from '@/renderer/ui';
import { type CallLogConfigSuggestion, markCallLogConfigured } from './useCallLogConfigSuggestions';

/** Saves the choices of all steps in one write. A CRM counts as set up only once that has succeeded. */
export function useSaveCallLogConfig(onSaved: () => void) {
  const user = useCurrentUser();
  const askForConsent = useAiPrivacyConsent();
  const { showSnackbar } = useSnackbar();
  const [isSaving, setIsSaving] = useState(false);

  async function save(choices: CallLogConfigSuggestion[]) {
    const pushesSummaries = choices.some((choice) => choice.integrationConfiguration.summaryAutoPushEnabled);
    // One CRM with the push switched on is enough to turn summaries on for the user.
    const needsSummaries = pushesSummaries && !user.hasCallSummary;
    // A user who already has transcription isn't asked. A refusal returns before isSaving is set,
    // so the dialog stays usable.
    if (needsSummaries && !user.hasCallTranscription && !(await askForConsent())) return;

    // ZOHO adds the keys 'defaultCallLoggingEntityTypes.ZOHO' and 'integrationConfiguration.ZOHO'.
    // When summaries needn't be turned on, false is spread, which adds nothing.
    const fields = {
      ...Object.fromEntries(choices.flatMap(toFields)),
      ...(needsSummaries && { hasCallTranscription: true, hasCallSummary: true }),
    };
    setIsSaving(true);
    try {
      await withWriteLimit(() => updateUser(user.id, fields));
    } catch (error) {
      appLogger.error('Error updating user call logging entity types via dialog', error);
      showSnackbar(t(k.global_notification_errorSavingContentIntegration), NotificationTone.CRITICAL);
      // Reset on failure only, so that the user can try again; after a success the buttons stay
      // blocked while the dialog closes.
      return setIsSaving(false);
    }

    amplitudeUpdateUserProperty('call_log_setting_ai_summary_autopush', pushesSummaries);
    for (const choice of choices) {
      markCallLogConfigured(choice.supportedIntegration.name);
      trackReview(choice);
    }
    onSaved();
  }

  return { save, isSaving };
}

/** Field paths leave the entries of other CRMs alone, whoever changes those meanwhile. */
const toFields = ({ supportedIntegration: { name }, ...choice }: CallLogConfigSuggestion) => [
  [`defaultCallLoggingEntityTypes.${name}`, choice.defaultEntityTypes],
  [`integrationConfiguration.${name}`, choice.integrationConfiguration],
];

const trackReview = (choice: CallLogConfigSuggestion) =>
  amplitudeTrack({
    name: 'Reviewed Call Log Settings Dialog',
    properties: {
      crm_entity_types: choice.defaultEntityTypes,
      call_log_ai_summary_autopush_enabled: choice.integrationConfiguration.summaryAutoPushEnabled,
      contact_integration_name: choice.supportedIntegration.name,
    },
  });
