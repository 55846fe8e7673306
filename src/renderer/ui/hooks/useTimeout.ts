import { useEffect, useEffectEvent } from 'react';

/** Calls the latest callback once after the delay. A new delay starts anew; none, or 0, stops the timer. */
export function useTimeout(callback: () => void, delayMs?: number | null) {
  const onTimeout = useEffectEvent(callback);
  useEffect(() => {
    if (!delayMs) return;
    const timer = setTimeout(() => onTimeout(), delayMs);
    return () => clearTimeout(timer);
  }, [delayMs]);
}
