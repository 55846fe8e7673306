/*
 * Shows a banner about contacts that could not be connected, with a button that opens the settings
 * dialog at its integrations page. `names` goes into the message as one ready string, so a caller
 * with several CRMs joins them first.
 */
import { k, t } from '@/i18n';
import { showDialog, useAppDispatch } from '@/renderer/store';
import { Button, ButtonSize, InlineBanner } from '@/renderer/ui';

type IntegrationErrorBannerProps = { names: string; overlay?: boolean };

/** Leads to the settings, where the named CRMs are connected again. */
export function IntegrationErrorBanner({ names, overlay }: IntegrationErrorBannerProps) {
  const dispatch = useAppDispatch();
  return (
    <InlineBanner
      overlay={overlay}
      message={t(k.global_notifications_errorConnectingContacts, names)}
      actions={
        <Button
          buttonSize={ButtonSize.SMALL}
          onClick={() => dispatch(showDialog({ type: 'settings', subPath: 'integrations' }))}
        >
          {t(k.settingsIntegrations_aiSummary_viewSettings_label)}
        </Button>
      }
    />
  );
}
