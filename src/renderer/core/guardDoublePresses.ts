/** Keys don't tell a double press, so it is what systems take for a double-click. */
const DOUBLE_PRESS_MS = 500;

const findControl = ({ target }: Event) =>
  target instanceof Element ? (target.closest('button, a, label, [role]') ?? target) : null;

function stop(event: Event) {
  event.preventDefault();
  event.stopPropagation();
}

/**
 * Many people double-click on everything, and some press Enter twice or hold it down. The first press may open a dialog,
 * move the rows of a list or lead to another page, and the second isn't meant for what has come there by then.
 */
export function guardDoublePresses(): void {
  let pressed: Element | null = null;
  let isStrayClick = false;
  let lastKey: KeyboardEvent | undefined;

  const guardClick = (event: MouseEvent) => {
    // What follows goes with its press: a click on a label comes a second time, from the label's field.
    if (event.type === 'mousedown') {
      const control = findControl(event);
      isStrayClick = event.detail > 1 && control !== pressed;
      // A third click is meant again: somebody goes through a list whose rows move up, or closes one notice after another.
      pressed = control;
      lastKey = undefined;
    }
    if (isStrayClick && event.detail > 1) stop(event);
  };

  const guardKey = (event: KeyboardEvent) => {
    const { key, repeat, timeStamp } = event;
    const control = findControl(event);
    const isOther = control !== pressed;
    // After any other key, such as Tab, the user knows where the focus is, and so does whoever has opened a list.
    const isSecond =
      key === lastKey?.key &&
      timeStamp - lastKey.timeStamp < DOUBLE_PRESS_MS &&
      !control?.closest('[role="menu"], [role="listbox"]');
    // A button that is held down would switch back and forth, while a text field takes line after line.
    const isStray = repeat ? isOther || control instanceof HTMLButtonElement : isOther && isSecond;
    if (isStray && (key === 'Enter' || key === ' ')) stop(event);
    if (repeat) return;
    pressed = control;
    lastKey = event;
  };

  // On the window: a dialog that sees a click begin on the document waits for its end, and takes the next one for it.
  for (const type of ['mousedown', 'click'] as const) window.addEventListener(type, guardClick, true);
  window.addEventListener('keydown', guardKey, true);
}
