import { useState } from 'react';
import { privateNumbersApi } from '@/renderer/core/api';
import { appLogger } from '@/renderer/core/logging';
import { withWriteLimit } from '@/renderer/core/withWriteLimit';
import { setSynced, useAppDispatch } from '@/renderer/store';

/** Has the service read the phones from the PBX again; what changed comes through the listener. */
export function usePhoneSync(): [sync: () => Promise<void>, isRunning: boolean] {
  const dispatch = useAppDispatch();
  const [isRunning, setIsRunning] = useState(false);

  async function sync() {
    if (isRunning) return;
    setIsRunning(true);
    dispatch(setSynced());
    await withWriteLimit(privateNumbersApi.sync).catch((error) =>
      appLogger.error('Error synchronizing phones', error),
    );
    setIsRunning(false);
  }
  return [sync, isRunning];
}
