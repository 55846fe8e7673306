import type { ReactNode } from 'react';
import styles from './BehindPlaceholder.module.css';

type BehindPlaceholderProps = { placeholder: ReactNode; children: ReactNode };

/** While there is a placeholder the content is built unseen, so that it has its names and notes when it shows. */
export const BehindPlaceholder = ({ placeholder, children }: BehindPlaceholderProps) => (
  <div className={styles.stack}>
    {placeholder && <div>{placeholder}</div>}
    <div className={placeholder ? styles.unseen : undefined}>{children}</div>
  </div>
);
