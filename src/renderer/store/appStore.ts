import type { AppStore } from './createUserStore';

/**
 * The signed-in user's store for code that is no screen. It imports no slice, so that everything may
 * import it. Unset before the first sign-in.
 */
export let appStore: AppStore;

export function setAppStore(store: AppStore): void {
  appStore = store;
}
