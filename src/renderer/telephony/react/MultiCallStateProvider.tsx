import { type ReactNode, useEffect, useEffectEvent, useRef, useState } from 'react';
import { callLogger } from '@/renderer/core/logging';
import { wait } from '@/renderer/core/waiting';
import { appStore, useCurrentUser } from '@/renderer/store';
import { useNetworkStatus, useSnackbar } from '@/renderer/ui';
import { SessionConnectionStatus } from '../contracts';
import type { MultiCallModel } from '../manager/MultiCallModel';
import { MultiCallContext } from './MultiCallContext';
import { defaultMultiCallSnapshot } from './MultiCallSnapshot';
import { MultiCallViewModelHandler } from './MultiCallViewModelHandler';
import { showCallErrorSnackbar } from './showCallErrorSnackbar';

const LOAD_RETRY_MS = 5000;

/** Both engines are large, and the first view shows without them. */
const loadEngines = () =>
  import('../manager/createCallManager').catch((error: unknown) =>
    callLogger.warn('Could not load the call engines', error),
  );

const snapshotWithoutEngines = {
  ...defaultMultiCallSnapshot,
  sessionConnectionStatus: SessionConnectionStatus.DISCONNECTED,
  // Some browsers remember a failed import until the page is loaded anew. The desktop's forced reload would sign out.
  reconnectSession: async () => window.location.reload(),
};

type MultiCallStateProviderProps = {
  /** True from the first main view on. */
  isStarted: boolean;
  children: ReactNode;
};

/** Runs the call stack of the signed-in user. Mount it above whatever may take a screen away: it ends all calls. */
export function MultiCallStateProvider({ isStarted, children }: MultiCallStateProviderProps) {
  const user = useCurrentUser();
  const [snapshot, setSnapshot] = useState(defaultMultiCallSnapshot);
  const manager = useRef<MultiCallModel>(null);
  const snackbar = useSnackbar();
  const getUser = useEffectEvent(() => user);
  const showError = useEffectEvent((error: unknown) => showCallErrorSnackbar(snackbar, error));

  useEffect(() => {
    if (!isStarted) return;
    callLogger.info('MultiCallStateProvider mounted: Initializing call stack…');
    const handler = new MultiCallViewModelHandler();
    let isMounted = true;
    const start = async () => {
      let engines = await loadEngines();
      while (!engines && isMounted) {
        setSnapshot(snapshotWithoutEngines);
        await wait(LOAD_RETRY_MS);
        engines = await loadEngines();
      }
      if (!engines || !isMounted) return;
      // The user's document changes now and then; a running call must not notice.
      manager.current = engines.createCallManager({ getUser: () => getUser(), store: appStore });
      handler.attach(manager.current);
      handler.on('callsChanged', setSnapshot);
      handler.on('statusChanged', (sessionConnectionStatus) =>
        setSnapshot((current) => ({ ...current, sessionConnectionStatus })),
      );
      const initial = await handler.getSnapshot();
      if (isMounted) setSnapshot(initial);
    };
    start().catch((error) => {
      callLogger.error('Error initializing MultiCallStateProvider', error);
      showError(error);
    });
    return () => {
      callLogger.info('MultiCallStateProvider unmounted: Destroying call stack…');
      isMounted = false;
      handler.destroy();
      void manager.current?.shutdown();
      manager.current = null;
    };
  }, [isStarted]);

  // After an outage the engines would wait for up to a minute before their next attempt.
  const { isNetworkOnline } = useNetworkStatus();
  useEffect(() => {
    if (isNetworkOnline) void manager.current?.reconnectSession();
  }, [isNetworkOnline]);

  return <MultiCallContext value={snapshot}>{children}</MultiCallContext>;
}
