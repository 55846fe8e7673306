import { pauseSaving } from '@/renderer/store/persistence';

/** The running store would otherwise write its part back. */
export function clearLocalStorage() {
  pauseSaving();
  localStorage.clear();
}
