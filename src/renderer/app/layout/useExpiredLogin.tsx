/*
 * Keeps the expiry as a flag and lets one effect decide what follows from it. Without a call the
 * session ends at once; during a call a lasting notice offers to sign in again.
 */
import { useEffect, useEffectEvent, useState } from 'react';
import { k, t } from '@/i18n';
import { endExpiredSession, sessionEvents } from '@/renderer/core/auth';
import { useMultiCall } from '@/renderer/telephony/react';
import { Button, ButtonSize, NotificationTone, useEmitterEvent, useSnackbar } from '@/renderer/ui';

/** A login that has expired ends at once, but never cuts a running call off: then the user is told and may choose. */
export function useExpiredLogin(): void {
  const [hasExpired, setHasExpired] = useState(false);
  const isInCall = useMultiCall().activeCall !== null;
  const { showSnackbar, closeSnackbar } = useSnackbar();

  useEmitterEvent(sessionEvents, 'expired', () => setHasExpired(true));

  const tell = useEffectEvent(() => {
    const signInAgain = () => void endExpiredSession();
    const id = showSnackbar(t(k.global_notification_errorLoginAgain), NotificationTone.CRITICAL, {
      duration: Number.POSITIVE_INFINITY,
      renderActions: () => (
        <Button buttonSize={ButtonSize.SMALL} onClick={signInAgain}>
          {t(k.login_button_websignin_parlona)}
        </Button>
      ),
    });
    return () => closeSnackbar(id);
  });
  // The function returned by tell is the cleanup. When the call ends, isInCall changes, the notice
  // closes, and the effect runs again and ends the session.
  useEffect(() => {
    if (!hasExpired) return;
    if (isInCall) return tell();
    void endExpiredSession();
  }, [hasExpired, isInCall]);
}
