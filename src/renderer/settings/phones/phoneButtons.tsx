/*
 * Provides the buttons for managing the routing and for syncing the phones, shared by the list of
 * phones and the page of a single one.
 */
import { k, t } from '@/i18n';
import { usePhoneSync } from '@/renderer/channels/settings/usePhoneSync';
import { PlatformBridge } from '@/renderer/core/platform';
import { getAppBaseUrl } from '@/renderer/data';
import { Button, ButtonSize, ButtonType } from '@/renderer/ui';

/**
 * Exported on its own for the empty list of phones, which has its own button for it.
 */
export const openRoutingAdministration = () => PlatformBridge.openInBrowser(`${getAppBaseUrl()}/routing`);

export const ManageRoutingButton = () => (
  <Button buttonType={ButtonType.QUIET} buttonSize={ButtonSize.SMALL} onClick={openRoutingAdministration}>
    {t(k.settingsPhones_button_manageRouting)}
  </Button>
);

export function SyncPhonesButton() {
  const [sync, isSyncing] = usePhoneSync();
  return (
    <Button buttonSize={ButtonSize.SMALL} loading={isSyncing} onClick={sync}>
      {t(k.settingsPhones_button_syncPhones)}
    </Button>
  );
}
