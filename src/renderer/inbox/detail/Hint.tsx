import type { ReactNode } from 'react';
import styles from './Hint.module.css';

/** Says why something isn't there. */
export const Hint = ({ children }: { children: ReactNode }) => <p className={styles.hint}>{children}</p>;
