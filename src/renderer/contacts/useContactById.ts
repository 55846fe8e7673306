import { queryOptions, useQuery } from '@tanstack/react-query';
import pLimit from 'p-limit';
import { useMemo } from 'react';
import { type ContactRecord, splitContactId } from '@/renderer/core/crm/contactRecord';
import { integrationPlatformService } from '@/renderer/core/crm/integrationPlatformService';
import { useAppSelector } from '@/renderer/store';

const FRESH_MS = 30 * 60_000;
/** Browsers open six connections to a host; a slow CRM must leave some for searches and calls. */
const inTurn = pLimit(3);

/** One cache entry per contact, shared by everything that shows it. */
export const contactQuery = (integrations: readonly { name: string }[], contactId: string | null) => {
  const [integrationName, rawId] = contactId ? splitContactId(integrations, contactId) : [null, null];
  return queryOptions({
    queryKey: ['contact', integrationName, rawId],
    enabled: integrationName !== null,
    staleTime: FRESH_MS,
    retry: false,
    // Waits for the network: a failure would be cached as "nobody".
    networkMode: 'online',
    // Deleted or out of reach: either way there is nobody to show.
    queryFn: ({ signal }): Promise<ContactRecord | null> =>
      inTurn(() => {
        signal.throwIfAborted();
        return integrationPlatformService.getContactById(integrationName!, rawId!, { signal });
      }).catch(() => null),
  });
};

export function useContactById(contactId: string | null | undefined) {
  const integrations = useAppSelector((state) => state.integrations.supportedIntegrations);
  const options = useMemo(() => contactQuery(integrations, contactId ?? null), [integrations, contactId]);
  const query = useQuery(options);
  return {
    contact: query.data ?? null,
    // Read on demand: a component renders again only for what it reads.
    get isLoading() {
      return query.isLoading;
    },
    get isFetching() {
      return query.isFetching;
    },
  };
}
