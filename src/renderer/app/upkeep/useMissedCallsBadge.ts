import { useEffect } from 'react';
import { PlatformBridge } from '@/renderer/core/platform';
import { useAppSelector } from '@/renderer/store';

/** Marks the app's icon while a channel has open calls, and the user is signed in. */
export function useMissedCallsBadge(): void {
  const hasMissedCalls = useAppSelector(
    ({ settings, account }) =>
      settings.isBadgeEnabled && account.channels.some(({ unresolvedCalls }) => unresolvedCalls !== 0),
  );
  useEffect(() => void PlatformBridge.setMissedCalls(hasMissedCalls), [hasMissedCalls]);
  useEffect(() => () => PlatformBridge.setMissedCalls(false), []);
}
