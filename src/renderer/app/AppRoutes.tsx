/*
 * Chooses between the login screen, an empty page and the signed-in app by the auth state, and
 * supplies the callback that turns a sign-in error code into a snackbar.
 */
import { useEffect } from 'react';
import { k, t } from '@/i18n';
import { SessionErrorCode } from '@/renderer/core/auth';
import { hideStartupSpinner } from '@/renderer/core/hideStartupSpinner';
import { PlatformBridge } from '@/renderer/core/platform';
import { NotificationTone, useSnackbar } from '@/renderer/ui';
import { LoginScreen } from './login/LoginScreen';
import { SignedInApp } from './SignedInApp';
import { useAuthState } from './useAuthState';

/** Signed out, there is nothing but the login screen. */
export function AppRoutes() {
  const authState = useAuthState(useSignInErrorSnackbar());
  const { status } = authState;
  useEffect(() => {
    // Signed in, the main view hides the spinner itself, and while loading it has to go on turning
    // over the empty page.
    if (status === 'signedOut') hideStartupSpinner();
  }, [status]);

  if (status === 'signedOut') return <LoginScreen />;
  if (status === 'loading') return null;
  // The key mounts everything anew for another user id: the providers below make their store and
  // query client once per mount.
  return <SignedInApp key={authState.userId} userId={authState.userId} />;
}

function useSignInErrorSnackbar() {
  const { showSnackbar } = useSnackbar();
  return (code: SessionErrorCode | undefined) => {
    // The login screen itself tells about a login that has ended.
    if (code === SessionErrorCode.SESSION_EXPIRED || code === SessionErrorCode.SIGNED_OUT) return;
    // An undefined code gets the general text for 30 seconds, an unknown user a text of its own
    // for 60.
    const isUnknownUser = code === SessionErrorCode.USER_NOT_FOUND;
    showSnackbar(
      t(isUnknownUser ? k.login_notification_errorLogin_firebaseNotFound : k.login_notification_errorLogin),
      NotificationTone.CRITICAL,
      { duration: isUnknownUser ? 60_000 : 30_000 },
    );
    if (code === SessionErrorCode.INSUFFICIENT_PRODUCT) {
      PlatformBridge.openInBrowser(t(k.global_login_insufficent_product_url));
    }
  };
}
