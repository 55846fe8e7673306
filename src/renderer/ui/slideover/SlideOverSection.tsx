import clsx from 'clsx';
import type { ReactNode } from 'react';
import styles from './SlideOverSection.module.css';

type SlideOverSectionProps = {
  icon?: ReactNode;
  headline?: ReactNode;
  /** Stands at the end of the headline's line. */
  action?: ReactNode;
  children?: ReactNode;
  className?: string;
};

export function SlideOverSection({ icon, headline, action, children, className }: SlideOverSectionProps) {
  return (
    <section className={clsx(styles.section, className)}>
      {headline && (
        <header className={styles.header}>
          <h3 className={styles.headline}>
            {icon} {headline}
          </h3>
          {action}
        </header>
      )}
      {children && <div>{children}</div>}
    </section>
  );
}
