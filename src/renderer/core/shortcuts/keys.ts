import { k, t } from '@/i18n';
import { isMac } from '../platform/environment';

/** `code` is the physical key of the keyboard event, `key` the label to show. */
export type KeyRecord = { code: string; key: string };
/** Modifiers first, the main key last. */
export type KeyCombination = KeyRecord[];

const named = {
  meta: { code: 'MetaLeft', key: '⌘' },
  control: { code: 'ControlLeft', key: t(k.global_hint_shortcut_cmdOrCtrl) },
  option: { code: 'AltLeft', key: '⌥' },
  alt: { code: 'AltLeft', key: 'Alt' },
  shift: { code: 'ShiftLeft', key: '⇧' },
  escape: { code: 'Escape', key: 'esc' },
  enter: { code: 'Enter', key: '⏎' },
  arrowUp: { code: 'ArrowUp', key: '↑' },
  arrowDown: { code: 'ArrowDown', key: '↓' },
  arrowLeft: { code: 'ArrowLeft', key: '←' },
  arrowRight: { code: 'ArrowRight', key: '→' },
  comma: { code: 'Comma', key: ',' },
  dot: { code: 'Period', key: '.' },
  equal: { code: 'Equal', key: '+' },
  minus: { code: 'Minus', key: '−' },
  dead: { code: 'Dead', key: '^' },
};

type Letter = 'a' | 'b' | 'c' | 'd' | 'e' | 'f' | 'g' | 'h' | 'i' | 'j' | 'k' | 'l' | 'm';
type LateLetter = 'n' | 'o' | 'p' | 'q' | 'r' | 's' | 't' | 'u' | 'v' | 'w' | 'x' | 'y' | 'z';
type Digit = 0 | 1 | 2 | 3 | 4 | 5 | 6 | 7 | 8 | 9;
type KeyName = keyof typeof named | Letter | LateLetter | `digit${Digit}`;

const letters = Array.from('abcdefghijklmnopqrstuvwxyz', (letter) => {
  const key = letter.toUpperCase();
  return [letter, { code: `Key${key}`, key }] as const;
});
const digits = Array.from('0123456789', (key) => [`digit${key}`, { code: `Digit${key}`, key }] as const);

export const Keys = { ...named, ...Object.fromEntries([...letters, ...digits]) } as Record<
  KeyName,
  KeyRecord
>;

export const MODIFIER_KEY_CODES = [
  'MetaLeft',
  'MetaRight',
  'ControlLeft',
  'ControlRight',
  'AltLeft',
  'AltRight',
  'ShiftLeft',
  'ShiftRight',
];

/** What a screen reader says for a symbol. */
export const keySymbolNames: Record<string, string> = {
  '⌘': 'Command',
  '⌥': 'Option',
  '⌃': 'Control',
  '⇧': 'Shift',
  '⏎': 'Enter',
  '↑': 'Arrow Up',
  '↓': 'Arrow Down',
  '←': 'Arrow Left',
  '→': 'Arrow Right',
};

/** The key of the system's own shortcuts: Command on macOS, Control elsewhere. */
export const primaryModifierKey = isMac() ? Keys.meta : Keys.control;
export const controlKeyLabel = isMac() ? 'ctrl' : Keys.control.key;

const labels = new Map(
  Object.values(Keys)
    .reverse()
    .map(({ code, key }) => [code, key]),
);

/** The label of a key as a keyboard event tells it. */
export function keyLabel(code: string, key: string): string {
  const known =
    labels.get(code) ??
    // A German ^ tells only that it is a dead key.
    labels.get(key) ??
    code
      .match(/^(?:Key([A-Z])|Digit(\d))$/)
      ?.slice(1)
      .join('');
  if (key === ' ') return code;
  return known || (key.length === 1 ? key.toUpperCase() : key);
}
