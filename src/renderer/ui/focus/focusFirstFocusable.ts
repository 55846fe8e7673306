/** It joins the tab order a moment after it is drawn, and its group would lose its tab stop by a focus before that. */
const CHOSEN_RADIO = '[role="radio"][aria-checked="true"]:not([disabled])';

const FOCUSABLE_SELECTOR = [
  CHOSEN_RADIO,
  'a[href]',
  ...['button', 'input', 'select', 'textarea'].map((tag) => `${tag}:not([disabled])`),
  '[tabindex]:not([tabindex="-1"])',
].join(', ');

/** Focuses the first element inside that takes the focus, skipping hidden and inert ones; false when none does. */
export function focusFirstFocusable(container: Element | null | undefined, options?: FocusOptions): boolean {
  const candidates = container?.querySelectorAll<HTMLElement>(FOCUSABLE_SELECTOR) ?? [];
  return Array.from(candidates).some((element) => {
    // Such as the tabs that aren't chosen.
    if (element.getAttribute('tabindex') === '-1') {
      if (!element.matches(CHOSEN_RADIO)) return false;
      queueMicrotask(() => element.focus(options));
      return true;
    }
    element.focus(options);
    return document.activeElement === element;
  });
}
