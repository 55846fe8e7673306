import { useEffect } from 'react';
import { findOpenDialog } from './findOpenDialog';

const isGone = (element: Element) => !element.isConnected || element.closest('[inert], :disabled') !== null;
/** The open dialog that lies above this. A call's card and notices, which are live regions, can lie above dialogs. */
const findDialogAbove = (element: Element) => (element.closest('[aria-live]') ? undefined : findOpenDialog());
const isFocusLost = () => document.activeElement === document.body;

/**
 * When the focused element goes away, as a deleted call does, the focus is nowhere and Tab starts over at the top of
 * the page. The area around it that is marked with `data-keeps-focus` takes the focus then, or else the main content,
 * unless a closing dialog or slide-over has found a place to return to. What would get it below an open dialog, such as
 * a call's review or the page beside a call's card, leaves it to the dialog, and has it when the opener of that is gone:
 * a slide-over that closes with the question about it returns the focus before the question does.
 */
export function useFocusRescue(): void {
  useEffect(() => {
    /** The last one in the page itself. Dialogs and menus, which have a place of their own, only borrow the focus. */
    let focused: Element | undefined;
    let area: HTMLElement | null = null;
    let leftToDialog: HTMLElement | null = null;
    const rescue = () => {
      if (!isFocusLost()) return;
      if (focused && isGone(focused)) {
        for (const place of [leftToDialog, area, document.getElementById('main-content')]) {
          if (isFocusLost()) place?.focus({ preventScroll: true });
        }
      } else focused = undefined;
    };
    const onFocusIn = ({ target, relatedTarget }: FocusEvent) => {
      if (!(target instanceof HTMLElement) || !target.closest('#root')) return;
      const dialog = findDialogAbove(target);
      leftToDialog = dialog ? target : null;
      if (dialog) {
        const wasInside = relatedTarget instanceof HTMLElement && dialog.contains(relatedTarget);
        return (wasInside ? relatedTarget : dialog).focus({ preventScroll: true });
      }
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
