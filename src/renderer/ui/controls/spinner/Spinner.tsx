/*
 * Draws an open ring in one of three sizes, with optional text beside it.
 */
import clsx from 'clsx';
import type { ReactNode } from 'react';
import styles from './Spinner.module.css';

const pixelSizes = { small: 16, medium: 20, large: 24 };

type SpinnerProps = { size?: keyof typeof pixelSizes; text?: ReactNode; className?: string };

export function Spinner({ size = 'medium', text, className }: SpinnerProps) {
  const pixels = pixelSizes[size];
  // The view box stays at 16, so the same path scales: large draws it at 24 / 16 = 1.5 times. The
  // arc covers 300 degrees and leaves a sixth open.
  return (
    <span className={clsx(styles.spinner, className)}>
      <svg aria-hidden="true" width={pixels} height={pixels} viewBox="0 0 16 16">
        <path d="M8 2a6 6 0 1 1-5.2 3" />
      </svg>
      {text && <span className={styles.text}>{text}</span>}
    </span>
  );
}
