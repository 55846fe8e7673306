/*
 * Lays out a page: a header with the headline and, where given, an action, a search and tabs, then
 * the page's content. The headline stands in an `h1`, so it should bring no heading of its own.
 */
import clsx from 'clsx';
import type { ReactNode } from 'react';
import styles from './BasePageLayout.module.css';

type BasePageLayoutProps = {
  headline: ReactNode;
  /**
   * Its box is drawn even when empty, unlike those of search and tabs.
   */
  action?: ReactNode;
  search?: ReactNode;
  tabs?: ReactNode;
  className?: string;
  children?: ReactNode;
};

export function BasePageLayout({ headline, action, search, tabs, className, children }: BasePageLayoutProps) {
  return (
    <div className={clsx(styles.page, className)}>
      <header className={styles.header}>
        <div className={styles.headline}>
          <h1>{headline}</h1>
          <div className={styles.action}>{action}</div>
        </div>
        {search && <div>{search}</div>}
        {tabs && <div className={styles.tabs}>{tabs}</div>}
      </header>
      {children}
    </div>
  );
}
