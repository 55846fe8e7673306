import { useState } from 'react';
import { useNetworkStatus, useTimeout } from '@/renderer/ui';

const ACCOUNT_LIMIT_MS = 30_000;

/** True while the user's data is still awaited after half a minute. */
export function useIsAccountOverdue(isAwaited: boolean): boolean {
  const { isNetworkOnline } = useNetworkStatus();
  const [isOverdue, setIsOverdue] = useState(false);
  // Time spent offline says nothing about the account.
  useTimeout(() => setIsOverdue(true), isAwaited && isNetworkOnline ? ACCOUNT_LIMIT_MS : null);
  return isAwaited && isOverdue;
}
