import EventEmitter from 'eventemitter3';
import { useEffect, useSyncExternalStore } from 'react';
import { settingsEvents } from '@/renderer/core/platform';
import { holdInThisWindow } from '@/renderer/core/windowLocks';

const questions = new EventEmitter<{ changed: () => void }>();
let reasonsToAsk = 0;

function addReasons(count: number) {
  reasonsToAsk += count;
  questions.emit('changed');
}

/**
 * For a call, and for text that only this page has: no write gets through while a page goes. So the browser asks before
 * it reloads or closes this one, and an expired login waits.
 */
export function useReloadQuestion(isNeeded: boolean): void {
  useEffect(() => (isNeeded ? askBeforeReload() : undefined), [isNeeded]);
}

/** The same for what outlives its component, until the returned function is called. */
export function askBeforeReload(): () => void {
  const ask = (event: BeforeUnloadEvent) => event.preventDefault();
  const stopAsking = () => window.removeEventListener('beforeunload', ask);
  window.addEventListener('beforeunload', ask);
  // The app has asked by then.
  settingsEvents.once('restarting', stopAsking);
  const release = holdInThisWindow('window-at-work');
  addReasons(1);
  return () => {
    stopAsking();
    settingsEvents.off('restarting', stopAsking);
    release();
    addReasons(-1);
  };
}

function followQuestions(onChange: () => void) {
  questions.on('changed', onChange);
  return () => void questions.off('changed', onChange);
}

/** Whether anything in this window makes the browser ask. */
export const useIsReloadAsked = (): boolean => useSyncExternalStore(followQuestions, () => reasonsToAsk > 0);
