/*
 * Loads the contacts behind the favourites of one scope, with one query for each favourite, and
 * merges the answers into a single list that fills up as they arrive.
 */
import { type UseQueryResult, useQueries } from '@tanstack/react-query';
import { useMemo } from 'react';
import { useSortedFavorites } from '@/renderer/contacts/favorites/useSortedFavorites';
import { contactQuery } from '@/renderer/contacts/useContactById';
import type { ContactRecord } from '@/renderer/core/crm/contactRecord';
import type { ContactScope } from '@/renderer/data';
import { type Favorite, favoriteScopeFilter, useAppSelector } from '@/renderer/store';

/**
 * Being outside the hook, it stays the same function between renders, so useQueries needn't
 * combine again for unchanged results. Both undefined (still loading) and null (no contact) add
 * nothing.
 */
const loadedContacts = (results: UseQueryResult<ContactRecord | null>[]) =>
  results.flatMap(({ data }) => data ?? []);

/** The user's favourites of a scope, and the contacts behind them as far as they are loaded. */
export function useFavoriteContacts(scope: ContactScope): {
  favorites: Favorite[];
  /**
   * Can be shorter than favorites, so the two must not be paired by index.
   */
  contacts: ContactRecord[];
} {
  const sorted = useSortedFavorites();
  const integrations = useAppSelector((state) => state.integrations.supportedIntegrations);
  const favorites = useMemo(() => sorted.filter(favoriteScopeFilter(scope)), [sorted, scope]);
  const queries = useMemo(
    () => favorites.map(({ contactId }) => contactQuery(integrations, contactId)),
    [favorites, integrations],
  );
  return { favorites, contacts: useQueries({ queries, combine: loadedContacts }) };
}
