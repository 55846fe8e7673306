/*
 * Checks which presses the guard holds back once typing has moved from a field to the body. Each
 * case puts its own keys between a letter in the field and a final `d` on the body.
 */
import { renderHook } from '@testing-library/react';
import { expect, test } from 'vitest';
import { useStrayKeyGuard } from './useStrayKeyGuard';

/**
 * `modifierAltGraph` is what `getModifierState('AltGraph')` reads. Without it these presses would
 * count as a combination and end the word.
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
  renderHook(useStrayKeyGuard);
  document.body.innerHTML = '<input>';
  /** Whether it reaches the page. */
  const press = (target: Element, init: KeyboardEventInit) =>
    target.dispatchEvent(new KeyboardEvent('keydown', { bubbles: true, cancelable: true, ...init }));
  press(document.querySelector('input')!, { key: 'm' });
  for (const key of keys) press(document.body, key);
  // `dispatchEvent` returns false once a listener has called `preventDefault`.
  expect(press(document.body, { key: 'd' })).toBe(!isStray);
});
