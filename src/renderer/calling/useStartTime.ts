import { useState } from 'react';

/** When the condition was first seen to hold; null while it doesn't. */
export function useStartTime(isHolding: boolean): number | null {
  const [startedAt, setStartedAt] = useState<number | null>(null);
  if (isHolding === (startedAt !== null)) return startedAt;
  const next = isHolding ? Date.now() : null;
  setStartedAt(next);
  return next;
}
