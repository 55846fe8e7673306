import clsx from 'clsx';
import { type ReactNode, useId } from 'react';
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
  const headlineId = useId();
  return (
    // Each section has a menu or a copy button, and they all have the same name.
    <section aria-labelledby={headline ? headlineId : undefined} className={clsx(styles.section, className)}>
      {headline && (
        <header className={styles.header}>
          <h3 id={headlineId} className={styles.headline}>
            {icon} {headline}
          </h3>
          {action}
        </header>
      )}
      {children && <div>{children}</div>}
    </section>
  );
}
