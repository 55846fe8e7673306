import { type RefObject, useEffect, useRef } from 'react';
import { isTyping } from '@/renderer/core/isTyping';
import { returnFocus } from '../focus/focusMemory';

/**
 * Moves the focus into the container when it opens, and back when it closes. It can do both by itself, as for the review of a
 * call, so the caret stays where somebody is typing.
 */
export function useFocusHandOver(container: RefObject<HTMLElement | null>, isOpen: boolean): void {
  const wasOpen = useRef(isOpen);
  useEffect(() => {
    if (wasOpen.current === isOpen) return;
    wasOpen.current = isOpen;
    if (!isOpen) returnFocus(container.current);
    else if (!isTyping()) container.current?.focus({ preventScroll: true });
  }, [isOpen, container]);
}
