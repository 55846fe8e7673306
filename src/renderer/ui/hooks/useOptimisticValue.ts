import { useLayoutEffect, useReducer, useState } from 'react';
import { k, t } from '@/i18n';
import { appLogger } from '@/renderer/core/logging';
import { PendingValue } from '@/renderer/core/PendingValue';
import { NotificationTone } from '../notices/NotificationTone';
import { useSnackbar } from '../notices/SnackbarContext';

type Failure = {
  /** The line in the log. */
  logMessage: string;
  /** What the user reads; by default that something went wrong. */
  message?: string;
  /** For an owner that has more to take back than the value. */
  onFailure?: () => void;
};

/**
 * For a control whose value lives on the server: the user's choice shows at once, and a snackbar tells when it
 * couldn't be saved. `isSaving` lasts until the rest of the app knows the value too.
 */
export function useOptimisticValue<Value>(
  serverValue: Value,
  write: (value: Value) => Promise<unknown>,
  { logMessage, message, onFailure }: Failure,
): [value: Value, choose: (value: Value) => void, isSaving: boolean] {
  const { showSnackbar } = useSnackbar();
  const [, draw] = useReducer((count: number) => count + 1, 0);
  const [pending] = useState(() => new PendingValue(serverValue, draw));
  useLayoutEffect(() => pending.report(serverValue), [pending, serverValue]);

  const choose = (value: Value) =>
    void pending
      .choose(value, () => write(value))
      .catch((error) => {
        appLogger.error(logMessage, error);
        onFailure?.();
        showSnackbar(message ?? t(k.global_notification_errorSomethingWentWrong), NotificationTone.CRITICAL);
      });
  return [pending.value, choose, pending.isSaving];
}
