import { useCallback, useState } from 'react';
import { type LocalStorageKey, localStore } from '@/shared/localStore';

/**
 * State that is kept as JSON in local storage. It reads the key once, at the first render: another component or
 * window that writes the same key doesn't change it.
 */
export function useLocalStorageState<T>(key: LocalStorageKey, defaultValue: T): [T, (value: T) => void] {
  const [value, setValue] = useState(() => readStored(key, defaultValue));
  const store = useCallback(
    (next: T) => {
      setValue(next);
      localStore.setItem(key, JSON.stringify(next));
    },
    [key],
  );
  return [value, store];
}

function readStored<T>(key: LocalStorageKey, defaultValue: T): T {
  try {
    const stored = localStore.getItem(key);
    return stored ? JSON.parse(stored) : defaultValue;
  } catch {
    return defaultValue;
  }
}
