/*
 * Turns a caught error into a critical snackbar. The error's code decides its text, how long it
 * stays and whether it has a button. Callers keep the returned id if they want to close the
 * snackbar themselves.
 */
import { k, t } from '@/i18n';
import { PlatformBridge } from '@/renderer/core/platform';
import { Button, ButtonSize, NotificationTone, type useSnackbar } from '@/renderer/ui';
import { CallError, CallErrorCode, callErrorMessage } from '../vocabulary';

export const isDeviceMissingError = (error: unknown): boolean =>
  error instanceof CallError &&
  (error.error === CallErrorCode.INPUT_DEVICE_NOT_FOUND ||
    error.error === CallErrorCode.OUTPUT_DEVICE_NOT_FOUND);

/** Tells the user about a failure of the telephony engine, unless there is nothing to tell. Gives the snackbar's id. */
export function showCallErrorSnackbar(snackbar: ReturnType<typeof useSnackbar>, error: unknown) {
  // Errors of other kinds get the general text. An empty text shows nothing, and the caller then
  // gets undefined for an id.
  const message = error instanceof CallError ? callErrorMessage(error) : t(k.call_notification_unknownError);
  if (!message) return;
  const code = error instanceof CallError ? error.error : undefined;
  // A missing device keeps its message up without a time limit. Spreading false adds no option, so
  // other errors keep the default duration.
  return snackbar.showSnackbar(message, NotificationTone.CRITICAL, {
    ...(isDeviceMissingError(error) && { duration: Number.POSITIVE_INFINITY }),
    ...(code === CallErrorCode.ACCEPT_FAILED && {
      renderActions: (id) => (
        <Button
          buttonSize={ButtonSize.SMALL}
          onClick={() => {
            snackbar.closeSnackbar(id);
            PlatformBridge.openInBrowser(t(k.call_notification_actions_faqLink_firewall));
          }}
        >
          {t(k.global_faq_label)}
        </Button>
      ),
    }),
  });
}
