import { useInfiniteQuery } from '@tanstack/react-query';
import { useCallback, useMemo } from 'react';
import { integrationPlatformService } from '@/renderer/core/crm/integrationPlatformService';
import type { ContactScope } from '@/renderer/data';
import { CONTACTS_FRESH_MS } from './useContactById';

/** The contacts of all CRMs, page by page. */
export function useContactPages(scope: ContactScope, enabled = true) {
  const query = useInfiniteQuery({
    queryKey: ['contact', 'page', scope],
    queryFn: ({ pageParam, signal }) =>
      integrationPlatformService.getContactPage(pageParam, scope, { signal }),
    initialPageParam: undefined as string | undefined,
    getNextPageParam: ({ nextPageToken }) => nextPageToken,
    staleTime: CONTACTS_FRESH_MS,
    retry: 1,
    enabled,
  });
  const { data, fetchNextPage: fetchPage } = query;
  const contacts = useMemo(() => {
    // A contact that was created between two requests pushes another one onto both pages.
    const all = data?.pages.flatMap((page) => page.contacts) ?? [];
    return [...new Map(all.map((contact) => [contact.id, contact])).values()];
  }, [data]);
  // A running refresh must not be cancelled: the loaded pages would stay outdated.
  const fetchNextPage = useCallback(() => void fetchPage({ cancelRefetch: false }), [fetchPage]);
  return {
    contacts,
    isLoading: query.isLoading,
    isFetching: query.isFetching,
    hasMore: query.hasNextPage,
    error: query.isFetching ? null : query.error,
    fetchNextPage,
    reload: query.isFetchNextPageError ? fetchNextPage : () => void query.refetch(),
  };
}
