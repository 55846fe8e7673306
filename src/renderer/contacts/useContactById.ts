import { queryOptions, useQuery } from '@tanstack/react-query';
import pLimit from 'p-limit';
import { useMemo } from 'react';
import { type ContactRecord, splitContactId } from '@/renderer/core/crm/contactRecord';
import { integrationPlatformService } from '@/renderer/core/crm/integrationPlatformService';
import { isNotFoundError } from '@/renderer/core/crm/platformErrors';
import { useAppSelector } from '@/renderer/store';

/** The CRMs report their changes, which invalidates every contact query; age alone hardly matters. */
export const CONTACTS_FRESH_MS = 30 * 60_000;

/** Browsers open six connections to a host; a slow CRM must leave some for searches and calls. */
const inTurn = pLimit(3);

/** One cache entry per contact, shared by everything that shows it. Null means that the CRM has no such contact. */
export const contactQuery = (integrations: readonly { name: string }[], contactId: string | null) => {
  const [integrationName, rawId] = contactId ? splitContactId(integrations, contactId) : [null, null];
  return queryOptions({
    queryKey: ['contact', integrationName, rawId],
    enabled: integrationName !== null,
    staleTime: CONTACTS_FRESH_MS,
    retry: false,
    queryFn: ({ signal }): Promise<ContactRecord | null> =>
      inTurn(() => {
        signal.throwIfAborted();
        return integrationPlatformService.getContactById(integrationName!, rawId!, { signal });
      }).catch((error: unknown) => {
        if (isNotFoundError(error)) return null;
        throw error;
      }),
  });
};

/** Without a contact, exactly one of `isLoading`, `isMissing` and `error` says why. */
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
    /** There is no id, its CRM is unknown, or the CRM has answered that it has no such contact. */
    get isMissing() {
      return !options.enabled || query.data === null;
    },
    /** The CRM could not be asked; the message can be shown. */
    get error() {
      return query.data === undefined && !query.isLoading ? query.error : null;
    },
    reload: () => void query.refetch(),
  };
}
