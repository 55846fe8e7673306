import { useEffect } from 'react';
import { beforeSignOut } from '@/renderer/core/auth';
import { callLogSessionManager, pushAllCallLogs, useAppDispatch, useCurrentUser } from '@/renderer/store';

const RETRY_MS = 5000;

/** A sign-out pushes the open logs. What doesn't get through in time waits for the user's next page. */
export function usePushBeforeSignOut(): void {
  const dispatch = useAppDispatch();

  useEffect(() => {
    const cancelPush = beforeSignOut(() => dispatch(pushAllCallLogs()));
    return () => {
      cancelPush();
      callLogSessionManager.endSessions();
    };
  }, [dispatch]);
}

/** Sends what earlier pages and crashed windows have left, and the logs of callers who couldn't be looked up. */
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
