import { k, t } from '@/i18n';
import { appLogger } from '@/renderer/core/logging';
import { NotificationTone, useConfirmDialog, useSnackbar } from '@/renderer/ui';

/** Runs what the user asked for, so that a failure never looks like a success. */
export function useInboxActions() {
  const askToConfirm = useConfirmDialog();
  const { showSnackbar } = useSnackbar();

  /**
   * Resolves with whether it worked; a failure is logged and shown. It has no time limit as `useAttempt` has: files
   * may take longer, and each write to a document has a limit of its own.
   */
  async function attempt(logMessage: string, action: () => Promise<unknown>): Promise<boolean> {
    try {
      await action();
      return true;
    } catch (error) {
      appLogger.error(logMessage, error);
      showSnackbar(t(k.global_notification_errorSomethingWentWrong), NotificationTone.CRITICAL);
      return false;
    }
  }

  /** Asks first; the dialog stays, busy, until the deletion has settled. */
  function confirmDeletion(
    text: string,
    logMessage: string,
    action: () => Promise<unknown>,
    actionLabel?: string,
  ): void {
    const onAction = () => attempt(logMessage, action);
    askToConfirm({ text, actionLabel, critical: true, onAction });
  }

  return { attempt, confirmDeletion };
}
