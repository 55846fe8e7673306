import type { ReactNode } from 'react';
import styles from './DetailBody.module.css';

/** The sections of a slide-over, one below the other. */
export const DetailBody = ({ children }: { children: ReactNode }) => (
  <div className={styles.body}>{children}</div>
);

/** Stands in the middle of a slide-over, in place of its sections. */
export const DetailNotice = ({ children }: { children: ReactNode }) => (
  <div role="status" className={styles.notice}>
    {children}
  </div>
);
