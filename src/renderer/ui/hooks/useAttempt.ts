import { useState } from 'react';
import { k, t } from '@/i18n';
import { appLogger } from '@/renderer/core/logging';
import { withWriteLimit } from '@/renderer/core/withWriteLimit';
import { NotificationTone } from '../notices/NotificationTone';
import { useSnackbar } from '../notices/SnackbarContext';

type Write = () => Promise<unknown>;

/** Runs a write that the user waits for and tells whether it worked. A failure is logged and shown. */
export function useAttempt(message = t(k.global_notification_genericError)) {
  const { showSnackbar } = useSnackbar();
  return async (logMessage: string, write: Write): Promise<boolean> => {
    try {
      await withWriteLimit(write);
      return true;
    } catch (error) {
      appLogger.error(logMessage, error);
      showSnackbar(message, NotificationTone.CRITICAL);
      return false;
    }
  };
}

/** The same for one control, which shows that it is busy meanwhile. */
export function useRequest(
  logMessage: string,
  message = t(k.global_notification_errorSomethingWentWrong),
): [run: (write: Write) => Promise<boolean>, isRunning: boolean] {
  const attempt = useAttempt(message);
  const [runningCount, setRunningCount] = useState(0);

  async function run(write: Write) {
    setRunningCount((count) => count + 1);
    const isDone = await attempt(logMessage, write);
    setRunningCount((count) => count - 1);
    return isDone;
  }
  return [run, runningCount > 0];
}
