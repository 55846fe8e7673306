import type { ReactNode } from 'react';
import { TitleBar, Wordmark } from '@/renderer/ui';
import styles from './LoginFrame.module.css';

/** Whoever has just signed out hears where they are. From a CRM's page, which may have the focus, this takes nothing. */
const focusTitle = (title: HTMLHeadingElement | null) => {
  if (document.hasFocus()) title?.focus();
};

/** The card that all pages around the sign-in share. */
export const LoginFrame = ({ title, children }: { title?: string; children: ReactNode }) => (
  <div className={styles.window}>
    <TitleBar windowType="login" />
    <main className={styles.card}>
      <Wordmark className={styles.logo} />
      {title && (
        <h1 ref={focusTitle} tabIndex={-1} className={styles.title}>
          {title}
        </h1>
      )}
      {children}
    </main>
  </div>
);
