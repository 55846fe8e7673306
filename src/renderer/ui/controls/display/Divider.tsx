/*
 * Draws a single line, or the text between two lines when there is some. An empty text counts as
 * none and gives the single line.
 */
import clsx from 'clsx';
import type { ReactNode } from 'react';
import styles from './Divider.module.css';

type DividerProps = { elevationLevel?: 1 | 2 | 3; text?: ReactNode; className?: string };

export function Divider({ elevationLevel, text, className }: DividerProps) {
  if (!text) return <div className={clsx(styles.divider, elevationLevel && styles.elevated, className)} />;
  return (
    <div className={styles.withText}>
      <span className={styles.line} />
      {text}
      <span className={styles.line} />
    </div>
  );
}
