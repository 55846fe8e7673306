import { useEffect, useEffectEvent } from 'react';

/** A busy or hidden page may not be idle for a long time. */
const IDLE_LIMIT_MS = 2000;

type Start = () => () => void;
type Inputs = readonly (string | number | boolean | null | undefined)[];

/** Runs a listener as long as all its inputs are known, and anew whenever one changes. */
export function useFeed(start: Start, inputs: Inputs): void {
  const startFeed = useEffectEvent(start);
  const key = inputs.some((input) => input === undefined || input === null) ? null : JSON.stringify(inputs);
  useEffect(() => (key === null ? undefined : startFeed()), [key]);
}

/** The same for listeners that no first view waits for. */
export function useIdleFeed(start: Start, inputs: Inputs): void {
  useFeed(() => {
    let stop: (() => void) | undefined;
    const begin = () => {
      stop = start();
    };
    const request = requestIdleCallback(begin, { timeout: IDLE_LIMIT_MS });
    return () => {
      cancelIdleCallback(request);
      stop?.();
    };
  }, inputs);
}
