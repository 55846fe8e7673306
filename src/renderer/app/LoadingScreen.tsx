import { k, t } from '@/i18n';
import { InlineBanner, useNetworkStatus } from '@/renderer/ui';
import styles from './LoadingScreen.module.css';
import { AccountErrorScreen } from './login/AccountErrorScreen';
import { useIsAccountOverdue } from './useIsAccountOverdue';

/** The page's own spinner still turns; this tells why it may turn for longer. */
export function LoadingScreen() {
  const { isNetworkOnline } = useNetworkStatus();
  const isOverdue = useIsAccountOverdue(true);

  if (isOverdue) return <AccountErrorScreen />;
  return (
    !isNetworkOnline && (
      <div className={styles.notice}>
        <InlineBanner overlay message={t(k.global_notification_errorOffline)} />
      </div>
    )
  );
}
