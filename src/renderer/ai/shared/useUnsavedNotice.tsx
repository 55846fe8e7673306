/*
 * Keeps one notice at a time for each user of the hook, replaced by the next `show` and closed by
 * `hide` or by its own retry button.
 */
import { useRef } from 'react';
import { k, t } from '@/i18n';
import { Button, ButtonSize, NotificationTone, useSnackbar } from '@/renderer/ui';

/** Says that typed text isn't saved. It stays and offers another try, also when the field is long gone. */
export function useUnsavedNotice() {
  const { showSnackbar, closeSnackbar } = useSnackbar();
  // A ref, so that a callback from an earlier render still finds the current id.
  const shownId = useRef<string | number>(undefined);

  function hide() {
    if (shownId.current !== undefined) closeSnackbar(shownId.current);
    shownId.current = undefined;
  }

  function show(retry: () => unknown) {
    // The former notice has no time limit. Once its id was overwritten, nothing here could close
    // it.
    hide();
    const retryNow = () => {
      // Hidden before the retry starts, so a new failure can show its own notice.
      hide();
      retry();
    };
    shownId.current = showSnackbar(
      t(k.global_notification_errorSavingContentIntegration),
      NotificationTone.CRITICAL,
      {
        duration: Number.POSITIVE_INFINITY,
        renderActions: () => (
          <Button buttonSize={ButtonSize.MICRO} onClick={retryNow}>
            {t(k.global_button_tryAgain_label)}
          </Button>
        ),
      },
    );
  }

  return { show, hide };
}
