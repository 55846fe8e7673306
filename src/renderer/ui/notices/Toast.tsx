/*
 * Draws the current toast beside the children and tells its owner when it should go: on a click
 * outside it, or shortly after its button is pressed. It holds no copy of the content, so it
 * vanishes only when the owner clears that. Each change of content runs the effect's cleanup,
 * which drops the timers and the listener of the toast before.
 */
import clsx from 'clsx';
import { type ReactNode, useEffect, useRef } from 'react';
import { Button } from '../controls/button/Button';
import { ButtonSize, ButtonType } from '../controls/button/buttonTypes';
import styles from './Toast.module.css';
import type { ToastRequest } from './ToastContext';

const CLOSE_AFTER_BUTTON_MS = 100;
const ARM_AFTER_MS = 300;

export type ToastContent = ToastRequest & { isMainWindow: boolean };

type ToastProps = {
  content?: ToastContent;
  onClose: () => void;
  children?: ReactNode;
};

/** A single line with one button near the bottom of the window. */
export function Toast({ content, onClose, children }: ToastProps) {
  const toast = useRef<HTMLDivElement>(null);
  // Kept in a ref so that the effect's cleanup can stop it. If the button's handler shows another
  // toast, the pending close of the old one does not hit the new one.
  const closing = useRef<number>(undefined);

  useEffect(() => {
    if (!content) return;
    const closeFromOutside = (event: MouseEvent) => {
      if (!toast.current?.contains(event.target as Node)) onClose();
    };
    // The click that caused the toast must not close it.
    const arming = setTimeout(() => document.addEventListener('click', closeFromOutside), ARM_AFTER_MS);
    // Clearing the arming timer matters for a toast that goes within its first 300 ms: the
    // listener would otherwise be added after the cleanup and stay on the document.
    return () => {
      clearTimeout(arming);
      clearTimeout(closing.current);
      document.removeEventListener('click', closeFromOutside);
    };
  }, [content, onClose]);

  function press() {
    content?.button.handleClick();
    closing.current = window.setTimeout(onClose, CLOSE_AFTER_BUTTON_MS);
  }

  return (
    <>
      {content && (
        <div
          ref={toast}
          role="alert"
          className={clsx(
            styles.toast,
            content.isMainWindow && styles.mainWindow,
            content.ignoreBottomNavigation && styles.low,
          )}
          style={{ bottom: content.bottom }}
        >
          <span className={styles.message}>{content.message}</span>
          <Button buttonType={ButtonType.QUIET} buttonSize={ButtonSize.SMALL} onClick={press}>
            {content.button.label}
          </Button>
        </div>
      )}
      {children}
    </>
  );
}
