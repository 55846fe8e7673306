import { useEffect } from 'react';
import { k, t } from '@/i18n';
import { callLogEvents } from '@/renderer/store';
import { NotificationTone, useSnackbar } from '@/renderer/ui';

/** Tells the user that a call log didn't get through; what they wrote is still there. */
export function useCallLogPushErrorSnackbar(): void {
  const { showSnackbar } = useSnackbar();
  useEffect(() => {
    const report = () =>
      showSnackbar(t(k.global_notification_errorSomethingWentWrong), NotificationTone.CRITICAL);
    callLogEvents.on('onPushFailed', report);
    return () => {
      callLogEvents.off('onPushFailed', report);
    };
  }, [showSnackbar]);
}
