/*
 * Shows the user's favourite changes at once, before the database confirms them. A change is
 * queued and applied when it begins; each list from the listener then drops the queued changes it
 * already reflects and has the rest applied on top. When a change ends it leaves the queue, and a
 * failed one is undone in the shown list.
 */
import { createSlice, type PayloadAction } from '@reduxjs/toolkit';
import type { FavoriteDocument } from '@/renderer/data';

export type Favorite = FavoriteDocument & { id: string };
export type FavoriteChange = { favorite: Favorite; isAdded: boolean };
type FavoritesState = {
  /** What the database holds, with the pending changes applied. */
  favorites: Favorite[];
  /** The user's own changes that the listener hasn't reported yet, oldest first. */
  pendingChanges: FavoriteChange[];
  favoritesViewOpened: boolean;
};

function applyChange(favorites: Favorite[], { favorite, isAdded }: FavoriteChange): Favorite[] {
  // Applying a change twice does no harm: removing an absent favourite or adding a present one
  // leaves the same entries.
  if (!isAdded) return favorites.filter(({ id }) => id !== favorite.id);
  return favorites.some(({ id }) => id === favorite.id) ? favorites : [...favorites, favorite];
}

/** A list that lacks a favourite's earlier change was read before the later ones too. */
function withoutReportedChanges(changes: FavoriteChange[], reported: Favorite[]): FavoriteChange[] {
  const reportedIds = new Set(reported.map(({ id }) => id));
  const lateIds = new Set<string>();
  // Relies on the oldest-first order. With 'b' added and then removed, a list without 'b' makes
  // the addition late, and the removal is kept along with it although the list seems to match.
  return changes.filter(({ favorite: { id }, isAdded }) => {
    if (reportedIds.has(id) !== isAdded) lateIds.add(id);
    return lateIds.has(id);
  });
}

const favoritesSlice = createSlice({
  name: 'favorites',
  initialState: { favorites: [], pendingChanges: [], favoritesViewOpened: true } as FavoritesState,
  reducers: {
    loadFavorites(state, { payload }: PayloadAction<Favorite[]>) {
      // Must come before the next line, which rebuilds the list from the changes that are left.
      state.pendingChanges = withoutReportedChanges(state.pendingChanges, payload);
      state.favorites = state.pendingChanges.reduce(applyChange, payload);
    },
    beginFavoriteChange(state, { payload }: PayloadAction<FavoriteChange>) {
      state.pendingChanges.push(payload);
      state.favorites = applyChange(state.favorites, payload);
    },
    endFavoriteChange(state, { payload }: PayloadAction<FavoriteChange & { hasFailed: boolean }>) {
      const { favorite, isAdded, hasFailed } = payload;
      state.pendingChanges = state.pendingChanges.filter(
        (change) => change.favorite.id !== favorite.id || change.isAdded !== isAdded,
      );
      // The opposite change undoes it. A favourite whose removal failed comes back at the end of
      // the list, not in its old place.
      if (hasFailed) state.favorites = applyChange(state.favorites, { favorite, isAdded: !isAdded });
    },
  },
});

export const favoritesReducer = favoritesSlice.reducer;
export const { beginFavoriteChange, endFavoriteChange, loadFavorites } = favoritesSlice.actions;
