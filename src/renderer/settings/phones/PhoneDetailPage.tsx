/*
 * Shows one phone, picked from the store by the id in the path, with a switch to connect or
 * disconnect it. The switch changes its display at once and calls the API behind it. Disconnecting
 * while just one phone is online takes a longer way: a confirmation, then clearing the user's
 * default phone, then the disconnection itself. Banners below the switch follow the state of the
 * phones in the store.
 */
import { useLocation, useParams } from 'react-router';
import { k, t } from '@/i18n';
import { phoneConnectionApi } from '@/renderer/core/api';
import { type Phone, updateUser, useCurrentUser, usePhonesState } from '@/renderer/store';
import {
  BackLink,
  buildDialogPath,
  InlineBanner,
  NavigateOnMount,
  SettingsCard,
  SettingsPageFrame,
  Switch,
  useAttempt,
  useConfirmDialog,
  useOptimisticValue,
} from '@/renderer/ui';
import { AllDisconnectedBanner, PhoneBadges } from './PhoneStatus';
import { ManageRoutingButton, SyncPhonesButton } from './phoneButtons';

export function PhoneDetailPage() {
  const params = useParams();
  const listPath = `${buildDialogPath(useLocation().pathname, 'settings')}/phone`;
  const { phones } = usePhonesState();
  const phone = phones.find(({ id }) => id === params.id);
  // Also applies when the phone vanishes from the store while its page is open. The history entry
  // is replaced, since going back to it would only redirect again.
  if (!phone) return <NavigateOnMount to={listPath} replace />;
  // The key gives each phone its own switch, so an optimistic value can't carry over to another
  // phone. The check with every would hold for an empty list too, but at this point the list has
  // at least the phone that was found.
  return (
    <>
      <BackLink
        id="settings-phone-detail-back-button"
        to={listPath}
        text={t(k.settingsPhonesDetail_link_backToPhones)}
      />
      <SettingsPageFrame title={phone.name} badge={<PhoneBadges phone={phone} />}>
        <SettingsCard>
          <ConnectionSwitch key={phone.id} phone={phone} />
          {phone.state === 'UNKNOWN' && <FaultyPhoneBanner />}
          {phones.every(({ state }) => state === 'UNREGISTER_SUCCESS') && <AllDisconnectedBanner />}
        </SettingsCard>
      </SettingsPageFrame>
    </>
  );
}

function ConnectionSwitch({ phone }: { phone: Phone }) {
  const askToConfirm = useConfirmDialog();
  const user = useCurrentUser();
  // Counts over all phones of the user, not just the one on this page.
  const onlineCount = usePhonesState().phones.filter(({ state }) => state === 'REGISTER_SUCCESS').length;
  const message = t(k.settingsPhonesDetail_connection_error_label_snackbar);
  const attempt = useAttempt(message);
  // The switch shows what the user has chosen, not whether the phone is registered: a phone in an
  // error state still reads as on unless the user has disconnected it.
  const [isConnected, setIsConnected] = useOptimisticValue(
    !phone.isDisconnectedByUser,
    (isOn) =>
      isOn
        ? phoneConnectionApi.enablePhoneConnection(phone.id)
        : phoneConnectionApi.disablePhoneConnection(phone.id),
    { logMessage: 'Error while updating phone connection', message },
  );

  async function disconnectLastPhone() {
    const clearDefault = () => updateUser(user.id, { defaultPhoneId: '' });
    // The order matters: the phone is disconnected only after the default has been cleared. If
    // that fails, the switch stays on and the connection is left alone.
    if (await attempt('Could not set default phone', clearDefault)) setIsConnected(false);
  }

  function change(isOn: boolean) {
    // Connecting never asks. With two phones online, or none, disconnecting goes ahead at once;
    // with exactly one it needs the confirmation. Until that is given the value is not touched, so
    // the switch stays on after a cancel.
    if (isOn || onlineCount !== 1) return setIsConnected(isOn);
    askToConfirm({
      text: t(k.settingsPhonesDetail_lastOnlinePhone_notification_text),
      actionLabel: t(k.global_button_disconnect_label),
      critical: true,
      onAction: disconnectLastPhone,
    });
  }

  return (
    <Switch
      label={t(k.settingsPhonesDetail_connection_toggleSwitch_label)}
      subline={t(k.settingsPhonesDetail_connection_toggleSwitch_description)}
      checked={isConnected}
      onChange={change}
    />
  );
}

/**
 * Offers the two ways out that the list page has as well: syncing the phones again or opening the
 * routing administration.
 */
const FaultyPhoneBanner = () => (
  <InlineBanner
    message={t(k.settingsPhonesDetail_connection_error_banner)}
    actions={
      <>
        <SyncPhonesButton />
        <ManageRoutingButton />
      </>
    }
  />
);
