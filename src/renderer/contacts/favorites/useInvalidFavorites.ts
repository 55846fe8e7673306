import { type UseQueryResult, useQueries } from '@tanstack/react-query';
import { useMemo } from 'react';
import { type ContactRecord, splitContactId } from '@/renderer/core/crm/contactRecord';
import { deleteFavorites, useAppDispatch, useAppSelector, useCurrentUser } from '@/renderer/store';
import { contactQuery } from '../useContactById';

const toIsGone = (results: UseQueryResult<ContactRecord | null>[]) =>
  results.map(({ data, isSuccess }) => isSuccess && data === null);

/**
 * The favourites whose contact the CRM no longer has. Only what the rows have found counts: nothing is fetched
 * for the check, except that a missing contact is looked for again when a CRM reports a change.
 */
export function useInvalidFavorites() {
  const dispatch = useAppDispatch();
  const user = useCurrentUser();
  const favorites = useAppSelector((state) => state.favorites.favorites);
  const integrations = useAppSelector((state) => state.integrations.supportedIntegrations);
  const queries = useMemo(
    () =>
      favorites.map(({ contactId }) => ({
        ...contactQuery(integrations, contactId),
        enabled: ({ state }: { state: { data: unknown } }) => state.data === null,
      })),
    [favorites, integrations],
  );
  const isGone = useQueries({ queries, combine: toIsGone });
  // A CRM that has left the catalogue can't be asked any more.
  const invalidFavorites = favorites.filter(
    ({ contactId }, index) => isGone[index] || !splitContactId(integrations, contactId)[0],
  );
  return {
    invalidFavorites,
    deleteInvalidFavorites: () => dispatch(deleteFavorites(user.id, invalidFavorites)),
  };
}
