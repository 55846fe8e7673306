/*
 * Looks up a CRM by its name in the lists of supported and connected integrations.
 */
import type { ConnectedIntegration, SupportedIntegration } from '@/renderer/data';
import type { ContactRecord } from './contactRecord';

/**
 * An unknown integration and one with an empty display name both show as "CRM".
 */
export const getIntegrationDisplayName = (
  integrationName: string,
  integrations: readonly SupportedIntegration[],
): string => integrations.find(({ name }) => name === integrationName)?.displayName || 'CRM';

/** What the CRM of a contact can do, and the user's connection to it. */
export function getIntegrationsForContact(
  {
    supportedIntegrations,
    connectedIntegrations,
  }: { supportedIntegrations: SupportedIntegration[]; connectedIntegrations: ConnectedIntegration[] },
  { source }: Pick<ContactRecord, 'source'>,
): [SupportedIntegration | null, ConnectedIntegration | null] {
  // Each half is looked up on its own, so a supported CRM without a connection gives [integration,
  // null].
  return [
    supportedIntegrations.find(({ name }) => name === source) ?? null,
    connectedIntegrations.find(({ name }) => name === source) ?? null,
  ];
}
