import { loadDatabase } from '@/renderer/core/cloud';
import { getContactDisplayName } from '@/renderer/core/crm/contactNames';
import { type ContactRecord, removeIntegrationPrefix } from '@/renderer/core/crm/contactRecord';
import { appLogger } from '@/renderer/core/logging';
import { collectionPaths, documentPaths } from '@/renderer/core/paths';
import type { ContactScope, ContactSortOrder, FavoriteDocument } from '@/renderer/data';
import type { Favorite } from '../slices/favoritesSlice';

export const MAX_FAVORITES = 30;

/** Doesn't check the limit; callers do. */
export async function addFavorite(uid: string, favorite: FavoriteDocument): Promise<void> {
  const { addDoc, collection, getDatabase } = await loadDatabase();
  await addDoc(collection(getDatabase(), collectionPaths.favorites(uid)), favorite);
}

export async function deleteFavorite(uid: string, favoriteId: string): Promise<void> {
  const { deleteDoc, doc, getDatabase } = await loadDatabase();
  await deleteDoc(doc(getDatabase(), documentPaths.favorite(uid, favoriteId)));
}

export async function updateFavorite(
  uid: string,
  favoriteId: string,
  fields: Partial<FavoriteDocument>,
): Promise<void> {
  const { doc, getDatabase, updateDoc } = await loadDatabase();
  await updateDoc(doc(getDatabase(), documentPaths.favorite(uid, favoriteId)), fields);
}

export const setFavoriteIsTeam = (uid: string, favoriteId: string, isTeam: boolean): Promise<void> =>
  updateFavorite(uid, favoriteId, { isTeam });

/** The listener brings the result; nobody waits for the write. */
export function toggleFavorite(
  user: { id: string },
  existing: Favorite | null | undefined,
  contact: ContactRecord,
  favoriteCount: number,
): void {
  if (existing) {
    deleteFavorite(user.id, existing.id).catch((error) =>
      appLogger.error('Could not delete favorite in Firestore', error),
    );
  } else if (favoriteCount < MAX_FAVORITES) {
    addFavorite(user.id, {
      contactId: contact.id,
      integrationName: contact.source,
      displayName: getContactDisplayName(contact).title,
      firstName: contact.firstName || null,
      lastName: contact.lastName || null,
      ...(contact.isTeam !== undefined && { isTeam: contact.isTeam }),
    }).catch((error) => appLogger.error('Could not create favorite in Firestore', error));
  }
}

// ---------- Questions about the list ----------

export const favoritesForContact = (favorites: readonly Favorite[], contact: { id: string }): Favorite[] =>
  favorites.filter(({ contactId }) => contactId === contact.id);

export function findFavorite(
  favorites: readonly Favorite[],
  integrationName: string,
  contactId: string,
): Favorite | null {
  const rawId = removeIntegrationPrefix(integrationName, contactId);
  return (
    favorites.find(
      (favorite) =>
        favorite.integrationName === integrationName &&
        removeIntegrationPrefix(integrationName, favorite.contactId) === rawId,
    ) ?? null
  );
}

export const isFavorite = (
  favorites: readonly Favorite[],
  integrationName: string,
  contactId: string,
): boolean => findFavorite(favorites, integrationName, contactId) !== null;

export const favoriteScopeFilter =
  (scope: ContactScope) =>
  ({ isTeam = false }: Favorite): boolean =>
    scope === 'all' || isTeam === (scope === 'team');

export function favoriteSortName(favorite: Favorite, sortField: ContactSortOrder): string {
  const { firstName, lastName, displayName = '' } = favorite;
  if (!firstName || !lastName) return displayName;
  return sortField === 'LAST_NAME' ? lastName : firstName;
}

export const favoriteComparator = (sortField: ContactSortOrder) => (a: Favorite, b: Favorite) =>
  favoriteSortName(a, sortField).localeCompare(favoriteSortName(b, sortField));
