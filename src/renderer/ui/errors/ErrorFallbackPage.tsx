/*
 * Shows the general error page, with one button that reloads the app and another that exports the
 * log. The error text and the component stack are added below when `isLocalDevHost()` says so.
 */
import type { ErrorInfo } from 'react';
import { k, t } from '@/i18n';
import { PlatformBridge } from '@/renderer/core/platform';
import { isLocalDevHost } from '@/renderer/data';
import { Button } from '../controls/button/Button';
import { ButtonType } from '../controls/button/buttonTypes';
import styles from './ErrorFallbackPage.module.css';

type ErrorFallbackPageProps = {
  /**
   * Unknown because JavaScript can throw any value: an `Error` is shown by its message, anything
   * else through `String`, so a thrown 'x' reads as x.
   */
  error: unknown;
  /** Known a moment after the error. */
  errorInfo?: ErrorInfo;
};

export function ErrorFallbackPage({ error, errorInfo }: ErrorFallbackPageProps) {
  return (
    <div className={styles.page}>
      <div>
        <h2 className={styles.headline}>{t(k.global_notification_errorSomethingWentWrong)}</h2>
        <p className={styles.text}>{t(k.global_notification_errorTryAgainLater)}</p>
      </div>
      <div className={styles.buttons}>
        <Button buttonType={ButtonType.PRIMARY} onClick={() => PlatformBridge.window.forceReload()}>
          {t(k.global_button_reloadApp_label)}
        </Button>
        <Button onClick={() => PlatformBridge.exportLog()}>{t(k.appMenu_contextButton_exportLog)}</Button>
      </div>
      {isLocalDevHost() && (
        <pre className={styles.details}>
          {error instanceof Error ? error.message : String(error)}
          {errorInfo?.componentStack}
        </pre>
      )}
    </div>
  );
}
