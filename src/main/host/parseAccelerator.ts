const MODIFIERS: Record<string, number> = { Shift: 1, Control: 4, Alt: 8, Command: 64 };

/** Accelerators name physical keys, so they map to evdev key codes whatever the layout. Each row counts up. */
const KEY_ROWS = {
  9: 'Esc 1 2 3 4 5 6 7 8 9 0 - = Backspace Tab Q W E R T Y U I O P BracketLeft BracketRight Enter',
  38: 'A S D F G H J K L Semicolon Quote Backquote',
  51: 'Backslash Z X C V B N M , . /',
  63: 'NumpadMultiply',
  65: 'Space',
  67: 'F1 F2 F3 F4 F5 F6 F7 F8 F9 F10',
  79: 'Numpad7 Numpad8 Numpad9 NumpadSubtract Numpad4 Numpad5 Numpad6 NumpadAdd Numpad1 Numpad2 Numpad3 Numpad0',
  91: 'NumpadDecimal',
  94: 'IntlBackslash F11 F12',
  104: 'NumpadEnter',
  106: 'NumpadDivide',
  110: 'Home Up PageUp Left Right End Down PageDown Insert Delete',
};
const KEY_CODES = new Map(
  Object.entries(KEY_ROWS).flatMap(([first, row]) =>
    row.split(' ').map((name, index) => [name, Number(first) + index]),
  ),
);

/** `Control+Alt+A` as X11 names it; nothing for a text that names no key. */
export function parseAccelerator(accelerator: string): { modifiers: number; keyCode: number } | undefined {
  const names = accelerator.split('+');
  const keyCode = KEY_CODES.get(names.pop() ?? '');
  if (!keyCode || !names.every((name) => Object.hasOwn(MODIFIERS, name))) return undefined;
  return { modifiers: names.reduce((mask, name) => mask | MODIFIERS[name]!, 0), keyCode };
}
