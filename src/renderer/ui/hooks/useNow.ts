import { useEffect, useState } from 'react';

const DEFAULT_INTERVAL_MS = 30_000;

/** The current time for relative dates. The interval is fixed at the first render. */
export function useNow(intervalMs = DEFAULT_INTERVAL_MS) {
  const [fixedIntervalMs] = useState(intervalMs);
  const [now, setNow] = useState(() => new Date());
  useEffect(() => {
    const timer = setInterval(() => setNow(new Date()), fixedIntervalMs);
    return () => clearInterval(timer);
  }, [fixedIntervalMs]);
  return { now };
}
