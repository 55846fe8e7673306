/*
 * Draws an optional name followed by one chip for each key of a combination, in the given order.
 * The variant and the interactive flag style both the frame and the chips, while disabled reaches
 * the chips alone. It only shows the keys and listens to none.
 */
import clsx from 'clsx';
import type { ReactNode } from 'react';
import type { KeyCombination } from '@/renderer/core/shortcuts';
import styles from './ShortcutHint.module.css';
import { type ShortcutHintVariant, ShortcutKeyChip } from './ShortcutKeyChip';

type ShortcutHintProps = {
  name?: ReactNode;
  /**
   * The code of each key serves as its React key, so a combination should not hold the same
   * physical key twice.
   */
  combination: KeyCombination;
  classname?: string;
  interactive?: boolean;
  variant?: ShortcutHintVariant;
  disabled?: boolean;
};

/** A name with the keys of its shortcut, as the user's keyboard prints them. */
export function ShortcutHint({
  name,
  combination,
  classname,
  interactive = true,
  variant = 'primary',
  disabled = false,
}: ShortcutHintProps) {
  return (
    <span className={clsx(styles.hint, styles[variant], !interactive && styles.passive, classname)}>
      {name && <span className={styles.name}>{name}</span>}
      <span className={styles.keys}>
        {combination.map((key) => (
          <ShortcutKeyChip
            key={key.code}
            keyboardKey={key}
            variant={variant}
            interactive={interactive}
            disabled={disabled}
          />
        ))}
      </span>
    </span>
  );
}
