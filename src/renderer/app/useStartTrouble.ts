import { useState } from 'react';
import { useNetworkStatus, useTimeout } from '@/renderer/ui';

const DATABASE_CHECK_MS = 5000;
const ACCOUNT_LIMIT_MS = 30_000;

export type StartTrouble = 'account' | 'database';

/** Why the user's data is still awaited: the browser has no databases, or after half a minute the account is to blame. */
export function useStartTrouble(isAwaited: boolean): StartTrouble | undefined {
  const { isNetworkOnline } = useNetworkStatus();
  const [isOverdue, setIsOverdue] = useState(false);
  const [hasDatabases, setHasDatabases] = useState<boolean>();
  useTimeout(() => void canOpenDatabase().then(setHasDatabases), isAwaited ? DATABASE_CHECK_MS : null);
  // Time spent offline says nothing about the account.
  useTimeout(() => setIsOverdue(true), isAwaited && isNetworkOnline ? ACCOUNT_LIMIT_MS : null);
  if (!isAwaited) return undefined;
  if (hasDatabases === false) return 'database';
  if (!isOverdue) return undefined;
  return hasDatabases ? 'account' : 'database';
}

const PROBE = 'Probe';

/** With a damaged profile none opens. The workers share the page's sign-in by one, and without it get no document. */
const canOpenDatabase = () =>
  new Promise<boolean>((resolve, reject) => {
    const request = indexedDB.open(PROBE);
    request.onerror = reject;
    request.onsuccess = () => {
      request.result.close();
      indexedDB.deleteDatabase(PROBE);
      resolve(true);
    };
  }).catch(() => false);
