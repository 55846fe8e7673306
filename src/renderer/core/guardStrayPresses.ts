/** Keys don't tell a double press, so it is what systems take for a double-click. */
const DOUBLE_PRESS_MS = 500;
/** Between two letters of a word. */
const WORD_PAUSE_MS = 1000;

const findControl = ({ target }: Event) =>
  target instanceof Element ? (target.closest('button, a, label, [role]') ?? target) : null;

const isTextField = ({ target }: Event) =>
  target instanceof HTMLElement && (target.isContentEditable || target.matches('input, textarea'));

function stop(event: Event) {
  event.preventDefault();
  event.stopPropagation();
}

/**
 * Many people double-click on everything, and some press Enter twice or hold it down. The first press may open a dialog,
 * move the rows of a list or lead to another page, and the second isn't meant for what has come there by then. Nor is the rest
 * of a word whose field has closed by itself: a single letter would accept or decline the next call.
 */
export function guardStrayPresses(): void {
  let pressed: Element | null = null;
  let isStrayClick = false;
  let lastKey: KeyboardEvent | undefined;
  let isInWord = false;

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
    // AltGr writes characters such as `@`, though Windows reports it as Ctrl and Alt, and the press of Ctrl first.
    const isCommand = (event.ctrlKey || event.metaKey || event.altKey) && !event.getModifierState('AltGraph');
    const isPress = key.length === 1 || key === 'Enter';
    // After these the user knows where the focus is.
    if (/^(Tab|Escape|Arrow|Delete)/.test(key) || (isCommand && isPress)) lastKey = undefined;
    if (!isPress || isCommand) return;

    const control = findControl(event);
    const isOther = control !== pressed;
    const sinceMs = timeStamp - (lastKey?.timeStamp ?? Number.NEGATIVE_INFINITY);
    const isRestOfWord = isInWord && !isTextField(event) && sinceMs < WORD_PAUSE_MS;
    // Whoever has opened a list knows what comes.
    const isSecond =
      key === lastKey?.key &&
      sinceMs < DOUBLE_PRESS_MS &&
      !control?.closest('[role="menu"], [role="listbox"]');
    // A button that is held down would switch back and forth, while a text field takes line after line.
    const isAgain = repeat ? isOther || control instanceof HTMLButtonElement : isOther && isSecond;
    if (isRestOfWord || (isAgain && (key === 'Enter' || key === ' '))) stop(event);
    if (repeat) return;
    pressed = control;
    lastKey = event;
    isInWord = key !== 'Enter' && (isRestOfWord || isTextField(event));
  };

  // On the window: a dialog that sees a click begin on the document waits for its end, and takes the next one for it.
  for (const type of ['mousedown', 'click'] as const) window.addEventListener(type, guardClick, true);
  window.addEventListener('keydown', guardKey, true);
}
