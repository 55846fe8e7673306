/*
 * Runs one query per entity and merges the answers into the list. The order is kept, but the
 * result can be shorter than the input.
 */
import { useQueries } from '@tanstack/react-query';
import { type IntegrationEntity, toEntityReference } from '@/renderer/core/crm/entities';
import { integrationPlatformService } from '@/renderer/core/crm/integrationPlatformService';

/**
 * Thirty minutes, also used for the contact's record list in AssociationSection.
 */
export const ENTITIES_STALE_AFTER_MS = 30 * 60_000;

export type LabeledEntity = IntegrationEntity & { label: string };

/** Asks the CRM for the labels that are missing. A record whose label can't be had is left out. */
export function useLabeledEntities(entities: readonly IntegrationEntity[]) {
  const queries = useQueries({
    queries: entities.map((entity) => ({
      queryKey: ['entity', toEntityReference(entity)],
      queryFn: () => integrationPlatformService.getEntity(entity),
      enabled: entity.label === undefined,
      staleTime: ENTITIES_STALE_AFTER_MS,
      retry: 1,
    })),
  });
  // Queries come back in the order of the entities, so the index pairs them. The entity is spread
  // last, which lets its own fields win over fetched ones.
  return {
    labeledEntities: entities
      .map((entity, index) => ({ ...queries[index]?.data, ...entity }))
      .filter((entity): entity is LabeledEntity => entity.label !== undefined),
    isLoading: queries.some(({ isLoading }) => isLoading),
  };
}
