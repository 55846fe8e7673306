import { useEffect, useEffectEvent } from 'react';

const isGone = (element: Element) => !element.isConnected || element.closest('[inert]') !== null;

/**
 * When the focused element goes away, as a deleted call does, the focus is nowhere and Tab starts over at the top of
 * the page. `takeFocus` runs then, unless a closing dialog or slide-over has found a place to return to.
 */
export function useFocusRescue(takeFocus: () => void): void {
  const rescue = useEffectEvent(takeFocus);
  useEffect(() => {
    const app = document.getElementById('root');
    /** The last one in the page itself. Dialogs and menus, which have a place of their own, only borrow the focus. */
    let focused: Element | null = null;
    const check = () => {
      if (document.activeElement !== document.body) return;
      if (focused && isGone(focused)) rescue();
      else focused = null;
    };
    const onFocusIn = ({ target }: FocusEvent) => {
      if (!(target instanceof Element) || !app?.contains(target)) return;
      // The call card looks after its own.
      focused = target.closest('[data-keeps-focus]') ? null : target;
    };
    const onFocusOut = ({ relatedTarget }: FocusEvent) => {
      // Others return the focus in the next frame.
      if (!relatedTarget) requestAnimationFrame(() => requestAnimationFrame(check));
    };
    document.addEventListener('focusin', onFocusIn);
    document.addEventListener('focusout', onFocusOut);
    return () => {
      document.removeEventListener('focusin', onFocusIn);
      document.removeEventListener('focusout', onFocusOut);
    };
  }, []);
}
