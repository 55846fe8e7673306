import { type RefObject, useEffect, useRef } from 'react';
import { isFocusTaken, offerFocus, returnFocus } from '@/renderer/ui';
import type { CallOverlayState } from './callOverlayState';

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
        if (hasLed || isFocusTaken()) return;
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
    if (overlayState === 'callActive') offerFocus(card.current);
  }, [overlayState]);
  useEffect(() => {
    if (transferId) offerFocus(card.current);
  }, [transferId]);

  return card;
}
