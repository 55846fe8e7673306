/*
 * Shows the page for signing in, with a notice when an earlier login has expired. The button calls
 * `startSignIn` and shows a loading state until that settles. A failure is logged and told in a
 * snackbar, and the user can then try again from the same button.
 */
import { useState } from 'react';
import { k, t } from '@/i18n';
import { hasLoginExpired, startSignIn } from '@/renderer/core/auth';
import { appLogger } from '@/renderer/core/logging';
import { getAppBaseUrl } from '@/renderer/data';
import {
  Button,
  ButtonSize,
  ButtonType,
  ExternalTextLink,
  InlineBanner,
  NotificationTone,
  TitleBar,
  useSnackbar,
  Wordmark,
} from '@/renderer/ui';
import styles from './LoginScreen.module.css';

const PRODUCT_NAME = 'Parlona';

export function LoginScreen() {
  const { showSnackbar } = useSnackbar();
  const [isLeaving, setIsLeaving] = useState(false);

  const signIn = async () => {
    // Set before the wait, so the button shows at once that something happens.
    setIsLeaving(true);
    try {
      await startSignIn();
    } catch (error) {
      appLogger.error('Could not reach the login server', error);
      // Shown for 30 seconds, as the user may be looking elsewhere by the time the attempt fails.
      showSnackbar(t(k.login_notification_errorLogin), NotificationTone.CRITICAL, { duration: 30_000 });
    }
    // Reached after success and failure alike, because the `catch` doesn't throw again. If the
    // page is still there, its button is usable once more.
    setIsLeaving(false);
  };

  return (
    <div className={styles.window}>
      <TitleBar windowType="login" />
      <main className={styles.content}>
        <Wordmark className={styles.logo} />
        <h1 className={styles.title}>{t(k.login_title, PRODUCT_NAME)}</h1>
        {hasLoginExpired() && (
          <InlineBanner
            className={styles.notice}
            tone={NotificationTone.INFO}
            message={t(k.global_notification_errorLoginAgain)}
          />
        )}
        <Button
          buttonType={ButtonType.PRIMARY}
          buttonSize={ButtonSize.LARGE}
          loading={isLeaving}
          onClick={signIn}
        >
          {t(k.login_button_websignin_parlona)}
        </Button>
        <p className={styles.noAccount}>
          {t(k.login_text_noAccount)}
          {'\u00a0'}
          <ExternalTextLink to={getAppBaseUrl()}>{t(k.login_link_registerNow_label)}</ExternalTextLink>
        </p>
      </main>
    </div>
  );
}
