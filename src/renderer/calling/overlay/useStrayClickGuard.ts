import { type RefObject, useEffect } from 'react';

const findControl = ({ target }: MouseEvent) =>
  target instanceof Element ? (target.closest('button') ?? target) : null;

/**
 * A click can move the call's card, take it away or put another button in the place of the first. The second click of a
 * double-click then counts only where the first one was, and not for what lies there now.
 */
export function useStrayClickGuard(card: RefObject<HTMLElement | null>): void {
  useEffect(() => {
    let clicked: Element | null = null;
    const guard = (event: MouseEvent) => {
      const control = findControl(event);
      if (event.detail <= 1) {
        clicked = card.current?.contains(control) ? control : null;
      } else if (clicked && clicked !== control) {
        event.preventDefault();
        event.stopPropagation();
      }
    };
    const types = ['mousedown', 'click'] as const;
    // On the window: a dialog that sees a click begin on the document waits for its end, and takes the next one for it.
    for (const type of types) window.addEventListener(type, guard, true);
    return () => {
      for (const type of types) window.removeEventListener(type, guard, true);
    };
  }, [card]);
}
