import { createSlice, type PayloadAction } from '@reduxjs/toolkit';
import type { FavoriteDocument } from '@/renderer/data';

export type Favorite = FavoriteDocument & { id: string };
export type FavoritesState = { favorites: Favorite[]; favoritesViewOpened: boolean };

const favoritesSlice = createSlice({
  name: 'favorites',
  initialState: { favorites: [], favoritesViewOpened: true } as FavoritesState,
  reducers: {
    loadFavorites(state, { payload }: PayloadAction<Favorite[]>) {
      state.favorites = payload;
    },
    toggleFavoritesView(state) {
      state.favoritesViewOpened = !state.favoritesViewOpened;
    },
  },
});

export const favoritesReducer = favoritesSlice.reducer;
export const { loadFavorites, toggleFavoritesView } = favoritesSlice.actions;
