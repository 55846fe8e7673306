import { k, t } from '@/i18n';
import { PlatformBridge } from '@/renderer/core/platform';
import { Button, ButtonSize, NotificationTone, type useSnackbar } from '@/renderer/ui';
import { CallError, CallErrorCode, callErrorMessage } from '../vocabulary';

/** Tells the user about a failure of the telephony engine, unless there is nothing to tell. */
export function showCallErrorSnackbar(snackbar: ReturnType<typeof useSnackbar>, error: unknown): void {
  const message = error instanceof CallError ? callErrorMessage(error) : t(k.call_notification_unknownError);
  if (!message) return;
  const code = error instanceof CallError ? error.error : undefined;
  const isDeviceMissing =
    code === CallErrorCode.INPUT_DEVICE_NOT_FOUND || code === CallErrorCode.OUTPUT_DEVICE_NOT_FOUND;
  snackbar.showSnackbar(message, NotificationTone.CRITICAL, {
    ...(isDeviceMissing && { duration: Number.POSITIVE_INFINITY }),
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
