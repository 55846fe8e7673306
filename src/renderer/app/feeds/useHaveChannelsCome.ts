import { useEffect, useState } from 'react';
import { whenIdle } from '@/renderer/core/waiting';
import { useAppSelector } from '@/renderer/store';
import { useTimeout } from '@/renderer/ui';

const CHANNELS_LIMIT_MS = 3000;
const DRAWING_LIMIT_MS = 500;

/** Dialling needs the channels, so all else gives way to them and their drawing; but not for long. */
export function useHaveChannelsCome(): boolean {
  const haveCome = useAppSelector(({ account }) => account.lastFetchedChannel !== null);
  const [isTurnOfOthers, setIsTurnOfOthers] = useState(false);
  useEffect(
    () => (haveCome ? whenIdle(() => setIsTurnOfOthers(true), DRAWING_LIMIT_MS) : undefined),
    [haveCome],
  );
  useTimeout(() => setIsTurnOfOthers(true), haveCome ? null : CHANNELS_LIMIT_MS);
  return isTurnOfOthers;
}
