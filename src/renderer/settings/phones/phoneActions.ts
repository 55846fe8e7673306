/*
 * Opens the routing administration in the browser and starts a sync of the phones, one at a time
 * per component that uses the hook.
 */
import { useRef } from 'react';
import { privateNumbersApi } from '@/renderer/core/api';
import { appLogger } from '@/renderer/core/logging';
import { PlatformBridge } from '@/renderer/core/platform';
import { withWriteLimit } from '@/renderer/core/withWriteLimit';
import { getAppBaseUrl } from '@/renderer/data';
import { setSynced, useAppDispatch } from '@/renderer/store';

export const openRoutingAdministration = () => PlatformBridge.openInBrowser(`${getAppBaseUrl()}/routing`);

/** Has the service read the phones from the PBX again; what changed comes through the listener. */
export function usePhoneSync(): () => Promise<void> {
  const dispatch = useAppDispatch();
  // A ref takes effect at once and without a render, so a second call in the same tick already
  // sees it.
  const isRunning = useRef(false);
  return async () => {
    if (isRunning.current) return;
    isRunning.current = true;
    dispatch(setSynced());
    // The error is logged and goes no further. So the line below is reached after a failure too,
    // and the next sync can start.
    await withWriteLimit(privateNumbersApi.sync).catch((error) =>
      appLogger.error('Error synchronizing phones', error),
    );
    isRunning.current = false;
  };
}
