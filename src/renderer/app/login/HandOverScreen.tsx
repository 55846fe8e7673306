/*
 * Hands the browser's sign-in over to the desktop app as soon as it mounts, and shows how that
 * went. One state drives the screen: a spinner while waiting, then either a button to hand over
 * again or the failure text. Both outcomes also offer a way out through SignOutButton.
 */
import { useCallback, useEffect, useState } from 'react';
import { k, t } from '@/i18n';
import { asksForPassword, handSignInOver, startSignIn } from '@/renderer/core/auth';
import { hideStartupSpinner } from '@/renderer/core/hideStartupSpinner';
import { appLogger } from '@/renderer/core/logging';
import { Button, ButtonType, Spinner } from '@/renderer/ui';
import { LoginFrame } from './LoginFrame';
import styles from './LoginFrame.module.css';
import { SignOutButton } from './SignOutButton';

/** Shown in the browser after signing in there for the desktop app. */
export function HandOverScreen() {
  const [state, setState] = useState<'waiting' | 'done' | 'failed'>('waiting');
  // It has no dependencies and so stays the same function, which keeps the effect below from
  // handing over again on a later render.
  const handOver = useCallback(async () => {
    // Going back to waiting also removes the button, so a second press can't start another attempt
    // meanwhile.
    setState('waiting');
    try {
      // When a sign-in has to start first, the state stays at waiting. The await matters: without
      // it, a rejection would miss the catch below.
      if (asksForPassword()) return await startSignIn();
      await handSignInOver();
      setState('done');
    } catch (error) {
      appLogger.error('Could not hand the sign-in over to the desktop app', error);
      setState('failed');
    }
  }, []);
  useEffect(() => {
    hideStartupSpinner();
    void handOver();
  }, [handOver]);

  if (state === 'waiting') {
    return (
      <LoginFrame>
        <Spinner size="large" className={styles.waiting} />
      </LoginFrame>
    );
  }
  // Trying again goes through the sign-out here and doesn't call handOver once more.
  if (state === 'failed') {
    return (
      <LoginFrame title={t(k.desktop_login_redirect_headline_failed)}>
        <p className={styles.secondary}>{t(k.desktop_login_redirect_description_failed)}</p>
        <SignOutButton buttonType={ButtonType.PRIMARY}>{t(k.global_button_tryAgain_label)}</SignOutButton>
      </LoginFrame>
    );
  }
  return (
    <LoginFrame title={t(k.desktop_login_redirect_headline)}>
      <p className={styles.secondary}>{t(k.desktop_login_redirect_description)}</p>
      <Button buttonType={ButtonType.PRIMARY} onClick={handOver}>
        {t(k.desktop_login_redirect_open_app_button)}
      </Button>
      <SignOutButton buttonType={ButtonType.QUIET}>{t(k.global_button_logout_label)}</SignOutButton>
    </LoginFrame>
  );
}
