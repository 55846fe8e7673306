/*
 * Lets the user turn headset control on, choose a headset by its product name and pair a new one.
 * The store holds the flag, the known HID devices and the selected name; the headset itself is
 * looked up from these on each render. Pairing only selects the new device's name, so its
 * abilities appear once the device is also in the store's list.
 */
import { k, t } from '@/i18n';
import { Icons } from '@/renderer/assets/icons';
import { appLogger } from '@/renderer/core/logging';
import {
  clearSelectedDevice,
  enableHid,
  updateSelectedDevice,
  useAppDispatch,
  useHidDevicesState,
} from '@/renderer/store';
import { hasDropButton, hasMomentaryHookSwitch } from '@/renderer/telephony/headset/headsetReports';
import { useMediaDevices } from '@/renderer/telephony/react';
import {
  Button,
  ButtonSize,
  ButtonType,
  ExternalTextLink,
  InlineBanner,
  NotificationTone,
  Select,
  Switch,
  TestAccountOnlyFieldset,
} from '@/renderer/ui';
import styles from './HeadsetFields.module.css';
import { HidCapabilityTable } from './HidCapabilityTable';

/** Which headset's buttons take and end calls. */
export function HeadsetFields() {
  const dispatch = useAppDispatch();
  const { hidDevices, isHidEnabled, selectedDeviceName } = useHidDevicesState();
  // Undefined when the selected headset is not in the list. The select then shows its placeholder
  // and the abilities are left out, but the stored name stays, so the headset is shown again when
  // it returns.
  const headset = hidDevices.find(({ productName }) => productName === selectedDeviceName);
  // One headset may show up as several HID devices.
  const names = [...new Set(hidDevices.map(({ productName }) => productName))];

  // Turning control on selects the first name, and turning it off clears the selection. With no
  // known device the switch still goes on, which enables the button for pairing one.
  function setEnabled(isOn: boolean) {
    if (!isOn) dispatch(clearSelectedDevice());
    else if (names[0] !== undefined) dispatch(updateSelectedDevice(names[0]));
    // Comes last, so that the selection is already up to date when the flag changes.
    dispatch(enableHid(isOn));
  }

  return (
    <>
      <Switch
        label={t(k.global_toggle_updateHeadsetManager_headline)}
        subline={
          <span className={styles.subline}>
            {t(k.global_toggle_updateHeadsetManager_description)}
            <ExternalTextLink to={t(k.settings_audio_hid_support_faq_parlona)}>
              {t(k.audioSettings_hiqFaqButton_text)}
            </ExternalTextLink>
          </span>
        }
        checked={isHidEnabled}
        onChange={setEnabled}
      />
      <div className={styles.headset}>
        <Select
          value={headset?.productName ?? null}
          onChange={(name) => dispatch(updateSelectedDevice(name))}
          disabled={!isHidEnabled || names.length === 0}
        >
          <Select.Trigger
            label={t(k.settings_audio_selectHidDevices_label)}
            placeholder={t(k.settings_audio_selectHidDevices_placeholder)}
          >
            {headset?.productName}
          </Select.Trigger>
          <Select.List>
            {names.map((name) => (
              <Select.List.Item key={name} value={name}>
                {name}
              </Select.List.Item>
            ))}
          </Select.List>
        </Select>
        {headset && <HeadsetAbilities headset={headset} />}
        <PairButton disabled={!isHidEnabled} />
      </div>
    </>
  );
}

/**
 * The hint appears only for a headset with a momentary hook switch, and its text depends on
 * whether there is a separate drop button.
 */
const HeadsetAbilities = ({ headset }: { headset: HIDDevice }) => (
  <>
    {hasMomentaryHookSwitch(headset) && (
      <InlineBanner
        tone={NotificationTone.INFO}
        message={t(
          hasDropButton(headset)
            ? k.settings_audio_hid_limitedControl_hint
            : k.settings_audio_hid_limitedControlNoDrop_hint,
        )}
      />
    )}
    <TestAccountOnlyFieldset>
      <HidCapabilityTable device={headset} />
    </TestAccountOnlyFieldset>
  </>
);

function PairButton({ disabled }: { disabled: boolean }) {
  const dispatch = useAppDispatch();
  const { requestHidDevice } = useMediaDevices();
  // A request that ends without a device selects nothing. A failed one is only logged, and the
  // current selection stays.
  const pair = () =>
    requestHidDevice().then(
      (device) => device && dispatch(updateSelectedDevice(device.productName)),
      (error) => appLogger.error('Could not pair a HID device', error),
    );
  return (
    <Button
      buttonType={ButtonType.QUIET}
      buttonSize={ButtonSize.MICRO}
      className={styles.pair}
      disabled={disabled}
      onClick={pair}
    >
      <Icons.Add size={16} />
      {t(k.settings_audio_addHidDevices_button_label)}
    </Button>
  );
}
