/*
 * Derives the permissions for one call from the current user, the channel, the event and its
 * contact. Nothing is stored: each render works them out again, from ownership to the right to
 * update and from there to editing. `logsToCrm` stands apart from that chain and depends on the
 * contact's integration alone.
 */
import type { ContactRecord } from '@/renderer/core/crm/contactRecord';
import type { InboxEvent } from '@/renderer/data';
import {
  findIntegrationByName,
  integrationHasGrant,
  isCallLogFieldEditable,
  isPersonalChannel,
  useAppSelector,
  useCurrentUser,
  useIntegrationsState,
} from '@/renderer/store';

/** What the user may do with a call's log. */
export function useEventAccess(event: InboxEvent, channelId: string, contact: ContactRecord | null) {
  const { webUserId } = useCurrentUser();
  const { supportedIntegrations, grantedFeaturesByIntegration } = useIntegrationsState();
  const isInPersonalChannel = useAppSelector(({ account }) =>
    isPersonalChannel(account.channels.find(({ id }) => id === channelId)),
  );

  const isUserCallOwner = event.owner === webUserId;
  // A missed call in a personal channel may be updated whoever its `owner` is; a call in another
  // state, or in a shared channel, only by its owner.
  const isAllowedToUpdateEvent = isUserCallOwner || (event.call.state === 'MISSED' && isInPersonalChannel);
  const isEditable =
    isAllowedToUpdateEvent && isCallLogFieldEditable(supportedIntegrations, contact?.source, 'note');
  // Null without a contact, which makes `logsToCrm` false. With an integration, both the feature
  // and the grant are needed.
  const integration = contact && findIntegrationByName(supportedIntegrations, contact.source);
  const logsToCrm =
    !!integration?.features.includes('EVENT_CALL_INTEGRATION_ENTITIES_CREATE') &&
    integrationHasGrant(integration.name, 'CALL_EVENT', grantedFeaturesByIntegration);

  return { isUserCallOwner, isAllowedToUpdateEvent, isEditable, logsToCrm };
}

export type EventAccess = ReturnType<typeof useEventAccess>;
