import { useEffect } from 'react';

/** Brings all of it into sight, or where that is too narrow or low, its beginning: a row has its name there. */
function show(element: HTMLElement): void {
  const { top, left } = element.getBoundingClientRect();
  const position: ScrollIntoViewOptions = { block: 'nearest', inline: 'nearest' };
  for (let box = element.parentElement; box; box = box.parentElement) {
    if (getComputedStyle(box).overflow === 'visible') continue;
    const edge = box.getBoundingClientRect();
    if (edge.top > top) position.block = 'start';
    if (edge.left > left) position.inline = 'start';
  }
  element.scrollIntoView(position);
}

/** A page that has moved aside for one of its controls comes back once the focus has left it, such as for the slide-over. */
function moveBack(from: EventTarget | null, to: Element): void {
  let box = from instanceof Element ? from.parentElement : null;
  for (; box && !box.contains(to); box = box.parentElement) box.scrollLeft = 0;
}

/**
 * Shows what the keyboard leads to. The browser leaves a control that is partly hidden where it is, and of one that is larger
 * than what a call's card or a slide-over leaves free it shows the middle.
 */
export function useFocusInSight(): void {
  useEffect(() => {
    let isByKey = false;
    const rememberInput = ({ type }: Event) => {
      isByKey = type === 'keydown';
    };
    const onFocusIn = ({ target, relatedTarget }: FocusEvent) => {
      // A menu or dialog only borrows the focus, and lies beside its button.
      if (target instanceof Element && target.closest('#root')) moveBack(relatedTarget, target);
      // Areas that only scripts can focus would move the page as a whole.
      if (isByKey && target instanceof HTMLElement && target.tabIndex >= 0) show(target);
    };
    document.addEventListener('keydown', rememberInput, true);
    document.addEventListener('pointerdown', rememberInput, true);
    document.addEventListener('focusin', onFocusIn);
    return () => {
      document.removeEventListener('keydown', rememberInput, true);
      document.removeEventListener('pointerdown', rememberInput, true);
      document.removeEventListener('focusin', onFocusIn);
    };
  }, []);
}
