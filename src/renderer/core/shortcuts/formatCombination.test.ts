/*
 * Checks how key combinations become text in both notations, that the in-app defaults stay
 * distinct, and how single keys are labelled. The hotkey column holds only where Control is the
 * primary modifier, since `mod` depends on the platform.
 */
import { expect, test } from 'vitest';
import { getDefaultShortcuts } from './defaultShortcuts';
import { acceleratorFormat, formatCombination, hotkeyFormat } from './formatCombination';
import { type KeyCombination, Keys, keyLabel } from './keys';

// With both Meta and Control held, neither may become `mod`, so the third row expects
// `meta+ctrl+comma`.
test.each<[KeyCombination, string, string]>([
  [[Keys.control, Keys.alt, Keys.k], 'mod+alt+k', 'Control+Alt+KeyK'],
  [[Keys.meta, Keys.option, Keys.shift, Keys.digit1], 'meta+alt+shift+1', 'Command+Alt+Shift+Digit1'],
  [[Keys.meta, Keys.control, Keys.comma], 'meta+ctrl+comma', 'Command+Control+Comma'],
  [[Keys.control, Keys.dot], 'mod+period', 'Control+Period'],
  [[{ code: 'F5', key: 'F5' }], 'F5', 'F5'],
  [[Keys.control, { code: 'BracketLeft', key: '[' }], 'mod+bracketleft', 'Control+BracketLeft'],
  [[Keys.arrowLeft], 'arrowleft', 'ArrowLeft'],
  [[Keys.alt, { code: 'NumpadAdd', key: '+' }], 'alt+numpadadd', 'Alt+NumpadAdd'],
  [[], '', ''],
])('%j', (combination, hotkey, accelerator) => {
  expect(formatCombination(combination, hotkeyFormat)).toBe(hotkey);
  expect(formatCombination(combination, acceleratorFormat)).toBe(accelerator);
});

test('no two defaults within the app are the same', () => {
  const inApp = Object.entries(getDefaultShortcuts()).filter(([id]) => !id.startsWith('incoming.outside'));
  // Compared as text because different records can share a code: `Keys.alt` and `Keys.option` both
  // give `alt`.
  const texts = inApp.map(([, combination]) => formatCombination(combination!, hotkeyFormat));
  expect(new Set(texts).size).toBe(texts.length);
});

// Neither code has a label of its own: `Dead` is found by its key, while `ö` falls through to
// upper-casing.
test.each([
  ['Backquote', 'Dead', '^'],
  ['Semicolon', 'ö', 'Ö'],
])('the key %s that types %s is shown as %s', (code, key, label) => expect(keyLabel(code, key)).toBe(label));
