import clsx from 'clsx';
import type { Theme } from '../controls/theme/ThemeContext';
import { NotificationCard, type NotificationCardProps } from './NotificationCard';
import styles from './Snackbar.module.css';

type SnackbarProps = NotificationCardProps & { handleClose: () => void; theme: Theme };

/** When a notice goes that has the focus, the next one gets it. After the last one the stack gives it back. */
const passFocusOn = (snackbar: HTMLElement | null) => () => {
  const notice = snackbar?.closest('li');
  if (!notice?.contains(document.activeElement)) return;
  const next = notice.nextElementSibling ?? notice.previousElementSibling;
  if (next instanceof HTMLElement) next.focus({ preventScroll: true });
};

export function Snackbar({ theme, className, ...card }: SnackbarProps) {
  return (
    // A stack that has had the focus gives it back to where it was, not to the field or menu that is clicked next.
    // biome-ignore lint/a11y/noStaticElementInteractions: it only keeps the mouse from moving the focus here.
    <div
      ref={passFocusOn}
      data-theme={theme}
      className={styles.snackbar}
      onMouseDown={(event) => event.preventDefault()}
    >
      {card.message && <NotificationCard {...card} className={clsx(styles.card, className)} />}
    </div>
  );
}
