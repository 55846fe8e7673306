import { useState } from 'react';
import { k, t } from '@/i18n';
import { InlineBanner, lazyView, useNetworkStatus, useTimeout } from '@/renderer/ui';
import styles from './LoadingScreen.module.css';

const ACCOUNT_LIMIT_MS = 30_000;

const AccountErrorScreen = lazyView(
  async () => (await import('./login/AccountErrorScreen')).AccountErrorScreen,
);

/** The page's own spinner still turns; this tells why it may turn for longer. */
export function LoadingScreen() {
  const { isNetworkOnline } = useNetworkStatus();
  const [isOverdue, setIsOverdue] = useState(false);
  // Time spent offline says nothing about the account.
  useTimeout(() => setIsOverdue(true), isNetworkOnline ? ACCOUNT_LIMIT_MS : null);

  if (isOverdue) return <AccountErrorScreen />;
  return (
    !isNetworkOnline && (
      <div className={styles.notice}>
        <InlineBanner overlay message={t(k.global_notification_errorOffline)} />
      </div>
    )
  );
}
