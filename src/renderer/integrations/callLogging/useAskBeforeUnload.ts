import { useEffect } from 'react';
import { hasChangesToLose, useAppSelector } from '@/renderer/store';

/** The browser asks before it reloads or closes a page with changes that aren't pushed yet. */
export function useAskBeforeUnload(): void {
  const hasChanges = useAppSelector(hasChangesToLose);
  useEffect(() => {
    if (!hasChanges) return;
    const ask = (event: BeforeUnloadEvent) => event.preventDefault();
    window.addEventListener('beforeunload', ask);
    return () => window.removeEventListener('beforeunload', ask);
  }, [hasChanges]);
}
