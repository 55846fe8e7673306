import EventEmitter from 'eventemitter3';
import { useState } from 'react';
import { localStore } from '@/shared/localStore';
import { useEmitterEvent } from '../hooks/useEmitterEvent';

const hintEvents = new EventEmitter<{ hideFeatureHint: (id: string) => void }>();

/** Dismisses the hint wherever it is shown. */
export const dismissFeatureHint = (id: string) => {
  hintEvents.emit('hideFeatureHint', id);
};

const storageKey = (id: string) => `feature-hint-${id}` as const;
const isDismissed = (id: string) => localStore.getItem(storageKey(id)) === 'true';

/** Whether the hint is still to be shown, and what ends that for good. */
export function useFeatureHint(id: string) {
  const [dismissedId, setDismissedId] = useState<string>();

  useEmitterEvent(hintEvents, 'hideFeatureHint', (hiddenId) => {
    if (hiddenId !== id) return;
    localStore.setItem(storageKey(id), 'true');
    setDismissedId(id);
  });

  return { isVisible: dismissedId !== id && !isDismissed(id), dismiss: () => dismissFeatureHint(id) };
}
