/*
 * Raises two platform notifications from effects: a welcome guarded by a flag in local storage,
 * and a connection loss that follows the telephony session's status.
 */
import { useEffect } from 'react';
import { PlatformBridge } from '@/renderer/core/platform';
import { SessionConnectionStatus } from '@/renderer/telephony/contracts';
import { useMultiCall } from '@/renderer/telephony/react';
import { localStore } from '@/shared/localStore';

const WELCOME_KEY = 'welcome-notification';

/** The system's own notices: a welcome, once per installation, and the loss of telephony while nobody looks. */
export function usePlatformNotifications(): void {
  const { sessionConnectionStatus, getEngine } = useMultiCall();
  const isLost = sessionConnectionStatus === SessionConnectionStatus.DISCONNECTED && getEngine() !== 'corvex';

  useEffect(() => {
    if (localStore.getItem(WELCOME_KEY) === 'true') return;
    // Stored before showing, so a second run of the effect shows nothing.
    localStore.setItem(WELCOME_KEY, 'true');
    PlatformBridge.notification.showWelcome();
  }, []);
  useEffect(() => {
    // Focus is checked only when the loss begins; leaving the window later raises no notice.
    if (!isLost || (!document.hidden && document.hasFocus())) return;
    PlatformBridge.notification.showConnectionLost();
    return () => PlatformBridge.notification.clearConnectionLost();
  }, [isLost]);
}
