import { keepPreviousData, useQuery } from '@tanstack/react-query';
import { integrationPlatformService } from '@/renderer/core/crm/integrationPlatformService';
import { wait } from '@/renderer/core/waiting';
import type { ContactScope } from '@/renderer/data';

/** A fast typist asks the CRMs once per pause. */
export const SEARCH_DELAY_MS = 300;

/**
 * Searches the contacts of all CRMs. A text that is gone takes its request along. Until the answer for the
 * new text is there, `data` holds the hits of the one before and `isPlaceholderData` says so.
 */
export function useContactSearchQuery(text: string, scope: ContactScope, enabled = true) {
  const query = text.trim();
  return useQuery({
    queryKey: ['contact', 'search', query, scope],
    enabled,
    placeholderData: keepPreviousData,
    // Whoever types sees the failure at once and tries again with the next key.
    retry: false,
    queryFn: async ({ signal }) => {
      if (!query) return [];
      await wait(SEARCH_DELAY_MS, signal);
      return integrationPlatformService.getSearchResults(query, scope, { signal });
    },
  });
}
