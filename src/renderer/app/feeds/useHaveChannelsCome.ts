import { useEffect, useState } from 'react';
import { whenIdle } from '@/renderer/core/waiting';
import { useAppSelector } from '@/renderer/store';

const CHANNELS_LIMIT_MS = 3000;
const DRAWING_LIMIT_MS = 500;

/** Dialling needs the channels, so all else gives way to them and their drawing; but not for long. */
export function useHaveChannelsCome(): boolean {
  const haveCome = useAppSelector(({ account }) => account.lastFetchedChannel !== null);
  const [isTurnOfOthers, setIsTurnOfOthers] = useState(false);
  useEffect(() => {
    const end = () => setIsTurnOfOthers(true);
    if (haveCome) return whenIdle(end, DRAWING_LIMIT_MS);
    const timer = setTimeout(end, CHANNELS_LIMIT_MS);
    return () => clearTimeout(timer);
  }, [haveCome]);
  return isTurnOfOthers;
}
