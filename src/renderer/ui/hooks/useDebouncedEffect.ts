import { type DependencyList, useEffect } from 'react';

/** Runs the effect once its dependencies have been still for `delayMs`, also once after mounting. */
export function useDebouncedEffect(
  effect: () => unknown,
  dependencies: DependencyList,
  delayMs: number,
): void {
  // biome-ignore lint/correctness/useExhaustiveDependencies: the caller says what counts as a change
  useEffect(() => {
    const timer = setTimeout(effect, delayMs);
    return () => clearTimeout(timer);
  }, [...dependencies, delayMs]);
}
