import { useEffect } from 'react';
import { beforeSignOut } from '@/renderer/core/auth';
import { settingsEvents } from '@/renderer/core/platform';
import { callLogSessionManager, pushEndedCalls, useAppDispatch, useCurrentUser } from '@/renderer/store';

const RETRY_MS = 5000;

/** Carries what the platform hasn't got of a call log over the end of the page, or of the sign-in. */
export function useCallLogKeeping(): void {
  const dispatch = useAppDispatch();

  useEffect(() => {
    const keep = () => callLogSessionManager.keepUnsent();
    const cancelPush = beforeSignOut(() => dispatch(pushEndedCalls()));
    addEventListener('pagehide', keep);
    settingsEvents.on('restarting', keep);
    return () => {
      cancelPush();
      removeEventListener('pagehide', keep);
      settingsEvents.off('restarting', keep);
      callLogSessionManager.endSessions();
    };
  }, [dispatch]);
}

/** Sends what has been kept. */
export function useUnsentCallLogs(): void {
  const { masterSipId: accountId, webUserId: owner } = useCurrentUser();

  useEffect(() => {
    if (!accountId) return;
    const send = () => void callLogSessionManager.sendUnsent({ accountId, owner });
    send();
    const timer = setInterval(send, RETRY_MS);
    return () => clearInterval(timer);
  }, [accountId, owner]);
}
