/*
 * Keeps a snackbar with a sign-in button open while an expired login is still in use. The expiry
 * event makes React read the in-use flag again, and an effect turns the flag into a shown or
 * closed snackbar.
 */
import { useEffect, useEffectEvent, useSyncExternalStore } from 'react';
import { k, t } from '@/i18n';
import {
  endExpiredSession,
  isExpiredLoginInUse,
  leaveExpiredSession,
  sessionEvents,
} from '@/renderer/core/auth';
import { isHeldInThisWindow } from '@/renderer/core/windowLocks';
import { askBeforeSignOut, useAppDispatch } from '@/renderer/store';
import { Button, ButtonSize, NotificationTone, useSnackbar } from '@/renderer/ui';

/** Tells of a login that has expired and ends only after a call or unsaved text, in this window or another. */
export function useExpiredLogin(): void {
  const isInUse = useSyncExternalStore(followExpiry, isExpiredLoginInUse);
  const { showSnackbar, closeSnackbar } = useSnackbar();
  const dispatch = useAppDispatch();
  const signInAgain = () => {
    if (isHeldInThisWindow('window-at-work')) void dispatch(askBeforeSignOut(endExpiredSession));
    else leaveExpiredSession();
  };

  const tell = useEffectEvent(() => {
    const id = showSnackbar(t(k.global_notification_errorLoginAgain), NotificationTone.CRITICAL, {
      duration: Number.POSITIVE_INFINITY,
      renderActions: () => (
        <Button buttonSize={ButtonSize.SMALL} onClick={signInAgain}>
          {t(k.login_button_websignin_parlona)}
        </Button>
      ),
    });
    // Serves as the effect's cleanup: without a time limit, the snackbar has to be closed here.
    return () => closeSnackbar(id);
  });
  useEffect(() => (isInUse ? tell() : undefined), [isInUse]);
}

/**
 * Kept outside the hook, since a new function on each render would make React subscribe again.
 */
function followExpiry(listener: () => void) {
  sessionEvents.on('expired', listener);
  return () => void sessionEvents.off('expired', listener);
}
