/*
 * Puts the list of integrations on a settings page and, below it, the minimum duration a call
 * needs to be logged. That second part, and the link that skips to it, appear only if call logging
 * is granted and at least one connected CRM supports it. The duration is one value on the user,
 * shared by all the CRMs named in its heading. A scrollTo parameter in the address can bring the
 * section into view.
 */
import { useEffect, useRef } from 'react';
import { k, t } from '@/i18n';
import { amplitudeUpdateUserProperty } from '@/renderer/core/analytics';
import {
  canLogCalls,
  findIntegrationByName,
  updateUser,
  useCurrentUser,
  useIntegrationsState,
} from '@/renderer/store';
import {
  ExternalTextLink,
  Select,
  SettingsCard,
  SettingsPageFrame,
  SettingsSection,
  SkipLink,
  useOptimisticValue,
  useSearchParams,
} from '@/renderer/ui';
import { IntegrationList } from './IntegrationList';
import { useIntegrationConnectedNotice } from './useIntegrationConnectedNotice';

/**
 * Serves as the element's id, the skip link's target and the value expected in scrollTo, so links
 * that carry it have to change along with it.
 */
const MIN_DURATION_ID = 'call-logging-min-duration';
/**
 * Steps of five seconds: index 0 gives 0 and index 12 gives 60.
 */
const MIN_DURATIONS_IN_SECONDS = Array.from({ length: 13 }, (_, index) => index * 5);

export function IntegrationsSettingsPage() {
  useIntegrationConnectedNotice();
  const { supportedIntegrations, connectedIntegrations, grantedFeatures } = useIntegrationsState();
  // Goes through the catalogue and not the connections, as canLogCalls and the display name need
  // the catalogue's entry.
  const loggingCrms = supportedIntegrations.filter(
    (integration) =>
      canLogCalls(integration) && findIntegrationByName(connectedIntegrations, integration.name),
  );
  // The grant alone isn't enough: without a connected CRM that logs calls, the setting would have
  // nothing to act on.
  const logsCalls = grantedFeatures.includes('CALL_EVENT') && loggingCrms.length > 0;
  // The target is looked up when it is needed, because the section is rendered after the link and
  // doesn't exist yet when the link is created.
  const skipLink = (
    <SkipLink
      label={t(k.settingsIntegrations_skipLink_label)}
      getTarget={() => document.getElementById(MIN_DURATION_ID)}
    />
  );
  return (
    <SettingsPageFrame
      title={t(k.settingsIntegrations_contactsTab_label)}
      actions={
        <ExternalTextLink to={t(k.settingsIntegrations_link_faqHelp_url_parlona)}>
          {t(k.settingsIntegrations_link_faqHelp_text)}
        </ExternalTextLink>
      }
    >
      <IntegrationList skipLink={logsCalls && skipLink} />
      {logsCalls && (
        <CallLogMinDurationSetting crmNames={loggingCrms.map(({ displayName }) => displayName)} />
      )}
    </SettingsPageFrame>
  );
}

function CallLogMinDurationSetting({ crmNames }: { crmNames: string[] }) {
  const user = useCurrentUser();
  const section = useRef<HTMLDivElement>(null);
  const isWanted = useSearchParams().get('scrollTo') === MIN_DURATION_ID;
  // Depends on the flag alone, so choosing another duration doesn't scroll the page again.
  useEffect(() => {
    if (isWanted) section.current?.scrollIntoView({ behavior: 'smooth' });
  }, [isWanted]);

  // A user without a stored duration starts at 0. The analytics property is set after updateUser
  // has resolved, so a failed write doesn't report a value that was never stored.
  const [seconds, setSeconds] = useOptimisticValue(
    user.loggedCallDuration ?? 0,
    async (loggedCallDuration) => {
      await updateUser(user.id, { loggedCallDuration });
      amplitudeUpdateUserProperty('call_log_setting_min_duration', loggedCallDuration);
    },
    { logMessage: 'Error updating the minimum duration of logged calls' },
  );
  // Joins the names by the rules of the user's locale; in English three names become "A, B, and
  // C".
  const names = new Intl.ListFormat(user.getLocale(), { type: 'conjunction' }).format(crmNames);

  // The select works with texts, so the number goes in through String and comes back through
  // Number. A stored value outside the steps, such as 7, still reads 7s on the trigger, though no
  // item matches it.
  return (
    <div ref={section} id={MIN_DURATION_ID}>
      <SettingsCard>
        <SettingsSection title={t(k.settingsPreferences_section_heading_CallLogging, names)}>
          <Select value={String(seconds)} onChange={(chosen) => setSeconds(Number(chosen))}>
            <Select.Trigger
              label={t(k.settingsPreferences_select_callLoggingDuration_label)}
            >{`${seconds}s`}</Select.Trigger>
            <Select.List>
              {MIN_DURATIONS_IN_SECONDS.map((option) => (
                <Select.List.Item key={option} value={String(option)}>{`${option}s`}</Select.List.Item>
              ))}
            </Select.List>
          </Select>
        </SettingsSection>
      </SettingsCard>
    </div>
  );
}
