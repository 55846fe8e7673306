import { type RefObject, useEffect, useRef } from 'react';

interface FocusRestoreOptions {
  isOpen: boolean;
  containerRef: RefObject<HTMLElement | null>;
}

/** Moves the focus into the container when it opens, and back to where it was when it closes. */
export function useFocusRestoreOnOpen({ isOpen, containerRef }: FocusRestoreOptions) {
  const wasOpen = useRef(isOpen);
  const opener = useRef<Element>(null);

  useEffect(() => {
    if (wasOpen.current === isOpen) return;
    wasOpen.current = isOpen;
    if (isOpen) {
      opener.current = document.activeElement;
      containerRef.current?.focus();
      return;
    }
    if (opener.current instanceof HTMLElement && opener.current.isConnected) opener.current.focus();
    opener.current = null;
  }, [isOpen, containerRef]);
}
