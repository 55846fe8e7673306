import { useSyncExternalStore } from 'react';
import { getClockGapMs, onClockGapChange } from '@/renderer/core/http';
import { useNow } from './useNow';

/** The current time by the service's clock, for times that the service has set. */
export function useServiceNow(intervalMs: number): Date {
  const gapMs = useSyncExternalStore(onClockGapChange, getClockGapMs);
  return new Date(useNow(intervalMs).now.getTime() + gapMs);
}
