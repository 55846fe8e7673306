import { useCallback, useEffect } from 'react';
import { fetchAppExtension } from '@/renderer/core/api';
import { readTokens } from '@/renderer/core/auth';
import { appLogger } from '@/renderer/core/logging';
import {
  appStore,
  setExtension,
  useAppDispatch,
  useAppSelector,
  useCurrentUser,
  useExtensionsState,
} from '@/renderer/store';
import { SessionConnectionStatus } from '@/renderer/telephony/contracts';
import { getCallEngineKind } from '@/renderer/telephony/manager/callEngineKind';
import { useMultiCall } from '@/renderer/telephony/react';

const RETRY_DELAY_MS = 5000;

/** Gets the SIP credentials of the user's app extension; returns the function that gets them again. */
export function useAppExtension(): () => Promise<void> {
  const { webUserId } = useCurrentUser();
  const dispatch = useAppDispatch();
  const isNeeded = useNeedsAppExtension();

  const refresh = useCallback(async () => {
    try {
      const { id, sipCredentials } = await fetchAppExtension(webUserId);
      dispatch(setExtension({ id, ...sipCredentials }));
    } catch (error) {
      appLogger.error('Could not get app extension', error);
      // Those at hand may still be good once the network is back.
      if (!appStore.getState().extensions.appExtension) dispatch(setExtension(null));
    }
  }, [dispatch, webUserId]);

  useEffect(() => {
    if (isNeeded && readTokens()) void refresh();
  }, [isNeeded, refresh]);
  // A registration that keeps failing may be refused for a password that was changed.
  const isLost = useMultiCall().sessionConnectionStatus === SessionConnectionStatus.DISCONNECTED;
  useEffect(() => {
    if (isNeeded && isLost) void refresh();
  }, [isNeeded, isLost, refresh]);
  // As after a start without network. Nothing registers without credentials, so nothing else would ask again.
  const { appExtension, lastFetched } = useExtensionsState();
  useEffect(() => {
    if (!isNeeded || appExtension || !lastFetched) return;
    const timer = setTimeout(refresh, RETRY_DELAY_MS);
    return () => clearTimeout(timer);
  }, [isNeeded, appExtension, lastFetched, refresh]);
  return refresh;
}

/** While the account moves to the zel PBX it has no extensions yet. */
export const useNeedsAppExtension = (): boolean => useAppSelector(getCallEngineKind) === 'zel';
