/*
 * Passes the user's favourites to the store with every change of their collection. On the way each
 * record gets its document id and, where needed, the integration's name in front of its contact
 * id.
 */
import { appLogger } from '@/renderer/core/logging';
import { collectionPaths } from '@/renderer/core/paths';
import { FavoriteDocumentSchema } from '@/renderer/data';
import type { AppDispatch } from '../rootReducer';
import { type Favorite, loadFavorites } from '../slices/favoritesSlice';
import { subscribeToCollection } from './subscribeToCollection';

/** Older favourites hold the CRM's own contact id. */
function withFavoriteIntegrationPrefix(favorite: Favorite): Favorite {
  const { id, contactId, integrationName } = favorite;
  // With the integration `crm`, the contact id `42` becomes `crm_42`, while `crm_42` comes back as
  // it is, so a second pass adds nothing.
  if (contactId.includes(integrationName)) return favorite;
  appLogger.log(`Adding integration prefix to favorite ${id} with contactId${contactId}`);
  // A copy is returned; the stored document isn't rewritten here.
  return { ...favorite, contactId: `${integrationName}_${contactId}` };
}

export const subscribeToFavorites = (dispatch: AppDispatch, uid: string): (() => void) =>
  subscribeToCollection({
    path: collectionPaths.favorites(uid),
    schema: FavoriteDocumentSchema,
    toRecord: (favorite, id) => withFavoriteIntegrationPrefix({ ...favorite, id }),
    describeInvalid: (id) => `Favorite ${id} has invalid format.`,
    errorText: 'Could not subscribe to Favorites in Firestore',
    onUpdate: (favorites) => dispatch(loadFavorites(favorites)),
  });
