/*
 * Keeps at most one toast and hands its content to Toast, which asks for the close on a click. A
 * new request replaces the shown toast and restarts the five seconds. A replaced toast does not
 * get its onClose called; that happens only through close.
 */
import { type ReactNode, useCallback, useEffect, useMemo, useRef, useState } from 'react';
import { isMainWindowRoute } from '@/renderer/data';
import { Toast, type ToastContent } from './Toast';
import { ToastContext, type ToastRequest } from './ToastContext';

const TOAST_DURATION_MS = 5000;

export function ToastProvider({ children }: { children: ReactNode }) {
  const [content, setContent] = useState<ToastContent>();
  const autoClose = useRef<number>(undefined);
  // Mirrors the content so that close can read it without depending on the state. This keeps close
  // the same function across renders, and Toast's effect does not restart for it.
  const current = useRef<ToastContent>(undefined);

  const show = useCallback((toast?: ToastContent) => {
    window.clearTimeout(autoClose.current);
    current.current = toast;
    setContent(toast);
  }, []);

  const close = useCallback(() => {
    const closed = current.current;
    // Clears before the callback runs, so a toast shown from within onClose stays.
    show();
    closed?.onClose?.();
  }, [show]);

  const showToastNotification = useCallback(
    (request: ToastRequest) => {
      show({ ...request, isMainWindow: isMainWindowRoute() });
      autoClose.current = window.setTimeout(close, TOAST_DURATION_MS);
    },
    [show, close],
  );

  useEffect(() => () => window.clearTimeout(autoClose.current), []);

  const toasts = useMemo(() => ({ showToastNotification }), [showToastNotification]);
  return (
    <ToastContext value={toasts}>
      <Toast content={content} onClose={close}>
        {children}
      </Toast>
    </ToastContext>
  );
}
