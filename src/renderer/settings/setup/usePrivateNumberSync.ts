import { useEffect } from 'react';
import { privateNumbersApi } from '@/renderer/core/api';
import { appLogger } from '@/renderer/core/logging';

/** Has the service fetch the user's numbers from the PBX, so that they are there for the first call. */
export function usePrivateNumberSync(): void {
  useEffect(() => {
    privateNumbersApi
      .sync()
      .catch((error) => appLogger.error('Error while syncing private phone numbers', error));
  }, []);
}
