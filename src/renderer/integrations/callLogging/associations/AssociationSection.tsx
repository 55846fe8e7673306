/*
 * Feeds the record picker for a call that is over. The candidates come from the contact itself and
 * from a list fetched out of the contact's CRM; listEntityCandidates gets both. A pick is
 * dispatched with selectEntities and comes back through the call-logging state, so no selection is
 * held here.
 */
import { useQuery } from '@tanstack/react-query';
import type { ContactRecord } from '@/renderer/core/crm/contactRecord';
import {
  canListEntities,
  getContactEntity,
  listEntityCandidates,
} from '@/renderer/core/crm/entityCandidates';
import { integrationPlatformService } from '@/renderer/core/crm/integrationPlatformService';
import type { InboxEventDocument } from '@/renderer/data';
import {
  findIntegrationByName,
  selectEntities,
  useAppDispatch,
  useAppSelector,
  useCallLoggingState,
} from '@/renderer/store';
import { AssociationSelect } from './AssociationSelect';
import { MinCallDurationBanner } from './MinCallDurationBanner';
import { ENTITIES_STALE_AFTER_MS } from './useLabeledEntities';

/**
 * The picker is also locked while a push is running, whatever disabled says.
 */
type AssociationSectionProps = { contact: ContactRecord; inboxEvent: InboxEventDocument; disabled: boolean };

/** The CRM records of a past call. Changes stay in the store until they are pushed. */
export function AssociationSection({ contact, inboxEvent: { call }, disabled }: AssociationSectionProps) {
  const dispatch = useAppDispatch();
  const { callLogIdentifier, selectedEntities, selectedEntitiesLoading, isPushing } = useCallLoggingState();
  const { entities, isLoading } = useDynamicEntities(contact);
  return (
    <AssociationSelect
      callLogIdentifier={callLogIdentifier}
      inCall={false}
      associations={listEntityCandidates(contact, entities)}
      selectedEntities={selectedEntities}
      isLoading={isLoading || selectedEntitiesLoading}
      disabled={disabled || isPushing}
      onChange={(selection) => dispatch(selectEntities(selection))}
      banner={
        <MinCallDurationBanner
          sessionId={callLogIdentifier.sessionId}
          inCall={false}
          call={{
            direction: call.direction,
            establishedAt: call.establishedAt?.toMillis() ?? null,
            terminatedAt: call.terminatedAt?.toMillis() ?? null,
          }}
        />
      }
    />
  );
}

/** The records that the CRM lists for a contact, where it can. */
function useDynamicEntities(contact: ContactRecord) {
  // Source and id name the contact in its CRM. Both are part of the query key, so another contact
  // gets a cache entry of its own.
  const { id, source } = getContactEntity(contact);
  const canList = useAppSelector(({ integrations }) =>
    canListEntities(findIntegrationByName(integrations.supportedIntegrations, source), contact),
  );
  // With canList false no request is sent. A disabled query without cached data and one that fails
  // after its single retry both give an empty list, so listEntityCandidates then has just the
  // contact to work with.
  const { data, isLoading } = useQuery({
    queryKey: ['dynamicEntities', contact.type, source, id],
    queryFn: () => integrationPlatformService.getEntitiesForContact(source, id),
    enabled: canList,
    staleTime: ENTITIES_STALE_AFTER_MS,
    retry: 1,
  });
  return { entities: data ?? [], isLoading };
}
