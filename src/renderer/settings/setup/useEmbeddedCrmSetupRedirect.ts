import { useEffect } from 'react';
import { appLogger } from '@/renderer/core/logging';
import { routePaths } from '@/renderer/core/paths';
import { useEmbeddedCrm } from '@/renderer/core/platform';
import { findIntegrationByName, useGuardedNavigate, useIntegrationsState } from '@/renderer/store';

/** Once for each load of the page, or the way back to the list would be barred. */
let hasRedirected = false;

/** Inside a CRM's frame, leads straight to connecting that CRM. */
export function useEmbeddedCrmSetupRedirect(): void {
  const navigate = useGuardedNavigate();
  const name = useEmbeddedCrm();
  const { connectedIntegrations, supportedIntegrations, isConnectedIntegrationsFetching } =
    useIntegrationsState();

  useEffect(() => {
    if (name === null || hasRedirected || isConnectedIntegrationsFetching) return;
    if (!findIntegrationByName(supportedIntegrations, name)) {
      appLogger.warn(`Embedded CRM ${name} is not a supported integration — skipping setup redirect`);
      return;
    }
    hasRedirected = true;
    if (findIntegrationByName(connectedIntegrations, name)) {
      appLogger.info(`Embedded CRM ${name} already connected — showing regular setup`);
      return;
    }
    appLogger.info(`Streamlining setup — redirecting to ${name} connect view`);
    navigate(`${routePaths.setupIntegrations}/${name}/connect`, false, { replace: true });
  }, [navigate, name, connectedIntegrations, supportedIntegrations, isConnectedIntegrationsFetching]);
}
