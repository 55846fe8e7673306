import { type ReactNode, useEffect, useMemo, useState } from 'react';
import { loadDatabase } from '@/renderer/core/cloud';
import { createGatewayClient } from '@/renderer/core/http';
import { appLogger } from '@/renderer/core/logging';
import { firestoreWorkerClient, inboxWorkerClient } from '@/renderer/store';
import { NetworkStatusContext } from '@/renderer/ui';

const PING_INTERVAL_MS = 10_000;
/** Rarely, but it has to notice an outage: the databases don't hear of its end by themselves. */
const UNWATCHED_PING_INTERVAL_MS = 60_000;
const PING_LIMIT_MS = 5000;

/** Whether the service can be reached, as its health endpoint tells. */
export function NetworkStatusProvider({ children }: { children: ReactNode }) {
  const isNetworkOnline = useServicePing();
  const value = useMemo(() => ({ isNetworkOnline }), [isNetworkOnline]);
  return <NetworkStatusContext value={value}>{children}</NetworkStatusContext>;
}

function useServicePing(): boolean {
  const [isOnline, setIsOnline] = useState(navigator.onLine);

  useEffect(() => {
    let isStopped = false;
    let pingedAt = Date.now();
    const check = async () => {
      // While all is well, a window that nobody looks at leaves the service in peace.
      const isWatched = !document.hidden && document.hasFocus();
      if (isOnline && !isWatched && Date.now() - pingedAt < UNWATCHED_PING_INTERVAL_MS) return;
      pingedAt = Date.now();
      const isReachable = await pingService();
      if (isStopped || isReachable === isOnline) return;
      appLogger.info(`Network status changed to: ${isReachable ? 'online' : 'offline'}`);
      setIsOnline(isReachable);
      if (isReachable) reconnectDatabases();
    };
    const timer = setInterval(check, PING_INTERVAL_MS);
    return () => {
      isStopped = true;
      clearInterval(timer);
    };
  }, [isOnline]);
  return isOnline;
}

/** Each worker and the page have a database client of their own, and none of them hears that an outage is over. */
function reconnectDatabases(): void {
  firestoreWorkerClient.reconnect();
  inboxWorkerClient.reconnect();
  loadDatabase()
    .then(({ reconnect }) => reconnect())
    .catch((error) => appLogger.warn('Could not reconnect the database', error));
}

async function pingService(): Promise<boolean> {
  try {
    const client = await createGatewayClient({ unauthenticated: true });
    await client.get('/health', { signal: AbortSignal.timeout(PING_LIMIT_MS) });
    return true;
  } catch (error) {
    appLogger.warn('User is offline because we are unable to ping TAVIX backend', error);
    return false;
  }
}
