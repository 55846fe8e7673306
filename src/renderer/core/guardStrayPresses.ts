import { isTextField } from './isTyping';

/** A double-click is quicker. Systems also take two slower clicks for one, but those of a quick worker are all meant. */
const DOUBLE_PRESS_MS = 300;
/** Between two letters of a word. */
const WORD_PAUSE_MS = 1000;
/** As long as it takes to see what has come or gone, and to hold back a press that was on its way. */
export const NOTICE_MS = 800;

type Press = ReturnType<typeof describePress>;

function describePress({ target, timeStamp }: Event, key?: string) {
  const control = target instanceof Element ? (target.closest('button, a, label, [role]') ?? target) : null;
  // A button that has changed its label does something else, such as opening again what it has marked done.
  const label = control instanceof HTMLButtonElement && (control.ariaLabel ?? control.textContent);
  return { control, label, at: timeStamp, key };
}

function stop(event: Event) {
  event.preventDefault();
  event.stopPropagation();
}

/** Not Shift, Backspace and the like, which neither write nor press anything. */
const isPressKey = ({ key }: KeyboardEvent) => key.length === 1 || key === 'Enter';

/** AltGr writes characters such as `@`, though Windows reports it as Ctrl and Alt, and the press of Ctrl first. */
const isCommand = (event: KeyboardEvent) =>
  (event.ctrlKey || event.metaKey || event.altKey) && !event.getModifierState('AltGraph');

/** After these the user knows where the focus is. */
const tellsFocus = (event: KeyboardEvent) =>
  /^(Tab|Escape|Arrow|Delete)/.test(event.key) || (isCommand(event) && isPressKey(event));

/**
 * Many people double-click on everything, and some press Enter twice or hold it down. The first press may open a dialog,
 * move the rows of a list or lead to another page, and the second isn't meant for what has come there by then. Nor is the rest
 * of a word whose field has closed by itself: a single letter would accept or decline the next call.
 */
export function guardStrayPresses(): void {
  let last = describePress(new Event('load'));
  let isStrayClick = false;
  let isInWord = false;

  const isOther = (press: Press) => press.control !== last.control || press.label !== last.label;
  const isQuick = (press: Press) => press.at - last.at < DOUBLE_PRESS_MS;

  const guardClick = (event: MouseEvent) => {
    // What follows goes with its press: a click on a label comes a second time, from the label's field.
    if (event.type === 'mousedown') {
      const press = describePress(event);
      // A third click is meant again: somebody goes through a list whose rows move up, or closes one notice after another.
      isStrayClick = event.detail === 2 && isQuick(press) && isOther(press);
      last = press;
      isInWord = false;
    }
    if (isStrayClick && event.detail > 1) stop(event);
  };

  const guardKey = (event: KeyboardEvent) => {
    const { key, repeat } = event;
    if (tellsFocus(event)) {
      last.key = undefined;
      isInWord = false;
    }
    if (!isPressKey(event) || isCommand(event)) return;

    const press = describePress(event, key);
    const isRestOfWord = isInWord && !isTextField(event.target) && press.at - last.at < WORD_PAUSE_MS;
    // Whoever has opened a list knows what comes, but what deletes has to be meant.
    const isInList = press.control?.closest('[role="menu"], [role="listbox"]');
    const isSecond =
      key === last.key && isQuick(press) && (!isInList || press.control?.matches('[data-critical]'));
    // A button that is held down would switch back and forth, while a text field takes line after line.
    const isAgain = repeat
      ? isOther(press) || press.control instanceof HTMLButtonElement
      : isOther(press) && isSecond;
    if (isRestOfWord || (isAgain && (key === 'Enter' || key === ' '))) stop(event);
    if (repeat) return;
    last = press;
    isInWord = key !== 'Enter' && (isRestOfWord || isTextField(event.target));
  };

  // On the window: a dialog that sees a click begin on the document waits for its end, and takes the next one for it.
  for (const type of ['mousedown', 'click'] as const) window.addEventListener(type, guardClick, true);
  window.addEventListener('keydown', guardKey, true);
}

let lossAt = Number.NEGATIVE_INFINITY;

/** For a shortcut that does something else by now: whether a key of that time may be meant for what has just gone. */
export const isStrayKey = (pressedAt = performance.now()): boolean => pressedAt - lossAt < NOTICE_MS;

/**
 * For what goes without the user's doing, such as a call that the other side ends: an Enter that was meant for it would press
 * whatever has got the focus by then, and a letter for a text would be a shortcut. A click, or a key that is no part of a text,
 * shows that the user goes on.
 */
export function expectStrayKeys(): void {
  lossAt = performance.now();
  const focused = document.activeElement;
  const wasText = isTextField(focused);
  const heldLetters = new Set<string>();
  let lastKeyAt = Number.NEGATIVE_INFINITY;
  const guard = new AbortController();
  const options = { capture: true, signal: guard.signal };
  window.addEventListener('mousedown', () => guard.abort(), options);
  window.addEventListener(
    'keydown',
    (event) => {
      const { key, target, timeStamp } = event;
      const isGoingOn = timeStamp - lastKeyAt < WORD_PAUSE_MS;
      lastKeyAt = timeStamp;
      if (!isPressKey(event) && !tellsFocus(event)) return;

      // A note takes all as text. A single line doesn't take Enter, which could dial there.
      const isText = isTextField(target) && !(key === 'Enter' && target instanceof HTMLInputElement);
      const isLetter = key.length === 1 && !isCommand(event);
      const isPress = (key === 'Enter' || key === ' ' || (wasText && isLetter)) && !isText;
      // Whoever has begun a sentence goes on, while an impatient hand presses the same key again.
      const isSentence = isGoingOn && new Set([...heldLetters, key]).size > 1;
      if (isPress && target !== focused && (isStrayKey(timeStamp) || isSentence)) {
        stop(event);
        if (isLetter) heldLetters.add(key);
      } else guard.abort();
    },
    options,
  );
}
