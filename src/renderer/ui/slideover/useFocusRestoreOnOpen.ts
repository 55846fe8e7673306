import { type RefObject, useEffect, useRef } from 'react';
import { isTyping } from '../isTyping';

interface FocusRestoreOptions {
  isOpen: boolean;
  containerRef: RefObject<HTMLElement | null>;
}

/** Whether the focus is in the page beside the container, and not in a menu or dialog that it has opened. */
const isBeside = (container: Element | null, focused: Element | null) =>
  focused !== document.body &&
  !container?.contains(focused) &&
  !focused?.closest('[role="dialog"], [role="alertdialog"], [role="menu"]');

/**
 * Moves the focus into the container when it opens, and back to where it was when it closes. It can do both by itself,
 * as for the review of a call, so the caret stays where somebody is typing, and the focus on the card of a call that has just
 * been accepted.
 */
export function useFocusRestoreOnOpen({ isOpen, containerRef }: FocusRestoreOptions) {
  const wasOpen = useRef(isOpen);
  const opener = useRef<Element>(null);

  useEffect(() => {
    if (wasOpen.current === isOpen) return;
    wasOpen.current = isOpen;
    const place = isOpen ? containerRef.current : opener.current;
    opener.current = isOpen ? document.activeElement : null;
    if (!isOpen && isBeside(containerRef.current, document.activeElement)) return;
    if (!isTyping() && place instanceof HTMLElement && place.isConnected)
      place.focus({ preventScroll: isOpen });
  }, [isOpen, containerRef]);
}
