import { getIntegrationDisplayName } from '@/renderer/core/crm/contactIntegrations';
import { useCurrentUser, useIntegrationsState } from '@/renderer/store';

/** The connected CRMs that need a new login, by their display names. */
export function useIntegrationsWithErrorStatus() {
  const { connectedIntegrations, supportedIntegrations } = useIntegrationsState();
  const locale = useCurrentUser().getLocale();
  const names = connectedIntegrations
    .filter(({ authenticationRequired }) => authenticationRequired)
    .map(({ name }) => getIntegrationDisplayName(name, supportedIntegrations));
  return {
    integrationsWithErrorStatus: names,
    integrationsString: new Intl.ListFormat(locale, { type: 'conjunction', style: 'short' }).format(names),
  };
}
