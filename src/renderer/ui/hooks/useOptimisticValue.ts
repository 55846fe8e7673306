import { useEffect, useRef, useState } from 'react';
import { k, t } from '@/i18n';
import { appLogger } from '@/renderer/core/logging';
import { withWriteLimit } from '@/renderer/core/withWriteLimit';
import { NotificationTone } from '../notices/NotificationTone';
import { useSnackbar } from '../notices/SnackbarContext';

/** How long a saved choice stands in for the server's value, which a listener brings a little later. */
const ECHO_LIMIT_MS = 5000;

type Failure = {
  /** The line in the log. */
  logMessage: string;
  /** What the user reads; by default that something went wrong. */
  message?: string;
  /** For an owner that has more to take back than the value. */
  onFailure?: () => void;
};

/**
 * For a control whose value lives on the server. The user's choice shows at once. Requests go one at a time, and of
 * the choices made meanwhile only the last is sent. When that fails, the server's value is back and a snackbar says so.
 * Values are compared by identity.
 */
export function useOptimisticValue<Value>(
  serverValue: Value,
  write: (value: Value) => Promise<unknown>,
  { logMessage, message, onFailure }: Failure,
): [value: Value, choose: (value: Value) => void, isSaving: boolean] {
  const { showSnackbar } = useSnackbar();
  const [choice, setChoice] = useState<{ value: Value; isSaved: boolean }>();
  const wanted = useRef<{ value: Value; write: typeof write }>(undefined);

  if (choice?.isSaved && Object.is(choice.value, serverValue)) setChoice(undefined);
  useEffect(() => {
    if (!choice?.isSaved) return;
    const timer = setTimeout(() => setChoice(undefined), ECHO_LIMIT_MS);
    return () => clearTimeout(timer);
  }, [choice]);

  async function send(request: { value: Value; write: typeof write }): Promise<void> {
    const isSaved = await withWriteLimit(() => request.write(request.value)).then(
      () => true,
      (error) => {
        appLogger.error(logMessage, error);
        return false;
      },
    );
    if (wanted.current && !Object.is(wanted.current.value, request.value)) return send(wanted.current);
    wanted.current = undefined;
    setChoice(isSaved ? { value: request.value, isSaved } : undefined);
    if (isSaved) return;
    onFailure?.();
    showSnackbar(message ?? t(k.global_notification_errorSomethingWentWrong), NotificationTone.CRITICAL);
  }

  function choose(value: Value) {
    const isSending = wanted.current !== undefined;
    wanted.current = { value, write };
    setChoice({ value, isSaved: false });
    if (!isSending) void send(wanted.current);
  }

  return [choice ? choice.value : serverValue, choose, choice?.isSaved === false];
}
