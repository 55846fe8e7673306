import { useEffect } from 'react';
import { useAppSelector } from '@/renderer/store';

/** Changes that aren't pushed yet live in this page alone, so the browser asks before it reloads or closes it. */
export function useAskBeforeUnload(): void {
  const hasChanges = useAppSelector(
    ({ callLogging }) => callLogging.hasChanges || Object.keys(callLogging.leftBehind).length > 0,
  );
  useEffect(() => {
    if (!hasChanges) return;
    const ask = (event: BeforeUnloadEvent) => event.preventDefault();
    window.addEventListener('beforeunload', ask);
    return () => window.removeEventListener('beforeunload', ask);
  }, [hasChanges]);
}
