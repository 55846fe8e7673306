import { type RefObject, useEffect, useRef } from 'react';
import { wait } from '@/renderer/core/waiting';
import { returnFocus } from '@/renderer/ui';
import type { CallOverlayState } from './callOverlayState';

const RETRY_MS = 100;
const ATTEMPTS = 10;
const IN_USE =
  'input, textarea, [contenteditable="true"], form, [role="dialog"], [role="menu"], [role="listbox"], [data-sonner-toaster]';

/**
 * Gives the card the focus when its call is dialled, accepted or being transferred, and with the first Tab while it rings,
 * as the call would be over before anybody had tabbed through the page. Whoever types or is in a dialog is left there.
 */
export function useCallCardFocus(
  overlayState: CallOverlayState,
  transferId: string | undefined,
): RefObject<HTMLElement | null> {
  const card = useRef<HTMLElement>(null);

  useEffect(() => {
    if (overlayState !== 'callIncoming') return;
    let hasLed = false;
    const leadThroughCard = (event: KeyboardEvent) => {
      const focused = document.activeElement;
      if (event.key !== 'Tab' || !card.current || !(focused instanceof HTMLElement)) return;
      if (card.current.contains(focused)) {
        const end = event.shiftKey ? card.current : [...card.current.querySelectorAll('button')].at(-1);
        if (focused !== end) return;
        returnFocus(card.current);
      } else {
        if (hasLed || focused.closest(IN_USE)) return;
        hasLed = true;
        card.current.focus({ preventScroll: true });
      }
      // What can't take the focus any more leaves it to the browser.
      if (document.activeElement !== focused) event.preventDefault();
    };
    document.addEventListener('keydown', leadThroughCard);
    return () => document.removeEventListener('keydown', leadThroughCard);
  }, [overlayState]);

  useEffect(() => {
    if (overlayState === 'callEnded') returnFocus(card.current);
  }, [overlayState]);

  useEffect(() => (overlayState === 'callActive' ? takeFocus(card) : undefined), [overlayState]);
  useEffect(() => (transferId ? takeFocus(card) : undefined), [transferId]);

  return card;
}

/** Returns how to stop it. */
function takeFocus(card: RefObject<HTMLElement | null>): () => void {
  const stopped = new AbortController();
  const take = async () => {
    // The omnibar that dialled may still be closing.
    for (let attempt = 0; attempt < ATTEMPTS; attempt++) {
      const focused = document.activeElement;
      if (card.current?.contains(focused)) return;
      if (!focused?.closest(IN_USE)) return card.current?.focus({ preventScroll: true });
      await wait(RETRY_MS, stopped.signal);
    }
  };
  take().catch(() => {});
  return () => stopped.abort();
}
