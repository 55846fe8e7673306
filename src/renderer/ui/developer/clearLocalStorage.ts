import { pauseSaving } from '@/renderer/store';

/** The running store would otherwise write its part back. */
export function clearLocalStorage() {
  pauseSaving();
  localStorage.clear();
}
