import { type KeyCombination, primaryModifierKey } from './keys';

export type CombinationFormat = (code: string, combination: KeyCombination) => string;

export const formatCombination = (combination: KeyCombination, format: CombinationFormat): string =>
  combination.map(({ code }) => format(code, combination)).join('+');

const isMeta = (code: string) => code.startsWith('Meta');
const isControl = (code: string) => code.startsWith('Control');

/** The notation of the page's own hotkeys. It splits texts at `,` and so wants that key and the period by name. */
export const hotkeyFormat: CombinationFormat = (code, combination) => {
  if (isMeta(code) || isControl(code)) {
    const hasBoth =
      combination.some((key) => isMeta(key.code)) && combination.some((key) => isControl(key.code));
    // `mod` stands for the system's primary modifier only: Control on a Mac must keep its own name.
    if (!hasBoth && isMeta(code) === isMeta(primaryModifierKey.code)) return 'mod';
    return isMeta(code) ? 'meta' : 'ctrl';
  }
  if (/^F\d{1,2}$/.test(code)) return code;
  return code.replace(/^(Shift|Alt)(Left|Right)$|^Key(?=[A-Z]$)|^Digit(?=\d$)/, '$1').toLowerCase();
};

/** The notation of the desktop shell's global shortcuts, which names the main key as keyboard events do. */
export const acceleratorFormat: CombinationFormat = (code) =>
  isMeta(code) ? 'Command' : code.replace(/^(Control|Alt|Shift)(Left|Right)$/, '$1');
