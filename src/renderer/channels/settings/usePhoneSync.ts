import { privateNumbersApi } from '@/renderer/core/api';
import { setSynced, useAppDispatch } from '@/renderer/store';
import { useRequest } from '@/renderer/ui';

/** Has the service read the phones from the PBX again; what changed comes through the listener. */
export function usePhoneSync(): [sync: () => Promise<void>, isRunning: boolean] {
  const dispatch = useAppDispatch();
  const [run, isRunning] = useRequest('Error synchronizing phones');

  async function sync() {
    if (isRunning) return;
    dispatch(setSynced());
    await run(privateNumbersApi.sync);
  }
  return [sync, isRunning];
}
