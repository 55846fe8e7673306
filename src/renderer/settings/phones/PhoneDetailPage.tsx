import { useLocation, useParams } from 'react-router';
import { k, t } from '@/i18n';
import { phoneConnectionApi } from '@/renderer/core/api';
import { appLogger } from '@/renderer/core/logging';
import { withWriteLimit } from '@/renderer/core/withWriteLimit';
import {
  type Phone,
  showDialog,
  updateUser,
  useAppDispatch,
  useCurrentUser,
  usePhonesState,
} from '@/renderer/store';
import {
  BackLink,
  Button,
  ButtonSize,
  ButtonType,
  buildDialogPath,
  InlineBanner,
  NavigateOnMount,
  NotificationTone,
  SettingsCard,
  SettingsPageFrame,
  Switch,
  useOptimisticValue,
  useSnackbar,
} from '@/renderer/ui';
import { AllDisconnectedBanner, PhoneBadges } from './PhoneStatus';
import { openRoutingAdministration, usePhoneSync } from './phoneActions';

export function PhoneDetailPage() {
  const params = useParams();
  const listPath = `${buildDialogPath(useLocation().pathname, 'settings')}/phone`;
  const { phones } = usePhonesState();
  const phone = phones.find(({ id }) => id === params.id);
  if (!phone) return <NavigateOnMount to={listPath} replace />;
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
  const dispatch = useAppDispatch();
  const user = useCurrentUser();
  const { showSnackbar } = useSnackbar();
  const onlineCount = usePhonesState().phones.filter(({ state }) => state === 'REGISTER_SUCCESS').length;
  const message = t(k.settingsPhonesDetail_connection_error_label_snackbar);
  const [isConnected, setIsConnected] = useOptimisticValue(
    !phone.isDisconnectedByUser,
    (isOn) =>
      isOn
        ? phoneConnectionApi.enablePhoneConnection(phone.id)
        : phoneConnectionApi.disablePhoneConnection(phone.id),
    { logMessage: 'Error while updating phone connection', message },
  );

  async function disconnectLastPhone() {
    try {
      await withWriteLimit(() => updateUser(user.id, { defaultPhoneId: '' }));
      setIsConnected(false);
    } catch (error) {
      appLogger.error('Could not set default phone', error);
      showSnackbar(message, NotificationTone.CRITICAL);
    }
  }

  function change(isOn: boolean) {
    if (isOn || onlineCount !== 1) return setIsConnected(isOn);
    const params = {
      text: t(k.settingsPhonesDetail_lastOnlinePhone_notification_text),
      actionLabel: t(k.global_button_disconnect_label),
      critical: true,
      onAction: disconnectLastPhone,
    };
    dispatch(showDialog({ type: 'confirm', params }));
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

function FaultyPhoneBanner() {
  const sync = usePhoneSync();
  return (
    <InlineBanner
      message={t(k.settingsPhonesDetail_connection_error_banner)}
      actions={
        <>
          <Button buttonSize={ButtonSize.SMALL} onClick={sync}>
            {t(k.settingsPhones_button_syncPhones)}
          </Button>
          <Button
            buttonType={ButtonType.QUIET}
            buttonSize={ButtonSize.SMALL}
            onClick={openRoutingAdministration}
          >
            {t(k.settingsPhones_button_manageRouting)}
          </Button>
        </>
      }
    />
  );
}
