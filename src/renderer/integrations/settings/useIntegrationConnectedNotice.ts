import { useEffect, useEffectEvent } from 'react';
import { k, t } from '@/i18n';
import { PlatformBridge } from '@/renderer/core/platform';
import { findIntegrationByName, useIntegrationsState } from '@/renderer/store';
import { NotificationTone, useSnackbar } from '@/renderer/ui';

/** Greets whoever comes back from a CRM's consent page by its link to the desktop app. */
export function useIntegrationConnectedNotice(): void {
  const { supportedIntegrations, connectedIntegrations, grantedFeatures } = useIntegrationsState();
  const { showSnackbar } = useSnackbar();

  const announce = useEffectEvent((name: string) => {
    // Any page can send the link; only the connection's document says that it is true.
    if (!findIntegrationByName(connectedIntegrations, name) || !grantedFeatures.includes('CONTACT_READ'))
      return;
    const crm = findIntegrationByName(supportedIntegrations, name)?.displayName ?? name;
    showSnackbar(
      t(k.integrations_notification_successfullyConnected_message, PlatformBridge.productName(), crm),
      NotificationTone.SUCCESS,
    );
  });
  useEffect(() => PlatformBridge.settings.listenForIntegrationConnected((name) => announce(name)), []);
}
