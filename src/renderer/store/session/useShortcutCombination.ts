import { useContext, useSyncExternalStore } from 'react';
import { ReactReduxContext } from 'react-redux';
import { getDefaultShortcuts, type KeyCombination, type ShortcutId } from '@/renderer/core/shortcuts';
import type { RootState } from '../rootReducer';

const noSubscription = () => () => {};

/** The combination in force: the user's own, which may be empty, else the default. Works outside a store too. */
export function useShortcutCombination(id: ShortcutId): KeyCombination | undefined {
  const store = useContext(ReactReduxContext)?.store;
  const custom = useSyncExternalStore(
    store?.subscribe ?? noSubscription,
    () => (store?.getState() as RootState | undefined)?.settings.customShortcuts[id],
  );
  return custom ?? getDefaultShortcuts()[id];
}
