import clsx from 'clsx';
import type { Theme } from '../controls/theme/ThemeContext';
import { NotificationCard, type NotificationCardProps } from './NotificationCard';
import styles from './Snackbar.module.css';

type SnackbarProps = NotificationCardProps & { handleClose: () => void; theme: Theme };

export function Snackbar({ theme, className, ...card }: SnackbarProps) {
  return (
    <div data-theme={theme} className={styles.snackbar}>
      {card.message && <NotificationCard {...card} className={clsx(styles.card, className)} />}
    </div>
  );
}
