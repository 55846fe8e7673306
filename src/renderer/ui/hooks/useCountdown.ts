import { useEffect, useMemo, useSyncExternalStore } from 'react';
import { type CountdownSnapshot, CountdownStore } from './CountdownStore';
import { useLatestCallback } from './useLatestCallback';

/** A countdown for as long as the component lives, not yet started. A new duration makes a new one. */
export function useCountdown(duration: number, onEnd: () => void) {
  const end = useLatestCallback(onEnd);
  const countdown = useMemo(() => new CountdownStore(duration, end), [duration, end]);
  useEffect(() => () => countdown.dispose(), [countdown]);
  return countdown;
}

const subscribeToNothing = () => () => {};

export const useCountdownSnapshot = (countdown?: CountdownStore): CountdownSnapshot | undefined =>
  useSyncExternalStore(countdown?.subscribe ?? subscribeToNothing, () => countdown?.getSnapshot());
