import { useEffect } from 'react';

const isGone = (element: Element) => !element.isConnected || element.closest('[inert], :disabled') !== null;
const isFocusLost = () => document.activeElement === document.body;

/**
 * When the focused element goes away, as a deleted call does, the focus is nowhere and Tab starts over at the top of
 * the page. The area around it that is marked with `data-keeps-focus` takes the focus then, or else the main content,
 * unless a closing dialog or slide-over has found a place to return to.
 */
export function useFocusRescue(): void {
  useEffect(() => {
    /** The last one in the page itself. Dialogs and menus, which have a place of their own, only borrow the focus. */
    let focused: Element | undefined;
    let area: HTMLElement | null = null;
    const rescue = () => {
      if (!isFocusLost()) return;
      if (focused && isGone(focused)) {
        area?.focus({ preventScroll: true });
        if (isFocusLost()) document.getElementById('main-content')?.focus({ preventScroll: true });
      } else focused = undefined;
    };
    const onFocusIn = ({ target }: FocusEvent) => {
      if (!(target instanceof Element) || !target.closest('#root')) return;
      focused = target;
      area = target.closest<HTMLElement>('[data-keeps-focus]');
    };
    const onFocusOut = ({ relatedTarget }: FocusEvent) => {
      // Others return the focus in the next frame.
      if (!relatedTarget) requestAnimationFrame(() => requestAnimationFrame(rescue));
    };
    document.addEventListener('focusin', onFocusIn);
    document.addEventListener('focusout', onFocusOut);
    return () => {
      document.removeEventListener('focusin', onFocusIn);
      document.removeEventListener('focusout', onFocusOut);
    };
  }, []);
}
