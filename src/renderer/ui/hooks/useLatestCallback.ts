import { useCallback, useLayoutEffect, useRef } from 'react';

/** A function that never changes and always does what the last render wanted. Rows that get it render once. */
export function useLatestCallback<Args extends unknown[]>(callback: (...args: Args) => void) {
  const latest = useRef(callback);
  useLayoutEffect(() => {
    latest.current = callback;
  });
  return useCallback((...args: Args) => latest.current(...args), []);
}
