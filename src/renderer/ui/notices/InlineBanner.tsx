import clsx from 'clsx';
import type { ReactNode } from 'react';
import styles from './InlineBanner.module.css';
import { NotificationCard } from './NotificationCard';
import { NotificationTone } from './NotificationTone';

type InlineBannerProps = {
  message: ReactNode;
  title?: string;
  actions?: ReactNode;
  tone?: NotificationTone;
  customIcon?: ReactNode;
  handleClose?: () => void;
  className?: string;
  /** Draws the tone's border, for a banner that lies over other content. */
  overlay?: boolean;
};

/** A notice inside a screen. It stays as long as its reason. */
export function InlineBanner({
  message,
  title,
  tone = NotificationTone.CRITICAL,
  className,
  overlay = false,
  ...card
}: InlineBannerProps) {
  return (
    <NotificationCard
      {...card}
      tone={tone}
      className={clsx(overlay ? styles.overlay : styles.flat, className)}
      message={
        title ? (
          <>
            <strong className={styles.title}>{title}</strong>
            {message}
          </>
        ) : (
          message
        )
      }
    />
  );
}
