import { useEffect, useEffectEvent } from 'react';

type Start = () => () => void;
type Inputs = readonly (string | number | boolean | null | undefined)[];

/** Runs a listener as long as all its inputs are known, and anew whenever one changes. */
export function useFeed(start: Start, inputs: Inputs): void {
  const startFeed = useEffectEvent(start);
  const key = inputs.some((input) => input === undefined || input === null) ? null : JSON.stringify(inputs);
  useEffect(() => (key === null ? undefined : startFeed()), [key]);
}
