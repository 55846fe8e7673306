export {
  digitShortcut,
  type FixedShortcutId,
  getDefaultShortcuts,
  type ShortcutId,
} from './defaultShortcuts';
export {
  acceleratorFormat,
  formatCombination,
  hotkeyFormat,
} from './formatCombination';
export {
  controlKeyLabel,
  type KeyCombination,
  type KeyRecord,
  Keys,
  keyLabel,
  keySymbolNames,
  MODIFIER_KEY_CODES,
  primaryModifierKey,
} from './keys';
