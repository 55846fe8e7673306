import { type RefObject, useEffect, useRef } from 'react';
import { isTyping } from '../isTyping';

interface FocusRestoreOptions {
  isOpen: boolean;
  containerRef: RefObject<HTMLElement | null>;
}

/**
 * Moves the focus into the container when it opens, and back to where it was when it closes. It can do both by itself,
 * as for the review of a call, so the caret stays where somebody is typing.
 */
export function useFocusRestoreOnOpen({ isOpen, containerRef }: FocusRestoreOptions) {
  const wasOpen = useRef(isOpen);
  const opener = useRef<Element>(null);

  useEffect(() => {
    if (wasOpen.current === isOpen) return;
    wasOpen.current = isOpen;
    const place = isOpen ? containerRef.current : opener.current;
    opener.current = isOpen ? document.activeElement : null;
    if (!isTyping() && place instanceof HTMLElement && place.isConnected)
      place.focus({ preventScroll: isOpen });
  }, [isOpen, containerRef]);
}
