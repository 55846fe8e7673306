import { useEffect } from 'react';
import { holdInThisWindow } from '@/renderer/core/windowLocks';

/**
 * For text that only this page has. No write gets through while a page goes, so the browser asks before it reloads or
 * closes this one, and an expired login waits for the text.
 */
export function useReloadQuestion(isUnsaved: boolean): void {
  useEffect(() => (isUnsaved ? askBeforeReload() : undefined), [isUnsaved]);
}

/** The same for what outlives its component, until the returned function is called. */
export function askBeforeReload(): () => void {
  const ask = (event: BeforeUnloadEvent) => event.preventDefault();
  window.addEventListener('beforeunload', ask);
  const release = holdInThisWindow('window-at-work');
  return () => {
    window.removeEventListener('beforeunload', ask);
    release();
  };
}
