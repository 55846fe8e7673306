import type { ReactNode } from 'react';
import { TitleBar, Wordmark } from '@/renderer/ui';
import styles from './LoginFrame.module.css';

/** The card that all pages around the sign-in share. */
export const LoginFrame = ({ title, children }: { title?: string; children: ReactNode }) => (
  <div className={styles.window}>
    <TitleBar windowType="login" />
    <main className={styles.card}>
      <Wordmark className={styles.logo} />
      {title && <h1 className={styles.title}>{title}</h1>}
      {children}
    </main>
  </div>
);
