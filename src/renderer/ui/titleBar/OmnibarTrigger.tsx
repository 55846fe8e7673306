/*
 * Renders a button that looks like a search field and leaves what happens on a click to its
 * parent. The variant picks the icon, and a given shortcut is drawn at the end of the line.
 */
import clsx from 'clsx';
import { Icons, SolidIcons } from '@/renderer/assets/icons';
import type { KeyCombination } from '@/renderer/core/shortcuts';
import { ShortcutHint } from '../shortcuts/ShortcutHint';
import styles from './OmnibarTrigger.module.css';

/**
 * The constant and the type share a name: callers use the first for its values and the second for
 * props, which accept just "titlebar" or "transfer".
 */
export const OmnibarTriggerVariant = { TITLEBAR: 'titlebar', TRANSFER: 'transfer' } as const;
export type OmnibarTriggerVariant = (typeof OmnibarTriggerVariant)[keyof typeof OmnibarTriggerVariant];

type OmnibarTriggerProps = {
  variant: OmnibarTriggerVariant;
  onClick?: () => void;
  label: string;
  /**
   * Left out when there is no key to show; an empty span then takes the place of the hint. The
   * drawn hint is hidden from assistive technology, so the button's name stays the label alone.
   */
  shortcut?: { code: string; hint: KeyCombination };
};

/** Looks like a search field and opens the omnibar, where the typing happens. */
export function OmnibarTrigger({ variant, onClick, label, shortcut }: OmnibarTriggerProps) {
  const isTransfer = variant === OmnibarTriggerVariant.TRANSFER;
  return (
    <search className={styles.search}>
      <button type="button" className={styles.trigger} onClick={onClick}>
        <span className={clsx(styles.icon, isTransfer && styles.transfer)}>
          {isTransfer ? (
            <Icons.DesktopForwarded size={16} data-icon="transfer" />
          ) : (
            <SolidIcons.Call size={16} data-icon="call" />
          )}
        </span>
        <span className={styles.label}>{label}</span>
        {shortcut ? (
          <span aria-hidden="true" className={styles.hint}>
            <ShortcutHint name="" combination={shortcut.hint} interactive={false} variant="secondary" />
          </span>
        ) : (
          <span className={styles.noHint} />
        )}
      </button>
    </search>
  );
}
