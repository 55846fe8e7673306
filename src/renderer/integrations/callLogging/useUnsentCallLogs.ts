import { useEffect } from 'react';
import { beforeSignOut } from '@/renderer/core/auth';
import { settingsEvents } from '@/renderer/core/platform';
import { callLogSessionManager, useCurrentUser } from '@/renderer/store';

const RETRY_MS = 5000;

/** Carries what the platform hasn't got of a call log over the end of the page, and sends it from the next one. */
export function useUnsentCallLogs(): void {
  const { masterSipId: accountId, webUserId: owner } = useCurrentUser();

  useEffect(() => {
    if (!accountId) return;
    const keep = () => callLogSessionManager.keepUnsent();
    const send = () => void callLogSessionManager.sendUnsent({ accountId, owner });
    send();
    const timer = setInterval(send, RETRY_MS);
    const cancelPush = beforeSignOut(() => callLogSessionManager.publishEndedCalls());
    addEventListener('pagehide', keep);
    settingsEvents.on('restarting', keep);
    return () => {
      clearInterval(timer);
      cancelPush();
      removeEventListener('pagehide', keep);
      settingsEvents.off('restarting', keep);
      keep();
    };
  }, [accountId, owner]);
}
