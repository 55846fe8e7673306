/*
 * Frames its children in a labelled fieldset for test accounts and draws nothing for others. The
 * flag comes from the store, so callers need no check of their own.
 */
import clsx from 'clsx';
import type { CSSProperties, ReactNode } from 'react';
import { useFeatureFlags } from '@/renderer/store';
import styles from './TestAccountOnlyFieldset.module.css';

type TestAccountOnlyFieldsetProps = {
  children: ReactNode;
  className?: string;
  style?: CSSProperties;
  /** Keeps the frame and hides its legend. */
  invisibleText?: boolean;
};

/** Marks controls that only test accounts see. */
export function TestAccountOnlyFieldset({
  children,
  className,
  style,
  invisibleText,
}: TestAccountOnlyFieldsetProps) {
  const { isTestAccount } = useFeatureFlags();
  // The children are not mounted then, so none of their effects run.
  if (!isTestAccount) return null;
  return (
    <fieldset className={clsx(styles.fieldset, className)} style={style}>
      <legend hidden={invisibleText}>Test Account only</legend>
      {children}
    </fieldset>
  );
}
