import clsx from 'clsx';
import type { ReactNode } from 'react';
import styles from './CssTooltip.module.css';

type CssTooltipProps = { children: ReactNode; tooltipContent: ReactNode; className?: string };

/** A tooltip without timing or portal: shown while the pointer is over the children or focus is inside. */
export function CssTooltip({ children, tooltipContent, className }: CssTooltipProps) {
  return (
    <div className={clsx(styles.wrapper, className)}>
      {children}
      <span className={styles.bubble} role="tooltip">
        {tooltipContent}
      </span>
    </div>
  );
}
