/*
 * Adds, removes and renames a user's favourite contacts and answers questions about the list.
 * Adding and removing show the change in the store first, then write the document and end the
 * change according to the outcome. Renaming and other field updates write to the database alone
 * and don't touch the store. The questions are pure functions over the list they are given, and
 * toggling relies on them to choose between removing, refusing and adding.
 */
import { sha1 } from 'js-sha1';
import { loadDatabase } from '@/renderer/core/cloud';
import { getContactDisplayName } from '@/renderer/core/crm/contactNames';
import { type ContactRecord, removeIntegrationPrefix } from '@/renderer/core/crm/contactRecord';
import { appLogger } from '@/renderer/core/logging';
import { ECHO_LIMIT_MS } from '@/renderer/core/PendingValue';
import { documentPaths } from '@/renderer/core/paths';
import type { ContactScope, ContactSortOrder, FavoriteDocument } from '@/renderer/data';
import type { AppDispatch, RootState } from '../rootReducer';
import {
  beginFavoriteChange,
  endFavoriteChange,
  type Favorite,
  type FavoriteChange,
} from '../slices/favoritesSlice';

export const MAX_FAVORITES = 30;

/** Shows the change at once, and takes it back when the database refuses it. Answers whether it was saved. */
const changeFavorite =
  (uid: string, change: FavoriteChange) =>
  async (dispatch: AppDispatch): Promise<boolean> => {
    // The id names the document and isn't stored inside it; the remaining fields become its
    // content.
    const { id, ...fields } = change.favorite;
    dispatch(beginFavoriteChange(change));
    try {
      const { deleteDoc, doc, getDatabase, setDoc } = await loadDatabase();
      const reference = doc(getDatabase(), documentPaths.favorite(uid, id));
      await (change.isAdded ? setDoc(reference, fields) : deleteDoc(reference));
      // A saved change is ended only after the echo limit, a failed one at once. The answer
      // doesn't wait for this timer, so a caller learns of the success while the change is still
      // marked as begun.
      setTimeout(() => dispatch(endFavoriteChange({ ...change, hasFailed: false })), ECHO_LIMIT_MS);
      return true;
    } catch (error) {
      appLogger.error(`Could not ${change.isAdded ? 'create' : 'delete'} favorite in Firestore`, error);
      dispatch(endFavoriteChange({ ...change, hasFailed: true }));
      return false;
    }
  };

/**
 * The deletions run side by side without being awaited. A refused write ends as false inside
 * changeFavorite, so it neither stops the others nor leaves an unhandled rejection.
 */
export const deleteFavorites = (uid: string, favorites: readonly Favorite[]) => (dispatch: AppDispatch) => {
  for (const favorite of favorites) void dispatch(changeFavorite(uid, { favorite, isAdded: false }));
};

/**
 * An empty or absent name becomes null, so that a rename also clears a first or last name the
 * contact has lost.
 */
const namesOf = (contact: ContactRecord) => ({
  displayName: getContactDisplayName(contact).title,
  firstName: contact.firstName || null,
  lastName: contact.lastName || null,
});

/**
 * The new state is known at once, but isSaved resolves later, and to false when the change was
 * taken back.
 */
type ToggledFavorite = { isNowFavorite: boolean; isSaved: Promise<boolean> };

/** Answers nothing when the contact can't become a favourite. */
export const toggleFavorite =
  (uid: string, contact: ContactRecord) =>
  (dispatch: AppDispatch, getState: () => RootState): ToggledFavorite | undefined => {
    const { favorites } = getState().favorites;
    const existing = findFavorite(favorites, contact.source, contact.id);
    if (existing) {
      // Passes on the favourite from the list, not one built from the contact: its own id names
      // the document to delete, even if its contact id is written with a prefix and the given one
      // isn't.
      const isSaved = dispatch(changeFavorite(uid, { favorite: existing, isAdded: false }));
      return { isNowFavorite: false, isSaved };
    }
    if (findFavoriteObstacle(favorites, contact)) return undefined;
    const favorite = {
      // The same in every window, so that two that add the contact at once make one favourite.
      id: sha1(contact.id),
      contactId: contact.id,
      integrationName: contact.source,
      ...namesOf(contact),
      ...(contact.isTeam !== undefined && { isTeam: contact.isTeam }),
    };
    return { isNowFavorite: true, isSaved: dispatch(changeFavorite(uid, { favorite, isAdded: true })) };
  };

/**
 * Fields that aren't given keep their values. The update rejects when the favourite's document
 * doesn't exist, which leaves the handling to the caller.
 */
export async function updateFavorite(
  uid: string,
  favoriteId: string,
  fields: Partial<FavoriteDocument>,
): Promise<void> {
  const { doc, getDatabase, updateDoc } = await loadDatabase();
  await updateDoc(doc(getDatabase(), documentPaths.favorite(uid, favoriteId)), fields);
}

/** Favourites are sorted by the names stored with them, so these follow when the user changes the contact. */
export const renameFavorite =
  (uid: string, contact: ContactRecord) => (_dispatch: AppDispatch, getState: () => RootState) => {
    const favorite = findFavorite(getState().favorites.favorites, contact.source, contact.id);
    if (!favorite) return;
    // Nobody waits for this write. When it fails, the favourite keeps its former names and its
    // place in the order.
    updateFavorite(uid, favorite.id, namesOf(contact)).catch((error: unknown) =>
      appLogger.warn('Could not rename favorite', error),
    );
  };

// ---------- Questions about the list ----------

export const favoritesForContact = (favorites: readonly Favorite[], contact: { id: string }): Favorite[] =>
  favorites.filter(({ contactId }) => contactId === contact.id);

export function findFavorite(
  favorites: readonly Favorite[],
  integrationName: string,
  contactId: string,
): Favorite | null {
  // Both sides are compared without the integration's prefix, so a contact is found whether its id
  // was stored with or without it. The integration itself must match exactly, since two of them
  // may use the same raw id.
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

/** What keeps a contact from becoming a favourite. One that is a favourite can always be removed. */
export function findFavoriteObstacle(
  favorites: readonly Favorite[],
  { source, id, phoneNumbers }: ContactRecord,
): 'noNumber' | 'limit' | undefined {
  if (isFavorite(favorites, source, id)) return undefined;
  // The missing number is checked before the limit, so a contact without one gets 'noNumber' even
  // when the list is full.
  if (phoneNumbers.length === 0) return 'noNumber';
  // With 29 favourites one more fits; with 30 the next is refused.
  return favorites.length >= MAX_FAVORITES ? 'limit' : undefined;
}

/**
 * A favourite without isTeam counts as a person's. It passes for 'all' and is left out for 'team',
 * where true is required.
 */
export const favoriteScopeFilter =
  (scope: ContactScope) =>
  ({ isTeam = false }: Favorite): boolean =>
    scope === 'all' || isTeam === (scope === 'team');

function favoriteSortName(favorite: Favorite, sortField: ContactSortOrder): string {
  const { firstName, lastName, displayName = '' } = favorite;
  // Unless both names are there, the display name decides in either sort order. A contact with a
  // first name only is thus sorted by its display name, also when sorting by last name.
  if (!firstName || !lastName) return displayName;
  return sortField === 'LAST_NAME' ? lastName : firstName;
}

export const favoriteComparator = (sortField: ContactSortOrder) => (a: Favorite, b: Favorite) =>
  favoriteSortName(a, sortField).localeCompare(favoriteSortName(b, sortField));
