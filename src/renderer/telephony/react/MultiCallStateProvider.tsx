import { type ReactNode, useEffect, useEffectEvent, useState } from 'react';
import { callLogger } from '@/renderer/core/logging';
import type { CurrentUser } from '@/renderer/core/session';
import { appStore } from '@/renderer/store';
import { useSnackbar } from '@/renderer/ui';
import { createEngine } from '../createEngine';
import { MultiCallModel } from '../manager/MultiCallModel';
import { MultiCallContext } from './MultiCallContext';
import { defaultMultiCallSnapshot } from './MultiCallSnapshot';
import { MultiCallViewModelHandler } from './MultiCallViewModelHandler';
import { showCallErrorSnackbar } from './showCallErrorSnackbar';

/** Runs the call stack of the signed-in user while it is mounted. */
export function MultiCallStateProvider({ user, children }: { user: CurrentUser; children: ReactNode }) {
  const [snapshot, setSnapshot] = useState(defaultMultiCallSnapshot);
  const snackbar = useSnackbar();
  const getUser = useEffectEvent(() => user);
  const showError = useEffectEvent((error: unknown) => showCallErrorSnackbar(snackbar, error));

  useEffect(() => {
    callLogger.info('MultiCallStateProvider mounted: Initializing call stack…');
    const handler = new MultiCallViewModelHandler();
    let manager: MultiCallModel | undefined;
    let isMounted = true;
    try {
      // The user's document changes now and then; a running call must not notice.
      manager = new MultiCallModel({ getUser: () => getUser(), store: appStore, createEngine });
      handler.attach(manager);
      handler.on('callsChanged', setSnapshot);
      handler.on('statusChanged', (sessionConnectionStatus) =>
        setSnapshot((current) => ({ ...current, sessionConnectionStatus })),
      );
      handler.getSnapshot().then((initial) => isMounted && setSnapshot(initial));
    } catch (error) {
      callLogger.error('Error initializing MultiCallStateProvider', error);
      showError(error);
    }
    return () => {
      callLogger.info('MultiCallStateProvider unmounted: Destroying call stack…');
      isMounted = false;
      handler.destroy();
      void manager?.shutdown();
    };
  }, []);

  return <MultiCallContext value={snapshot}>{children}</MultiCallContext>;
}
