const MODIFIERS: Record<string, number> = { Shift: 1, Control: 4, Alt: 8, Command: 64 };

/** X11's number of each key, by the name that pages have for it whatever the layout. Each row counts up. */
const KEY_ROWS = {
  9: 'Escape Digit1 Digit2 Digit3 Digit4 Digit5 Digit6 Digit7 Digit8 Digit9 Digit0 Minus Equal Backspace',
  23: 'Tab KeyQ KeyW KeyE KeyR KeyT KeyY KeyU KeyI KeyO KeyP BracketLeft BracketRight Enter',
  38: 'KeyA KeyS KeyD KeyF KeyG KeyH KeyJ KeyK KeyL Semicolon Quote Backquote',
  51: 'Backslash KeyZ KeyX KeyC KeyV KeyB KeyN KeyM Comma Period Slash',
  63: 'NumpadMultiply',
  65: 'Space CapsLock F1 F2 F3 F4 F5 F6 F7 F8 F9 F10 NumLock ScrollLock',
  79: 'Numpad7 Numpad8 Numpad9 NumpadSubtract Numpad4 Numpad5 Numpad6 NumpadAdd Numpad1 Numpad2 Numpad3 Numpad0',
  91: 'NumpadDecimal',
  94: 'IntlBackslash F11 F12 IntlRo',
  104: 'NumpadEnter',
  106: 'NumpadDivide PrintScreen',
  110: 'Home ArrowUp PageUp ArrowLeft ArrowRight End ArrowDown PageDown Insert Delete',
  125: 'NumpadEqual',
  127: 'Pause',
  129: 'NumpadComma',
  132: 'IntlYen',
  135: 'ContextMenu',
  191: 'F13 F14 F15 F16 F17 F18 F19 F20 F21 F22 F23 F24',
};
const KEY_CODES = new Map(
  Object.entries(KEY_ROWS).flatMap(([first, row]) =>
    row.split(' ').map((name, index) => [name, Number(first) + index]),
  ),
);

/** `Control+Alt+KeyA` as X11 names it; nothing for a text that names no key. */
export function parseAccelerator(accelerator: string): { modifiers: number; keyCode: number } | undefined {
  const names = accelerator.split('+');
  const keyCode = KEY_CODES.get(names.pop() ?? '');
  if (!keyCode || !names.every((name) => Object.hasOwn(MODIFIERS, name))) return undefined;
  return { modifiers: names.reduce((mask, name) => mask | MODIFIERS[name]!, 0), keyCode };
}
