/*
 * Checks shortcuts from the key press to the handler: the default combinations, changes by the
 * user, scopes, and the fields and entries that keep keys for themselves. Listener registers one
 * shortcut against a real user store, and press sends the events a keyboard would. All listeners
 * share one handler mock, so its call count covers each shortcut a test has registered.
 */
import { act, fireEvent, render, screen } from '@testing-library/react';
import { Provider } from 'react-redux';
import { afterEach, expect, test, vi } from 'vitest';
import {
  type FixedShortcutId,
  getDefaultShortcuts,
  type KeyCombination,
  Keys,
} from '@/renderer/core/shortcuts';
import { createUserStore, setCustomShortcut } from '@/renderer/store';
import { disableHotkeyScope, enableHotkeyScope, HotkeyScope } from './HotkeyScope';
import { layoutKeyLabel } from './keyboardLayout';
import type { HotkeyOptions } from './useHotkey';
import { useShortcut } from './useShortcut';

const handler = vi.fn();
// The mock is shared by the whole file, so its calls must not carry over into the next test.
afterEach(() => handler.mockReset());

/**
 * The hidden fields give the tests targets that treat keys in different ways: a text input, a
 * closed picker and an entry to choose.
 */
function Listener({ id, options }: { id: FixedShortcutId; options?: HotkeyOptions }) {
  useShortcut(id, handler, options);
  return (
    <>
      <input />
      <button type="button" role="combobox" aria-expanded="false" aria-controls="none" />
      <button type="button" role="menuitemradio" aria-checked="false" />
    </>
  );
}

/**
 * May be called more than once in a test. Each call adds another Listener with a store of its own,
 * and the earlier ones keep listening.
 */
function listen(id: FixedShortcutId, options?: HotkeyOptions) {
  const store = createUserStore('shortcuts');
  render(
    <Provider store={store}>
      <Listener id={id} options={options} />
    </Provider>,
  );
  return store;
}

/** Presses what a keyboard would send; says whether the browser was kept from acting on it. */
function press(combination: KeyCombination, target: Element = document.body, repeat = false) {
  // The last key of the combination is the one that is pressed; the others only set the modifier
  // flags. Control and comma give the comma's code with ctrlKey true.
  const codes = combination.map(({ code }) => code);
  const holds = (name: string) => codes.some((code) => code.startsWith(name));
  const event = {
    code: codes.at(-1),
    key: combination.at(-1)!.key,
    repeat,
    ctrlKey: holds('Control'),
    metaKey: holds('Meta'),
    altKey: holds('Alt'),
    shiftKey: holds('Shift'),
  };
  // fireEvent returns false when a listener has called preventDefault.
  const wasPrevented = !fireEvent.keyDown(target, event);
  // Without the key-up the library could take the key as still held in the next press.
  fireEvent.keyUp(target, event);
  return wasPrevented;
}

test.each(Object.entries(getDefaultShortcuts()))('the default of %s fires', (id, combination) => {
  listen(id as FixedShortcutId);
  expect(press(combination!)).toBe(true);
  // Only the first of the three presses may count: this one swaps the last key for Q, and the next
  // is a repeat, which useShortcut drops.
  press([...combination!.slice(0, -1), { code: 'KeyQ', key: 'Q' }]);
  press(combination!, document.body, true);
  expect(handler).toHaveBeenCalledTimes(1);
});

test('a changed combination holds at once, an empty one is never pressed', () => {
  const store = listen('call.hold');
  const set = (...combination: KeyCombination) =>
    act(() => void store.dispatch(setCustomShortcut({ id: 'call.hold', combination })));

  set(Keys.control, Keys.comma);
  press(getDefaultShortcuts()['call.hold']);
  expect(handler).not.toHaveBeenCalled();
  press([Keys.control, Keys.comma]);
  expect(handler).toHaveBeenCalledTimes(1);

  // An empty combination gives an empty key text, for which useHotkey turns the hotkey off. The
  // count stays at one.
  set();
  press([Keys.control]);
  press([Keys.a]);
  expect(handler).toHaveBeenCalledTimes(1);
});

test('a shortcut with scopes fires only in them', () => {
  listen('incoming.simple.accept', { scopes: [HotkeyScope.CALL_INCOMING] });
  press([Keys.a]);
  act(() => enableHotkeyScope(HotkeyScope.CALL_INCOMING));
  press([Keys.a]);
  // Scopes live in the module, outside React, so one left on would still be active in later tests.
  act(() => disableHotkeyScope(HotkeyScope.CALL_INCOMING));
  press([Keys.a]);
  expect(handler).toHaveBeenCalledTimes(1);
});

test('nothing fires while somebody types, unless the shortcut is meant for the field', () => {
  listen('incoming.simple.accept');
  press([Keys.a], document.querySelector('input')!);
  // A button is no form field for typing, but with this role it takes letters to jump to an entry,
  // so a single A is left to it.
  press([Keys.a], screen.getByRole('combobox'));
  expect(handler).not.toHaveBeenCalled();

  listen('general.omnibar', { enableOnFormTags: ['input'] });
  press(getDefaultShortcuts()['general.omnibar'], document.querySelector('input')!);
  expect(handler).toHaveBeenCalledTimes(1);
});

test('a chosen entry keeps single keys to itself, but no combination', () => {
  listen('incoming.simple.accept');
  listen('call.hold');
  // Two listeners are drawn, so there are two such entries; the first will do, as the key events
  // bubble up to the document.
  const [entry] = screen.getAllByRole('menuitemradio');
  // A comes without a modifier and the entry's role is not among the enabled tags, so it is
  // ignored. The hold shortcut has a modifier and gets through.
  press([Keys.a], entry);
  expect(handler).not.toHaveBeenCalled();
  press(getDefaultShortcuts()['call.hold'], entry);
  expect(handler).toHaveBeenCalledTimes(1);
});

test('a key is labelled as the keyboard prints it', () => {
  const german = new Map([
    ['KeyY', 'z'],
    ['KeyQ', 'qq'],
    ['Digit1', '!'],
  ]);
  const label = (code: string, key: string) => layoutKeyLabel(code, key, german);
  // KeyY gives z, which is shown as Z. KeyQ gives two characters and falls back to its own label,
  // and Digit1 is not a letter key, so the map is not asked.
  expect([label('KeyY', 'Y'), label('KeyQ', 'Q'), label('Digit1', '1')]).toEqual(['Z', 'Q', '1']);
  expect(layoutKeyLabel('KeyY', 'Y', null)).toBe('Y');
});
