import type { ReactNode } from 'react';
import styles from './SpokenAs.module.css';

type SpokenAsProps = { text: string; children: ReactNode };

/** For a control that shows more than its name (initials, keys, a status): screen readers get the text instead. */
export const SpokenAs = ({ text, children }: SpokenAsProps) => (
  <>
    <span className="sr-only">{text}</span>
    <span aria-hidden className={styles.shown}>
      {children}
    </span>
  </>
);
