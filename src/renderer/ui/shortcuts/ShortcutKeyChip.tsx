/*
 * Draws a single key as a kbd element. The text comes from the key record first and is replaced by
 * the character of the user's layout where the map has one for a letter key.
 */
import clsx from 'clsx';
import { controlKeyLabel, type KeyRecord } from '@/renderer/core/shortcuts';
import { layoutKeyLabel, useKeyboardLayoutMap } from './keyboardLayout';
import styles from './ShortcutKeyChip.module.css';

export type ShortcutHintVariant = 'primary' | 'secondary' | 'onIntense';

type ShortcutKeyChipProps = {
  keyboardKey: KeyRecord;
  variant?: ShortcutHintVariant;
  interactive?: boolean;
  disabled?: boolean;
};

export function ShortcutKeyChip({
  keyboardKey: { code, key },
  variant = 'primary',
  interactive = true,
  disabled = false,
}: ShortcutKeyChipProps) {
  // Null until the browser has answered, and for good if it can't tell. The chip shows the
  // record's own label then and is drawn again once the map arrives.
  const layoutMap = useKeyboardLayoutMap();
  // Both Control keys share one label, whichever side the record names.
  const label = /^Control(Left|Right)$/.test(code) ? controlKeyLabel : key;
  return (
    <kbd
      className={clsx(
        styles.chip,
        styles[variant],
        !interactive && styles.passive,
        disabled && styles.disabled,
      )}
    >
      {layoutKeyLabel(code, label, layoutMap)}
    </kbd>
  );
}
