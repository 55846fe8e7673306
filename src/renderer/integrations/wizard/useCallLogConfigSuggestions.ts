/*
 * Finds the CRMs that the wizard should ask about and the settings to propose for each. It starts
 * from the supported CRMs, keeps those that can take call logs now, and drops the ones already
 * configured or marked on this computer. The save hook sets that mark after a successful write.
 */
import { useMemo } from 'react';
import { hasSeenFeatureAnnouncement, markFeatureAnnouncementSeen } from '@/renderer/core/announcements';
import type { IntegrationEntityType, SupportedIntegration } from '@/renderer/data';
import {
  callLoggingIntegrationNames,
  findIntegrationByName,
  integrationHasGrant,
  useCurrentUser,
  useIntegrationsState,
} from '@/renderer/store';

/**
 * The wizard edits copies of this, and the save hook writes the last two members under the CRM's
 * name.
 */
export type CallLogConfigSuggestion = {
  supportedIntegration: SupportedIntegration;
  defaultEntityTypes: IntegrationEntityType[];
  integrationConfiguration: { summaryAutoPushEnabled: boolean };
};

/**
 * Setting and checking the mark must use the same prefix, or a saved CRM would be proposed again.
 */
const MARK_PREFIX = 'call_log_configuration';

/** This computer doesn't propose settings for that CRM again. */
export const markCallLogConfigured = (integrationName: string) =>
  markFeatureAnnouncementSeen(integrationName, MARK_PREFIX);

/** The connected CRMs that take call logs and aren't set up for it yet, each with the settings to propose. */
export function useCallLogConfigSuggestions() {
  const { defaultCallLoggingEntityTypes, integrationConfiguration, hasCallSummary } = useCurrentUser();
  const { supportedIntegrations, connectedIntegrations, grantedFeaturesByIntegration } =
    useIntegrationsState();

  const suggestedChanges = useMemo(() => {
    const loggingNames = callLoggingIntegrationNames(supportedIntegrations);
    // Support alone isn't enough: the CRM must also be connected and have been granted call
    // events.
    const takesCallLogs = ({ name }: SupportedIntegration) =>
      loggingNames.includes(name) &&
      findIntegrationByName(connectedIntegrations, name) &&
      integrationHasGrant(name, 'CALL_EVENT', grantedFeaturesByIntegration);

    return supportedIntegrations.filter(takesCallLogs).flatMap((crm): CallLogConfigSuggestion[] => {
      const types = defaultCallLoggingEntityTypes?.[crm.name] ?? [];
      // Both parts are needed. A CRM with the types ['contacts'] but the summary push off is still
      // proposed, unless this computer has its mark; on a second computer it comes up again.
      const isConfigured = types.length > 0 && integrationConfiguration[crm.name]?.summaryAutoPushEnabled;
      if (isConfigured || hasSeenFeatureAnnouncement(crm.name, MARK_PREFIX)) return [];
      return [
        {
          supportedIntegration: crm,
          defaultEntityTypes: types.length > 0 ? types : ['contacts'],
          integrationConfiguration: { summaryAutoPushEnabled: !!hasCallSummary },
        },
      ];
    });
  }, [
    supportedIntegrations,
    connectedIntegrations,
    grantedFeaturesByIntegration,
    defaultCallLoggingEntityTypes,
    integrationConfiguration,
    hasCallSummary,
  ]);

  return { suggestedChanges, hasSuggestions: suggestedChanges.length > 0 };
}
