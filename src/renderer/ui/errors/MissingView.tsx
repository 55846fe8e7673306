/*
 * Stands in for a view whose script could not be loaded, showing the advice that the error
 * carries. It retries on the button or as soon as the browser reports that it is online again.
 */
import { useEffect, useEffectEvent } from 'react';
import { k, t } from '@/i18n';
import { Button } from '../controls/button/Button';
import styles from './ErrorFallbackPage.module.css';
import type { ViewLoadError } from './ViewLoadError';

type MissingViewProps = { error: ViewLoadError; onRetry: () => void };

/** The rest of the app works, so this offers no reload, which would cut a running call. */
export function MissingView({ error, onRetry }: MissingViewProps) {
  // The listener is registered once, yet calls the `onRetry` of the latest render; `ErrorBoundary`
  // passes a new function each time.
  const retry = useEffectEvent(onRetry);
  useEffect(() => {
    const onOnline = () => retry();
    window.addEventListener('online', onOnline);
    return () => window.removeEventListener('online', onOnline);
  }, []);
  return (
    <div className={styles.page}>
      <div>
        <h2 className={styles.headline}>{t(k.global_notification_errorSomethingWentWrong)}</h2>
        <p className={styles.text}>{error.advice}</p>
      </div>
      <div className={styles.buttons}>
        <Button onClick={onRetry}>{t(k.global_button_tryAgain_label)}</Button>
      </div>
    </div>
  );
}
