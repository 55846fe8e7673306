import { useDeferredValue, useState } from 'react';
import { useAppSelector } from '@/renderer/store';
import { useTimeout } from '@/renderer/ui';

const CHANNELS_LIMIT_MS = 3000;

/** Dialling needs the channels, so all else gives way to them; but not for long, should they fail to come. */
export function useHaveChannelsCome(): boolean {
  const haveCome = useAppSelector(({ account }) => account.lastFetchedChannel !== null);
  const [isOverdue, setIsOverdue] = useState(false);
  useTimeout(() => setIsOverdue(true), haveCome ? null : CHANNELS_LIMIT_MS);
  // Deferred, so that they are drawn first.
  return useDeferredValue(haveCome || isOverdue);
}
