import { useCallback } from 'react';
import type { ContactRecord } from '@/renderer/core/crm/contactRecord';
import { findIntegrationByName, integrationHasGrant, useIntegrationsState } from '@/renderer/store';

/** Tells whether the contact, its CRM and the user's plan all allow changing or deleting it. */
export function useCanChangeContact(): (contact: ContactRecord) => boolean {
  const { supportedIntegrations, grantedFeaturesByIntegration } = useIntegrationsState();
  return useCallback(
    ({ readonly, source }) =>
      !readonly &&
      !!findIntegrationByName(supportedIntegrations, source)?.features.includes('CONTACT_UPDATE') &&
      integrationHasGrant(source, 'CONTACT_WRITE', grantedFeaturesByIntegration),
    [supportedIntegrations, grantedFeaturesByIntegration],
  );
}
