import { useEffect, useMemo, useRef, useSyncExternalStore } from 'react';
import { type CountdownSnapshot, CountdownStore } from './CountdownStore';

/** A countdown for as long as the component lives, not yet started. A new duration makes a new one. */
export function useCountdown(duration: number, onEnd: () => void) {
  const latestOnEnd = useRef(onEnd);
  useEffect(() => {
    latestOnEnd.current = onEnd;
  });
  const countdown = useMemo(() => new CountdownStore(duration, () => latestOnEnd.current()), [duration]);
  useEffect(() => () => countdown.dispose(), [countdown]);
  return countdown;
}

const subscribeToNothing = () => () => {};

export const useCountdownSnapshot = (countdown?: CountdownStore): CountdownSnapshot | undefined =>
  useSyncExternalStore(countdown?.subscribe ?? subscribeToNothing, () => countdown?.getSnapshot());
