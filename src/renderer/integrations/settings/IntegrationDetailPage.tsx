/*
 * Shows one connected CRM, named by the route, with its call-logging settings and a way to
 * disconnect. The store's catalogue and its list of connections decide what is drawn: nothing, a
 * redirect to the connect page, or the settings. Both disconnect buttons go through useDisconnect,
 * which doesn't navigate. The page changes because the connection leaves the store and the
 * redirect is rendered. In the setup the parts about login and disconnecting are left out.
 */
import { useEffect, useState } from 'react';
import { useParams } from 'react-router';
import { k, t } from '@/i18n';
import { appLogger } from '@/renderer/core/logging';
import { PlatformBridge } from '@/renderer/core/platform';
import type { SupportedIntegration } from '@/renderer/data';
import { canLogCalls, findIntegrationByName, useIntegrationsState } from '@/renderer/store';
import {
  InlineBanner,
  NavigateOnMount,
  NotificationTone,
  SettingsSection,
  useConfirmDialog,
  useSnackbar,
} from '@/renderer/ui';
import { markCallLogConfigured } from '../wizard/useCallLogConfigSuggestions';
import styles from './IntegrationDetailPage.module.css';
import { DisconnectButton, IntegrationPage } from './IntegrationPage';
import { disconnectIntegration } from './integrationConnection';
import { StoredCallLoggingCard } from './StoredCallLoggingCard';
import { useIntegrationPaths } from './useIntegrationPaths';

/** A connected CRM. The page gives way to the connect page as soon as the connection is gone. */
export function IntegrationDetailPage({ nextStep }: { nextStep?: () => void }) {
  const { name = '' } = useParams();
  const { isSetup, ...paths } = useIntegrationPaths();
  const { supportedIntegrations, connectedIntegrations, isConnectedIntegrationsFetching } =
    useIntegrationsState();
  const integration = findIntegrationByName(supportedIntegrations, name);
  const connection = findIntegrationByName(connectedIntegrations, name);
  // Kept as a boolean so that the effect below depends on whether there is a connection, and not
  // on the object, which may be replaced when the store updates.
  const isConnected = connection !== undefined;

  // What was set here isn't proposed again after the start.
  useEffect(() => {
    if (isSetup && isConnected) markCallLogConfigured(name);
  }, [isSetup, isConnected, name]);

  // Has to stand before the redirect. While connections are being fetched, a missing one may just
  // not have arrived, and a connected CRM would be sent to its connect page. The hooks stay above
  // this line, since they must run on every render.
  if (!integration || isConnectedIntegrationsFetching) return null;
  if (!connection) return <NavigateOnMount to={paths.connect(name)} replace />;
  // Outside the setup exactly one of the banner and the disconnect section is shown; in the setup
  // neither is.
  const needsLogin = !isSetup && connection.authenticationRequired;
  // The key mounts the frame anew when the route moves to another CRM, so that effects which run
  // once per mount, such as the one that focuses the title, run again.
  return (
    <IntegrationPage key={name} integration={integration} connection={connection} nextStep={nextStep}>
      {needsLogin && <ReconnectBanner integration={integration} />}
      {canLogCalls(integration) && <StoredCallLoggingCard integration={integration} />}
      {!isSetup && !needsLogin && <DisconnectSection integration={integration} />}
    </IntegrationPage>
  );
}

type IntegrationProps = { integration: SupportedIntegration };

/**
 * Shared by the banner and the section, each with its own running state for its button.
 */
function useDisconnect(name: string) {
  const { showSnackbar } = useSnackbar();
  const [isRunning, setIsRunning] = useState(false);
  async function disconnect() {
    setIsRunning(true);
    // A rejection is logged, shown to the user and ends here. So the line after it runs on failure
    // too and the button stops loading, and callers can drop the promise.
    await disconnectIntegration(name).catch((error) => {
      appLogger.error('Could not disconnect integration', error);
      showSnackbar(t(k.global_notification_genericError), NotificationTone.CRITICAL);
    });
    setIsRunning(false);
  }
  return [disconnect, isRunning] as const;
}

/**
 * Disconnects without asking first, unlike DisconnectSection. Once the connection is gone, the
 * page's redirect leads to the connect page, where the CRM can be connected afresh.
 */
function ReconnectBanner({ integration }: IntegrationProps) {
  const [disconnect, isRunning] = useDisconnect(integration.name);
  return (
    <InlineBanner
      overlay
      message={t(k.settingsIntegrations_inlineBanner_description, integration.displayName)}
      actions={<DisconnectButton loading={isRunning} onClick={disconnect} />}
    />
  );
}

/**
 * The button only opens the question. Disconnecting starts from the dialog's action, and its
 * progress shows on this button, not in the dialog.
 */
function DisconnectSection({ integration }: IntegrationProps) {
  const askToConfirm = useConfirmDialog();
  const { name, displayName } = integration;
  const [disconnect, isRunning] = useDisconnect(name);
  const confirmDisconnection = () =>
    askToConfirm({
      title: t(k.integrations_text_deleteIntegrationHeadline, displayName),
      text: <Losses integration={integration} />,
      actionLabel: t(k.integrations_text_deleteIntegration, displayName),
      critical: true,
      // void hides the promise from the dialog, which therefore gets nothing to wait for.
      onAction: () => void disconnect(),
    });
  return (
    <SettingsSection
      title={t(k.integration_disconnect_title, displayName)}
      description={t(k.integration_disconnect_description, displayName)}
    >
      <DisconnectButton loading={isRunning} onClick={confirmDisconnection} />
    </SettingsSection>
  );
}

/**
 * Names only the losses that apply. The two lines about contacts appear if some feature's name
 * contains CONTACT anywhere, so a longer name with that part counts too; the line about call
 * events follows canLogCalls.
 */
function Losses({ integration }: IntegrationProps) {
  const { displayName, features } = integration;
  const product = PlatformBridge.productName();
  return (
    <>
      <p>{t(k.integrations_text_deleteIntegrationDescription, displayName, product)}</p>
      <ul className={styles.losses}>
        {features.some((feature) => feature.includes('CONTACT')) && (
          <>
            <li>{t(k.integrations_text_deleteIntegrationContactsDescription, displayName, product)}</li>
            <li>{t(k.integrations_text_deleteIntegrationFavoriteDescription, displayName)}</li>
          </>
        )}
        {canLogCalls(integration) && (
          <li>{t(k.integrations_text_deleteIntegrationCallEventsDescription, displayName)}</li>
        )}
      </ul>
    </>
  );
}
