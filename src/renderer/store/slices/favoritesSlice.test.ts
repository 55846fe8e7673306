/*
 * Replays user changes and listener reports through the reducer and checks which favourites are
 * shown in the end. Each case starts from a reported list that holds just 'a'.
 */
import { expect, test } from 'vitest';
import { beginFavoriteChange, favoritesReducer, loadFavorites } from './favoritesSlice';

const favorite = (id: string) => ({ id, contactId: `CRM_${id}`, integrationName: 'CRM' });
const isAdded = (id: string) => beginFavoriteChange({ favorite: favorite(id), isAdded: true });
const isRemoved = (id: string) => beginFavoriteChange({ favorite: favorite(id), isAdded: false });
const listenerReports = (...ids: string[]) => loadFavorites(ids.map(favorite));

test.each([
  {
    name: 'a list from before shows no change undone',
    actions: [isAdded('b'), isRemoved('a'), listenerReports('a')],
    shown: 'b',
  },
  {
    name: 'another window may remove what was just added',
    actions: [isAdded('b'), listenerReports('a', 'b'), listenerReports('a')],
    shown: 'a',
  },
  {
    name: 'what came and went stays away while its coming is reported',
    actions: [isAdded('b'), isRemoved('b'), listenerReports('a'), listenerReports('a', 'b')],
    shown: 'a',
  },
])('$name', ({ actions, shown }) => {
  // The undefined seed makes the reducer begin with its own initial state. In the last case the
  // report 'a,b' confirms that 'b' was added, yet its removal is still pending, so 'a' remains.
  const state = [listenerReports('a'), ...actions].reduce(favoritesReducer, undefined);
  expect(state?.favorites.map(({ id }) => id).join()).toBe(shown);
});
