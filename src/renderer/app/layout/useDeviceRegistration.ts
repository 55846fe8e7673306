import { useEffect } from 'react';
import { PlatformBridge } from '@/renderer/core/platform';
import { registerDevice, useCurrentUser } from '@/renderer/store';

/** Tells the service, once per user, on which device the app runs. */
export function useDeviceRegistration(): void {
  const { id: userId } = useCurrentUser();
  useEffect(() => {
    const os = PlatformBridge.os();
    if (!os) return;
    Promise.all([PlatformBridge.deviceId(), PlatformBridge.deviceName()]).then(([deviceId, name]) =>
      registerDevice(userId, deviceId, name.trim(), os, PlatformBridge.version()),
    );
  }, [userId]);
}
