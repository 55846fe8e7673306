import { k, t } from '@/i18n';
import { appLogger } from '@/renderer/core/logging';
import { withWriteLimit } from '@/renderer/core/withWriteLimit';
import { NotificationTone, useSnackbar } from '@/renderer/ui';

/** Runs a write that the user waits for and tells whether it worked. A failure is logged and shown. */
export function useAttempt() {
  const { showSnackbar } = useSnackbar();
  return async (logMessage: string, write: () => Promise<unknown>): Promise<boolean> => {
    try {
      await withWriteLimit(write);
      return true;
    } catch (error) {
      appLogger.error(logMessage, error);
      showSnackbar(t(k.global_notification_genericError), NotificationTone.CRITICAL);
      return false;
    }
  };
}
