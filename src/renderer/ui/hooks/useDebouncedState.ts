import { type Dispatch, type SetStateAction, useState } from 'react';
import { useDebouncedEffect } from './useDebouncedEffect';

const DEBOUNCED_STATE_DELAY_MS = 500;

/** A state whose published value follows once the immediate one has been still for `delayMs`. */
export function useDebouncedState<Value>(
  initial: Value,
  delayMs = DEBOUNCED_STATE_DELAY_MS,
): [published: Value, set: Dispatch<SetStateAction<Value>>, immediate: Value] {
  const [immediate, setImmediate] = useState(initial);
  const [published, setPublished] = useState(initial);
  useDebouncedEffect(() => setPublished(immediate), [immediate], delayMs);
  return [published, setImmediate, immediate];
}
