/*
 * Shows the login page and starts the sign-in in one of three ways: by the button, by itself on
 * the hand-over path, or by a magic link. Apart from the desktop app's button, all of them go
 * through attempt in useSignIn, which holds the loading state and reports failures. The screen
 * itself draws what that hook returns, plus a notice when the login has expired.
 */
import { useEffect, useEffectEvent, useState } from 'react';
import { useLocation } from 'react-router';
import { k, t } from '@/i18n';
import {
  followMagicLink,
  HAND_OVER_PATH,
  hasLoginExpired,
  isFramed,
  startDesktopSignIn,
  startSignIn,
} from '@/renderer/core/auth';
import { appLogger } from '@/renderer/core/logging';
import { isDesktopApp, PlatformBridge } from '@/renderer/core/platform';
import { getAppBaseUrl } from '@/renderer/data';
import {
  Button,
  ButtonSize,
  ButtonType,
  ExternalTextLink,
  InlineBanner,
  LinkSize,
  LinkStyle,
  NotificationTone,
  useSnackbar,
} from '@/renderer/ui';
import { LoginFrame } from './LoginFrame';
import styles from './LoginFrame.module.css';

const PRODUCT_NAME = 'Parlona';

export function LoginScreen() {
  const { signIn, isLeaving } = useSignIn();
  return (
    <LoginFrame title={t(k.login_title, PRODUCT_NAME)}>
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
      <p className={styles.secondary}>
        {t(k.login_text_noAccount)}
        {'\u00a0'}
        <ExternalTextLink to={getAppBaseUrl()} linkStyle={LinkStyle.INLINE} size={LinkSize.LARGE}>
          {t(k.login_link_registerNow_label)}
        </ExternalTextLink>
      </p>
    </LoginFrame>
  );
}

function useSignIn() {
  const { showSnackbar } = useSnackbar();
  const { pathname } = useLocation();
  const [isLeaving, setIsLeaving] = useState(false);

  // On success outside a frame, the button stays loading on purpose: the page is about to be left,
  // and a second press would start another sign-in. A failure brings the button back.
  const attempt = async (leave: () => Promise<void>) => {
    setIsLeaving(true);
    try {
      await leave();
      // A frame stays, and its user may close the sign-in's window.
      if (isFramed()) setIsLeaving(false);
    } catch (error) {
      appLogger.error('Could not sign in', error);
      showSnackbar(t(k.login_notification_errorLogin), NotificationTone.CRITICAL, { duration: 30_000 });
      setIsLeaving(false);
    }
  };
  // In the desktop app this bypasses attempt, so neither the loading state nor the snackbar below
  // applies.
  const signIn = () => (isDesktopApp() ? startDesktopSignIn() : void attempt(startSignIn));

  // Whoever comes here from the desktop app has pressed its login button already.
  const signInForDesktop = useEffectEvent(() => {
    if (pathname === HAND_OVER_PATH) void attempt(startSignIn);
  });
  // Runs on mount only; the effect event lets it read the path without running again when that
  // changes.
  useEffect(() => signInForDesktop(), []);

  // The link handler is registered once, while the effect event makes each link use the attempt of
  // the latest render.
  const followLink = useEffectEvent((link: string) => void attempt(() => followMagicLink(link)));
  useEffect(() => PlatformBridge.handleUri({ onMagicLink: (link) => followLink(link) }), []);
  return { signIn, isLeaving };
}
