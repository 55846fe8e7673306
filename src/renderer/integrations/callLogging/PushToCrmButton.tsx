import clsx from 'clsx';
import type { ReactNode } from 'react';
import { Button, ButtonSize, ButtonType } from '@/renderer/ui';
import styles from './PushToCrmButton.module.css';

type PushToCrmButtonProps = {
  children: ReactNode;
  onClick: () => void;
  loading?: boolean;
  /** What the button is called while it is busy. */
  label: string;
  /** Seconds over which the button fills. */
  timerDuration?: number;
  /** The timer was stopped: the fill runs to its end at once. */
  fillComplete?: boolean;
};

export function PushToCrmButton({
  children,
  onClick,
  loading,
  label,
  timerDuration,
  fillComplete,
}: PushToCrmButtonProps) {
  return (
    <Button
      buttonType={ButtonType.PRIMARY}
      buttonSize={ButtonSize.LARGE}
      className={styles.button}
      loading={loading}
      aria-label={loading ? label : undefined}
      onClick={onClick}
    >
      {(timerDuration !== undefined || fillComplete) && (
        <span
          className={clsx(styles.rest, fillComplete ? styles.complete : styles.running)}
          style={fillComplete ? undefined : { animationDuration: `${timerDuration}s` }}
        />
      )}
      <span className={styles.label}>{children}</span>
    </Button>
  );
}
