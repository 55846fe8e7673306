/*
 * Wraps a request so that a component gets a busy flag and a plain true or false. The promise of
 * `run` doesn't reject when the request fails, so callers need no catch but must look at the
 * result.
 */
import { useState } from 'react';
import { k, t } from '@/i18n';
import { appLogger } from '@/renderer/core/logging';
import { withWriteLimit } from '@/renderer/core/withWriteLimit';
import { NotificationTone, useSnackbar } from '@/renderer/ui';

type Run = (request: () => Promise<unknown>) => Promise<boolean>;

/** For a request that the user waits for. `run` says whether it succeeded; a failure is logged and shown. */
export function useRequest(logMessage: string, message?: string): [run: Run, isRunning: boolean] {
  const { showSnackbar } = useSnackbar();
  // A count, not a flag: when one of two overlapping requests ends, 1 remains and isRunning stays
  // true.
  const [runningCount, setRunningCount] = useState(0);

  const run: Run = async (request) => {
    setRunningCount((count) => count + 1);
    try {
      await withWriteLimit(request);
      return true;
    } catch (error) {
      appLogger.error(logMessage, error);
      showSnackbar(message ?? t(k.global_notification_errorSomethingWentWrong), NotificationTone.CRITICAL);
      return false;
    } finally {
      setRunningCount((count) => count - 1);
    }
  };
  return [run, runningCount > 0];
}
