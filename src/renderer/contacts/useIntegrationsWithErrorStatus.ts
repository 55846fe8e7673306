import { getIntegrationDisplayName } from '@/renderer/core/crm/contactIntegrations';
import { useCurrentUser, useIntegrationsState } from '@/renderer/store';

/** The connected CRMs that need a new login, their display names as one text; empty when there are none. */
export function useIntegrationsWithErrorStatus() {
  const { connectedIntegrations, supportedIntegrations } = useIntegrationsState();
  const locale = useCurrentUser().getLocale();
  const names = connectedIntegrations
    .filter(({ authenticationRequired }) => authenticationRequired)
    .map(({ name }) => getIntegrationDisplayName(name, supportedIntegrations));
  return {
    integrationsString: new Intl.ListFormat(locale, { type: 'conjunction', style: 'short' }).format(names),
  };
}
