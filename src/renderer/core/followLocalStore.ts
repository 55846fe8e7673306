import type { LocalStorageKey } from '@/shared/localStore';

/** Tells when another window has changed this value; returns the stop function. */
export function followLocalStore(key: LocalStorageKey, onChange: () => void): () => void {
  const hear = (event: StorageEvent) => {
    // Without a key everything has been cleared.
    if (event.key === key || event.key === null) onChange();
  };
  addEventListener('storage', hear);
  return () => removeEventListener('storage', hear);
}
