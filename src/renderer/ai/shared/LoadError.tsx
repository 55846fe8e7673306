import { k, t } from '@/i18n';
import { Button, ButtonSize, InlineBanner } from '@/renderer/ui';

/** Stands for settings that could not be read, which would otherwise look like none. */
export const LoadError = ({ onRetry }: { onRetry: () => void }) => (
  <InlineBanner
    message={t(k.global_notification_errorSomethingWentWrong)}
    actions={
      <Button buttonSize={ButtonSize.MICRO} onClick={onRetry}>
        {t(k.global_button_tryAgain_label)}
      </Button>
    }
  />
);
