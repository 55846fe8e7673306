/*
 * Provides the rows and the loading state of the contact list for its two modes, browsing a scope
 * and searching. Both hooks return the same shape, so a list can switch between them; `enabled`
 * lets the one not in use rest while still being called. Browsing adds paging, and searching adds
 * analytics for answers and for the hit that was chosen.
 */
import { useEffect, useMemo } from 'react';
import { amplitudeTrack } from '@/renderer/core/analytics';
import type { ContactRecord } from '@/renderer/core/crm/contactRecord';
import type { ContactScope } from '@/renderer/data';
import { favoriteScopeFilter, useCurrentUser } from '@/renderer/store';
import { useSortedFavorites } from '../favorites/useSortedFavorites';
import { useContactSearchQuery } from '../search/useContactSearchQuery';
import { useContactPages } from '../useContactPages';
import { buildContactListRows, buildContactSearchRows, type ContactListRow } from './buildContactListRows';

/**
 * The optional members differ by mode: browsing fills the paging ones, searching fills `onChoose`.
 */
export type ContactListState = {
  rows: ContactListRow[];
  /** Nothing can be shown yet. */
  isLoading: boolean;
  error: Error | null;
  reload: () => void;
  /** Given while there is a next page and nothing is in its way. */
  loadMore?: () => void;
  isLoadingMore?: boolean;
  onChoose?: (contact: ContactRecord) => void;
};

/** The favourites and the pages of a scope. */
export function useBrowsedContacts(scope: ContactScope, enabled: boolean): ContactListState {
  const { sortContactsBy } = useCurrentUser();
  const favorites = useSortedFavorites();
  const { contacts, isLoading, isFetching, hasMore, error, fetchNextPage, reload } = useContactPages(
    scope,
    enabled,
  );
  const rows = useMemo(
    () => buildContactListRows(contacts, favorites.filter(favoriteScopeFilter(scope)), sortContactsBy),
    [contacts, favorites, scope, sortContactsBy],
  );
  // `loadMore` is missing during a fetch, which prevents a second request for the same page, and
  // after an error, so that scrolling does not keep repeating a failed request. `reload` is there
  // in both cases.
  return {
    rows,
    isLoading,
    error,
    reload,
    loadMore: hasMore && !isFetching && !error ? fetchNextPage : undefined,
    isLoadingMore: hasMore && isFetching,
  };
}

/** The hits of a search, in the platform's order. Those of the text before stay until the new ones are there. */
export function useFoundContacts(query: string, scope: ContactScope, enabled: boolean): ContactListState {
  const {
    data: hits,
    isPlaceholderData,
    isFetching,
    error,
    refetch,
  } = useContactSearchQuery(enabled ? query : '', scope);
  const rows = useMemo(() => buildContactSearchRows(hits?.map(({ document }) => document) ?? []), [hits]);

  // Placeholder hits belong to the previous text. Going from "an" to "ann", they would otherwise
  // be reported with a query length of 3 although they answer the shorter text.
  const answer = enabled && !isPlaceholderData ? hits : undefined;
  useEffect(() => {
    if (!answer) return;
    amplitudeTrack({
      name: 'Omnibar Search Performed',
      properties: { total_results: answer.length, query_length: query.length },
    });
  }, [answer, query]);

  // The row knows only the contact, so its hit is looked up again by id to get the search
  // metadata. A hit without a search version is not reported.
  const trackChoice = (contact: ContactRecord) => {
    const hit = hits?.find(({ document }) => document.id === contact.id);
    if (!hit?.searchVersion) return;
    amplitudeTrack({
      name: 'Omnibar Search Result Clicked',
      properties: {
        search_version: hit.searchVersion,
        ranking: hit.ranking ?? 0,
        highlight_paths: hit.highlights.map(({ path }) => path),
      },
    });
  };
  // Loading counts only while there are no rows, so earlier hits stay visible during a new search.
  // An error is held back while fetching, so a retry does not show the old failure.
  return {
    rows,
    isLoading: isFetching && rows.length === 0,
    error: isFetching ? null : error,
    reload: () => void refetch(),
    onChoose: trackChoice,
  };
}
