import { useEffect } from 'react';
import { k, t } from '@/i18n';
import { InlineBanner, Spinner, useNetworkStatus } from '@/renderer/ui';
import { hideStartupSpinner } from './hideStartupSpinner';
import styles from './LoadingScreen.module.css';

/** Takes over from the page's own spinner and says so when there is no connection. */
export function LoadingScreen() {
  const { isNetworkOnline } = useNetworkStatus();
  useEffect(hideStartupSpinner, []);
  return (
    <div className={styles.screen}>
      <Spinner size="large" />
      {!isNetworkOnline && <InlineBanner overlay message={t(k.global_notification_errorOffline)} />}
    </div>
  );
}
