import { type InfiniteData, type QueryClient, useInfiniteQuery } from '@tanstack/react-query';
import { useCallback, useMemo } from 'react';
import type { ContactRecord } from '@/renderer/core/crm/contactRecord';
import { type ContactPage, integrationPlatformService } from '@/renderer/core/crm/integrationPlatformService';
import type { ContactScope } from '@/renderer/data';
import { CONTACTS_FRESH_MS } from './useContactById';

const PAGES_KEY = ['contact', 'page'];

type Pages = InfiniteData<ContactPage>;

/** A refresh reads all loaded pages again, one after the other; a list that isn't shown starts over instead. */
export function trimUnusedContactPages(client: QueryClient): void {
  client.setQueriesData<Pages>(
    { queryKey: PAGES_KEY, type: 'inactive' },
    (data) => data && { pages: data.pages.slice(0, 1), pageParams: data.pageParams.slice(0, 1) },
  );
}

/** Shows the user's own change before that refresh is through. Null stands for a deleted contact. */
export function replaceInContactPages(client: QueryClient, id: string, contact: ContactRecord | null): void {
  const replace = (page: ContactPage) => ({
    ...page,
    contacts: page.contacts.flatMap((each) => (each.id === id ? (contact ?? []) : each)),
  });
  client.setQueriesData<Pages>(
    { queryKey: PAGES_KEY, type: 'active' },
    (data) => data && { ...data, pages: data.pages.map(replace) },
  );
}

/** The contacts of all CRMs, page by page. */
export function useContactPages(scope: ContactScope, enabled = true) {
  const query = useInfiniteQuery({
    queryKey: [...PAGES_KEY, scope],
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
