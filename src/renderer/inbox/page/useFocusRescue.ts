import { useEffect, useEffectEvent } from 'react';

const isGone = (element: Element) => !element.isConnected || element.closest('[inert]') !== null;

/**
 * When the focused element goes away, as a deleted call does, the focus is nowhere and Tab starts over at the top of
 * the page. `takeFocus` runs then, unless a closing dialog or slide-over has found a place to return to.
 */
export function useFocusRescue(takeFocus: () => void): void {
  const rescue = useEffectEvent((lost: EventTarget | null) => {
    if (document.activeElement === document.body && lost instanceof Element && isGone(lost)) takeFocus();
  });
  useEffect(() => {
    const onFocusOut = ({ target, relatedTarget }: FocusEvent) => {
      // Others return the focus in the next frame.
      if (!relatedTarget) requestAnimationFrame(() => requestAnimationFrame(() => rescue(target)));
    };
    document.addEventListener('focusout', onFocusOut);
    return () => document.removeEventListener('focusout', onFocusOut);
  }, []);
}
