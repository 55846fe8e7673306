import { useInfiniteQuery } from '@tanstack/react-query';
import { useMemo } from 'react';
import { integrationPlatformService } from '@/renderer/core/crm/integrationPlatformService';
import type { ContactScope } from '@/renderer/data';

/** The contacts of all CRMs, page by page. */
export function useContactPages(scope: ContactScope, enabled = true) {
  const { data, isLoading, hasNextPage, fetchNextPage } = useInfiniteQuery({
    queryKey: ['contact', 'page', scope],
    queryFn: ({ pageParam, signal }) =>
      integrationPlatformService.getContactPage(pageParam, scope, { signal }),
    initialPageParam: undefined as string | undefined,
    getNextPageParam: ({ nextPageToken }) => nextPageToken,
    enabled,
  });
  const contacts = useMemo(() => data?.pages.flatMap((page) => page.contacts) ?? [], [data]);
  return { contacts, isLoading, hasMore: hasNextPage, fetchNextPage };
}
