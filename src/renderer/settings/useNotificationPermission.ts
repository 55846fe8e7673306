import { useEffect, useState } from 'react';
import { appLogger } from '@/renderer/core/logging';
import { type PermissionState, PlatformBridge } from '@/renderer/core/platform';

/** Whether calls may be announced by the system, null until that is known, and the way to ask the user. */
export function useNotificationPermission() {
  const [permission, setPermission] = useState<PermissionState | null>(null);
  useEffect(() => PlatformBridge.checkNotificationPermission(setPermission), []);

  async function ask() {
    const answer = await PlatformBridge.requestNotificationPermission();
    appLogger.info(`Notification permission: ${answer}`);
    setPermission(answer);
  }

  return [permission, ask] as const;
}
