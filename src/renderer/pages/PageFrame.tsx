/*
 * Lays out a plain page under the wordmark; a missing title or missing actions leave no empty
 * element behind.
 */
import type { ReactNode } from 'react';
import { Wordmark } from '@/renderer/ui';
import styles from './PageFrame.module.css';

type PageFrameProps = { title?: string; actions?: ReactNode; children: ReactNode };

export const PageFrame = ({ title, actions, children }: PageFrameProps) => (
  <main className={styles.page}>
    <Wordmark className={styles.logo} />
    {title && <h1 className={styles.title}>{title}</h1>}
    {children}
    {actions && <div className={styles.actions}>{actions}</div>}
  </main>
);
