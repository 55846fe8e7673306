/*
 * Shows the Teams status sync as an integration, with one page to connect it and another to renew
 * or disconnect it. Both read the same hook, and each redirects to the other once the connection
 * no longer fits it. The actions therefore don't navigate: a change of the connection does. A
 * failed action ends in a log entry and a snackbar, and the page stays as it is.
 */
import { k, t } from '@/i18n';
import { amplitudeTrack } from '@/renderer/core/analytics';
import { appLogger } from '@/renderer/core/logging';
import {
  Button,
  ButtonSize,
  InlineBanner,
  ignoreRepeatClick,
  NavigateOnMount,
  NotificationTone,
  SettingsCard,
  useSnackbar,
} from '@/renderer/ui';
import {
  ConnectButton,
  DisconnectButton,
  HowItWorksCard,
  IntegrationPage,
} from '../settings/IntegrationPage';
import { useIntegrationPaths } from '../settings/useIntegrationPaths';
import {
  TEAMS,
  teamsStatusSyncIntegration,
  useTeamsPresenceIntegration,
} from './useTeamsPresenceIntegration';

export function TeamsStatusSyncConnectPage() {
  const paths = useIntegrationPaths();
  const { connection, connect } = useTeamsPresenceIntegration();
  const report = useFailureReport();
  // Replacing the history entry keeps the back button from landing here and being redirected
  // again.
  if (connection) return <NavigateOnMount to={paths.detail(TEAMS)} replace />;
  return (
    <IntegrationPage integration={teamsStatusSyncIntegration}>
      <SettingsCard>
        <HowItWorksCard textKey={`settingsIntegrations_howItWorks_description_${TEAMS}`} />
        <ConnectButton
          integration={teamsStatusSyncIntegration}
          onClick={ignoreRepeatClick(() => connect().catch(report('connect')))}
        />
      </SettingsCard>
    </IntegrationPage>
  );
}

export function TeamsStatusSyncDetailPage() {
  const paths = useIntegrationPaths();
  const { isLoading, connection, disconnect, reconnect } = useTeamsPresenceIntegration();
  const report = useFailureReport();
  // The connection is undefined while it loads, too. Without this line a connected user would be
  // sent to the connect page at each cold start of this one.
  if (isLoading) return null;
  if (!connection) return <NavigateOnMount to={paths.connect(TEAMS)} replace />;

  function renew() {
    amplitudeTrack({ name: 'Teams Scope Reconnect Detail CTA Clicked' });
    // When there is no reconnect, the optional call skips the catch as well.
    reconnect?.().catch(report('reconnect'));
  }

  return (
    <IntegrationPage integration={teamsStatusSyncIntegration} connection={connection}>
      {reconnect && (
        <InlineBanner
          title={t(k.global_notifications_teamsScopeReconnect_detail_title)}
          message={t(k.global_notifications_teamsScopeReconnect_detail_description)}
          actions={
            <Button buttonSize={ButtonSize.SMALL} onClick={ignoreRepeatClick(renew)}>
              {t(k.global_notifications_teamsScopeReconnect_detail_button)}
            </Button>
          }
        />
      )}
      <SettingsCard>
        <HowItWorksCard textKey="microsoft_presence_disconnect_description" />
        <DisconnectButton onClick={ignoreRepeatClick(() => disconnect().catch(report('disconnect')))} />
      </SettingsCard>
    </IntegrationPage>
  );
}

function useFailureReport() {
  const { showSnackbar } = useSnackbar();
  // The verb is fixed when the action starts and the error comes later from the catch:
  // report('connect') logs "Could not connect the Teams status sync". The user gets the same
  // general message for each verb.
  return (verb: string) => (error: unknown) => {
    appLogger.error(`Could not ${verb} the Teams status sync`, error);
    showSnackbar(t(k.global_notification_genericError), NotificationTone.CRITICAL);
  };
}
