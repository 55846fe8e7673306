import { k, t } from '@/i18n';
import { InlineBanner, useNetworkStatus } from '@/renderer/ui';
import styles from './LoadingScreen.module.css';
import { StartTroubleScreen } from './login/StartTroubleScreen';
import { useStartTrouble } from './useStartTrouble';

/** The page's own spinner still turns; this tells why it may turn for longer. */
export function LoadingScreen() {
  const { isNetworkOnline } = useNetworkStatus();
  const trouble = useStartTrouble(true);

  if (trouble) return <StartTroubleScreen trouble={trouble} />;
  return (
    !isNetworkOnline && (
      <div className={styles.notice}>
        <InlineBanner overlay message={t(k.global_notification_errorOffline)} />
      </div>
    )
  );
}
