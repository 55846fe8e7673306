import { useMemo } from 'react';
import { type Favorite, favoriteComparator, useAppSelector, useCurrentUser } from '@/renderer/store';

/** The user's favourites, by the name that the user sorts contacts by. */
export function useSortedFavorites(): Favorite[] {
  const { sortContactsBy = 'FIRST_NAME' } = useCurrentUser();
  const favorites = useAppSelector((state) => state.favorites.favorites);
  return useMemo(() => favorites.toSorted(favoriteComparator(sortContactsBy)), [favorites, sortContactsBy]);
}
