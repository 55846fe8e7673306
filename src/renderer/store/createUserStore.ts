import { configureStore, type EnhancedStore } from '@reduxjs/toolkit';
import { setAppStore } from './appStore';
import { callLoggingSlideoverMiddleware } from './callLogging/callLoggingSlideoverMiddleware';
import { restoreState, saveChanges, takeOverState } from './persistence/persistence';
import { type AppDispatch, type RootState, rootReducer } from './rootReducer';

export type { AppDispatch } from './rootReducer';
export type AppStore = Omit<EnhancedStore<RootState>, 'dispatch'> & { dispatch: AppDispatch; userId: string };

/** The store of one signed-in user, with all that this user's last run saved. It becomes `appStore`. */
export function createUserStore(userId: string): AppStore {
  const store = configureStore({
    reducer: (state: RootState | undefined, action) =>
      takeOverState.match(action) ? (action.payload as RootState) : rootReducer(state, action),
    preloadedState: restoreState(userId, rootReducer(undefined, { type: 'init' })),
    // The state holds callbacks, view elements and timestamps.
    middleware: (getDefaultMiddleware) =>
      getDefaultMiddleware({ serializableCheck: false }).concat(callLoggingSlideoverMiddleware),
  });
  const userStore = Object.assign(store, { userId });
  setAppStore(userStore);
  return userStore;
}

/** From now on saves the store's changes; returns the function that ends it. */
export const createPersistor = (store: AppStore): (() => void) => saveChanges(store.userId, store);
