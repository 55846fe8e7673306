import { pauseSaving } from '@/renderer/store';
import { localStore } from '@/shared/localStore';

/** The running store would otherwise write its part back. */
export function clearLocalStorage() {
  pauseSaving();
  localStore.clear();
}
