import { type RefObject, useEffect, useRef } from 'react';
import { wait } from '@/renderer/core/waiting';

const RETRY_MS = 100;
const ATTEMPTS = 10;
const IN_USE = 'input, textarea, [contenteditable="true"], [role="dialog"], [role="menu"]';

/** Gives the card the focus when its call is dialled or accepted, unless somebody types or is in a dialog. */
export function useFocusOnActiveCall(isCallActive: boolean): RefObject<HTMLElement | null> {
  const card = useRef<HTMLElement>(null);
  useEffect(() => {
    if (!isCallActive) return;
    const ended = new AbortController();
    const take = async () => {
      // The omnibar that dialled may still be closing.
      for (let attempt = 0; attempt < ATTEMPTS; attempt++) {
        const focused = document.activeElement;
        if (card.current?.contains(focused)) return;
        if (!focused?.closest(IN_USE)) return card.current?.focus({ preventScroll: true });
        await wait(RETRY_MS, ended.signal);
      }
    };
    take().catch(() => {});
    return () => ended.abort();
  }, [isCallActive]);
  return card;
}
