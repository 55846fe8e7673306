import { useEffect, useRef, useState } from 'react';
import { k, t } from '@/i18n';
import { appLogger } from '@/renderer/core/logging';
import { ECHO_LIMIT_MS, withoutReported } from '@/renderer/core/unreportedWrites';
import { withWriteLimit } from '@/renderer/core/withWriteLimit';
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
 * For a control whose value lives on the server. The user's choice shows at once. Requests go one at a time, and of
 * the choices made meanwhile only the last is sent. When that fails, the server's value is back and a snackbar says so.
 * Values are compared by identity. `isSaving` lasts until the rest of the app knows the value too.
 */
export function useOptimisticValue<Value>(
  serverValue: Value,
  write: (value: Value) => Promise<unknown>,
  { logMessage, message, onFailure }: Failure,
): [value: Value, choose: (value: Value) => void, isSaving: boolean] {
  const { showSnackbar } = useSnackbar();
  const [choice, setChoice] = useState<{ value: Value }>();
  const wanted = useRef<{ value: Value; write: typeof write }>(undefined);
  /** Sent, but not reported yet: until then the server's value is one from before. */
  const [sent, setSent] = useState<readonly Value[]>([]);

  const [reported, setReported] = useState(serverValue);
  if (!Object.is(reported, serverValue)) {
    setReported(serverValue);
    setSent(withoutReported(sent, serverValue));
  }
  const isCaughtUp = sent.every((value) => Object.is(value, serverValue));
  if (!choice && isCaughtUp && sent.length > 0) setSent([]);
  useEffect(() => {
    if (choice || sent.length === 0) return;
    const timer = setTimeout(() => setSent([]), ECHO_LIMIT_MS);
    return () => clearTimeout(timer);
  }, [choice, sent]);

  async function send(request: { value: Value; write: typeof write }): Promise<void> {
    setSent((values) => [...values, request.value]);
    const isSaved = await withWriteLimit(() => request.write(request.value)).then(
      () => true,
      (error) => {
        appLogger.error(logMessage, error);
        return false;
      },
    );
    if (!isSaved) setSent((values) => values.slice(0, -1));
    if (wanted.current && !Object.is(wanted.current.value, request.value)) return send(wanted.current);
    wanted.current = undefined;
    setChoice(undefined);
    if (isSaved) return;
    onFailure?.();
    showSnackbar(message ?? t(k.global_notification_errorSomethingWentWrong), NotificationTone.CRITICAL);
  }

  function choose(value: Value) {
    const isSending = wanted.current !== undefined;
    wanted.current = { value, write };
    setChoice({ value });
    if (!isSending) void send(wanted.current);
  }

  const shown = choice ? choice.value : sent.length > 0 ? sent.at(-1)! : serverValue;
  return [shown, choose, !!choice || sent.length > 0];
}
