/*
 * Lays out a notice from an icon, a message, optional actions and an optional close button. The
 * tone selects the default icon, the style class and how urgently screen readers announce the
 * card. It holds no state: closing only calls the handler, and the owner has to take the card
 * away.
 */
import clsx from 'clsx';
import type { ReactNode } from 'react';
import { k, t } from '@/i18n';
import { type IconComponent, Icons } from '@/renderer/assets/icons';
import { ButtonSize, ButtonType } from '../controls/button/buttonTypes';
import { IconButton } from '../controls/button/IconButton';
import styles from './NotificationCard.module.css';
import { NotificationTone } from './NotificationTone';

/**
 * The `Record` type makes a new tone fail to compile until it has an icon here.
 */
const ICONS: Record<NotificationTone, IconComponent> = {
  SUCCESS: Icons.CheckmarkCircle,
  INFO: Icons.Info,
  WARNING: Icons.Warning,
  CRITICAL: Icons.Warning,
  BRAND: Icons.Rocket,
};

export type NotificationCardProps = {
  message: ReactNode;
  /**
   * Also used as a key into the stylesheet, and `CRITICAL` turns the role from `status` into
   * `alert`.
   */
  tone: NotificationTone;
  /** Shows a close button. */
  handleClose?: () => void;
  actions?: ReactNode;
  /**
   * Takes the place of the tone's icon; null or undefined falls back to it.
   */
  customIcon?: ReactNode;
  className?: string;
};

/** The card that snackbars and banners share. */
export function NotificationCard({
  message,
  tone,
  handleClose,
  actions,
  customIcon,
  className,
}: NotificationCardProps) {
  const ToneIcon = ICONS[tone];
  return (
    <div
      role={tone === NotificationTone.CRITICAL ? 'alert' : 'status'}
      className={clsx(styles.card, styles[tone], handleClose && styles.closable, className)}
    >
      <span className={styles.icon}>{customIcon ?? (ToneIcon && <ToneIcon size={16} />)}</span>
      <div className={styles.content}>
        <div>{message}</div>
        {actions && <div className={styles.actions}>{actions}</div>}
      </div>
      {handleClose && (
        <span className={styles.close}>
          <IconButton
            icon={<Icons.Close size={16} />}
            ariaLabel={t(k.global_notification_closeNotification_alt)}
            buttonType={ButtonType.QUIET}
            buttonSize={ButtonSize.MICRO}
            onClick={handleClose}
          />
        </span>
      )}
    </div>
  );
}
