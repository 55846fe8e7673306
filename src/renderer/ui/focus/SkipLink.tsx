import clsx from 'clsx';
import { focusFirstFocusable } from './focusFirstFocusable';
import styles from './SkipLink.module.css';

type SkipLinkProps = {
  label: string;
  getTarget: () => HTMLElement | null;
  /** Shows at the window's corner instead of its container's. */
  fixed?: boolean;
  className?: string;
};

/** Leads past a long list. Seen only by those who reach it with the keyboard. */
export function SkipLink({ label, getTarget, fixed = false, className }: SkipLinkProps) {
  function skip() {
    const target = getTarget();
    if (!focusFirstFocusable(target)) target?.focus();
  }
  return (
    <button type="button" className={clsx(styles.link, fixed && styles.fixed, className)} onClick={skip}>
      {label}
    </button>
  );
}
