/*
 * Plays mouse and key presses at made-up times and checks which of them reach the page. The guard
 * remembers the last press outside the page, so that memory outlasts a test. Tests therefore begin
 * with a press long after the last one, or with a Tab, which makes it forget the last key. The
 * tests of a loss call expectStrayKeys themselves and set the clock to the real time first.
 */
import { createEvent, fireEvent } from '@testing-library/react';
import { beforeEach, expect, test, vi } from 'vitest';
import { expectStrayKeys } from './guardStrayPresses';

let first: HTMLElement;
let second: HTMLElement;
beforeEach(() => {
  document.body.innerHTML = '<button>Delete</button><button>Confirm</button><textarea></textarea>';
  [first, second] = document.querySelectorAll('button') as unknown as [HTMLElement, HTMLElement];
});

/**
 * Not reset between tests, since the guard compares each press with the one before.
 */
let now = 0;

// 180 ms is under the limit of 300 for a double press and 350 is over it. The third click counts
// in both rows, because only a click with `detail` 2 can be stray.
test.each([
  [
    'of a double-click, the second is lost where another button has come there, and a third counts',
    180,
    [1, 3],
  ],
  ['quick clicks through a list all count', 350, [1, 2, 3]],
])('%s', (_name, afterMs, counted) => {
  const onClick = vi.fn();
  for (const [index, button] of [first, second, first].entries()) {
    // Assigned rather than added, because the first button comes twice and would otherwise report
    // its last click twice.
    button.onclick = ({ detail }) => onClick(detail);
    const event = createEvent.mouseDown(button, { detail: index + 1 });
    now += afterMs;
    // An event's own time is read-only, so a property on the event itself covers it.
    Object.defineProperty(event, 'timeStamp', { value: now });
    fireEvent(button, event);
    // Needs no time of its own: the guard has decided at mousedown, and the click follows that.
    fireEvent.click(button, { detail: index + 1 });
  }
  expect(onClick.mock.calls.flat()).toEqual(counted);
});

/** Whether the app gets the key, and the button its click. */
function press(control: Element, afterMs: number, key = 'Enter', repeat = false) {
  now += afterMs;
  const event = createEvent.keyDown(control, { key, repeat });
  Object.defineProperty(event, 'timeStamp', { value: now });
  // False when preventDefault was called, which is how a held back key shows here.
  return fireEvent(control, event);
}

test('an Enter that quickly follows another is lost where the focus has moved by itself', () => {
  press(first, 5000);
  expect(press(first, 100)).toBe(true);
  expect(press(second, 100)).toBe(false);
  // The lost press was remembered all the same, so this one finds the same button as before and
  // counts.
  expect(press(second, 100)).toBe(true);
  expect(press(first, 1000)).toBe(true);
  // Tab clears the remembered key, so the next Enter is no second one, however quick.
  press(first, 100, 'Tab');
  expect(press(second, 100)).toBe(true);
});

test('a second press isn’t meant for a button that does something else by then', () => {
  press(first, 5000);
  // The element stays the same; only its label tells the guard that it does something else.
  first.textContent = 'Restore';
  expect(press(first, 100)).toBe(false);
  expect(press(first, 100)).toBe(true);
});

test('a quick second Enter takes the first entry of the menu that the first has opened, a held one takes nothing', () => {
  // Adding to innerHTML builds the whole body anew, so `first` and `second` are no longer in the
  // page and the opener has to be looked up.
  document.body.innerHTML += '<div role="menu"><div role="menuitem">Copy</div></div>';
  const [opener, entry] = ['button', '[role=menuitem]'].map((found) => document.querySelector(found)!);
  press(opener!, 5000);
  expect(press(entry!, 100, 'Enter', true)).toBe(false);
  // Just 200 ms after the opener's press, as a held key isn't remembered. Only the menu around the
  // entry lets it through.
  expect(press(entry!, 100)).toBe(true);
  // What the entry has opened may be a question.
  expect(press(opener!, 100)).toBe(false);
});

test('an Enter that is held down presses once, and adds lines only to the text it began in', () => {
  const text = document.querySelector('textarea')!;
  press(first, 5000);
  // Repeats don't replace the remembered press, so all three are compared with `first`: that one
  // is a button, and the others are not where the key went down.
  expect([first, second, text].map((control) => press(control, 1000, 'Enter', true))).toEqual([
    false,
    false,
    false,
  ]);
  press(text, 5000);
  expect(press(text, 1000, 'Enter', true)).toBe(true);
});

test('an Enter for what has just gone presses nothing else, and holds up nobody who is elsewhere or goes on', () => {
  const lose = () => {
    // Ends the listener of an earlier loss. After expectStrayKeys it would end the new one
    // instead.
    press(first, 0, 'Tab');
    // expectStrayKeys notes the loss by the real clock, so the made-up times have to start from
    // there.
    now = performance.now();
    expectStrayKeys();
  };
  first.focus();
  lose();
  // The presses come 100, 200 and 1200 ms after the loss, and the notice time ends at 800.
  expect([press(second, 100), press(second, 100, ' '), press(second, 1000)]).toEqual([false, false, true]);
  lose();
  press(second, 100, 'Tab');
  expect(press(second, 100)).toBe(true);
  lose();
  // What had the focus at the loss is still there, so a key for it is meant.
  expect(press(first, 100)).toBe(true);
  lose();
  expect(press(document.querySelector('textarea')!, 100, ' ')).toBe(true);
});

test.each([
  ['a sentence that was begun for it is held back whole', [...'will call again'], ''],
  ['so is one with a capital letter and a correction', ['Shift', 'N', 'e', 'r', 'Backspace', ...'ed a'], ''],
  ['an impatient hand gets through', [...'aaaaaaaa'], 'a'],
])('where a text field has given way, %s', (_name, keys, expected) => {
  document.querySelector('textarea')!.focus();
  press(first, 0, 'Tab');
  // The keys come from 510 ms on, 110 apart, so the fourth at 840 is past the notice time. From
  // there a different letter marks a sentence and is held back, while the same `a` again gets
  // through.
  now = performance.now() + 400;
  expectStrayKeys();
  // Shift and Backspace do reach the page but write nothing, so they don't count.
  const passed = keys.filter((key) => press(document.body, 110, key) && key.length === 1);
  expect(passed[0] ?? '').toBe(expected);
});

/**
 * Ctrl and Alt alone would make it a shortcut; the AltGraph state is what marks it as writing.
 */
const ALT_GR = { ctrlKey: true, altKey: true, modifierAltGraph: true };

test.each<[string, KeyboardEventInit[], boolean]>([
  ['the next letter', [], true],
  [
    'a character of AltGr, as Windows reports it',
    [
      { key: 'Control', ctrlKey: true },
      { key: 'AltGraph', ...ALT_GR },
      { key: '@', ...ALT_GR },
    ],
    true,
  ],
  ['a shortcut', [{ key: 'k', ctrlKey: true, altKey: true }], false],
  ['an arrow key', [{ key: 'ArrowDown' }], false],
])('what comes after a word that lost its field, and %s', (_name, keys, isStray) => {
  /** Whether it reaches the page. */
  const pressNow = (target: Element, init: KeyboardEventInit) =>
    target.dispatchEvent(new KeyboardEvent('keydown', { bubbles: true, cancelable: true, ...init }));
  // Begins a word in the field. These events keep their real times, so the next keys fall well
  // within the pause of a word.
  pressNow(document.querySelector('textarea')!, { key: 'm' });
  for (const key of keys) pressNow(document.body, key);
  // dispatchEvent returns false for a key that was held back.
  expect(pressNow(document.body, { key: 'd' })).toBe(!isStray);
});
