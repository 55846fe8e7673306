/*
 * Offers the audio devices of one kind in a menu and stores the chosen one as the preferred
 * device. KINDS supplies what differs between input and output, the settings supply the devices,
 * and the microphone permission decides which notice stands in for an empty list. NextStep closes
 * the menu with one entry that depends on the same permission.
 */
import { k, t } from '@/i18n';
import { Icons, SolidIcons } from '@/renderer/assets/icons';
import type { AudioDevice } from '@/renderer/core/calls/AudioDevice';
import { PlatformBridge } from '@/renderer/core/platform';
import {
  setPreferredInputDevice,
  setPreferredOutputDevice,
  showDialog,
  useAppDispatch,
  useSettingsState,
} from '@/renderer/store';
import {
  findAudioDevice,
  findDeviceByName,
  toDeviceSelectOptions,
  useMediaDevices,
} from '@/renderer/telephony/react';
import { Menu, MenuDivider, MenuItem, MenuLinkItem, MenuRadioGroup } from '@/renderer/ui';
import styles from './AudioDeviceMenu.module.css';

/**
 * The keys are the values of AudioDevice['type'], so the component can look up its kind without
 * branching. The const assertion keeps each preference a literal, which lets it serve as a typed
 * key into the settings.
 */
const KINDS = {
  input: {
    Icon: Icons.InputDevice,
    label: k.global_deviceMenu_input_ariaLabel,
    noneFound: [k.avatarPopover_noMicrophone_title, k.avatarPopover_noMicrophone_description],
    preference: 'preferredInputDevice',
    prefer: setPreferredInputDevice,
  },
  output: {
    Icon: Icons.OutputDevice,
    label: k.global_deviceMenu_output_ariaLabel,
    noneFound: [k.avatarPopover_noSpeaker_title, k.avatarPopover_noSpeaker_description],
    preference: 'preferredOutputDevice',
    prefer: setPreferredOutputDevice,
  },
} as const;

/**
 * Has the same order as noneFound, title before description, as both are taken apart by the same
 * line.
 */
const NO_PERMISSION = [
  k.avatarPopover_missingPermission_title,
  k.global_appBanner_permissions_audioDenied_label,
] as const;

/** Chooses the microphone or the speaker. A running call follows the choice. */
export function AudioDeviceMenu({ type }: { type: AudioDevice['type'] }) {
  const dispatch = useAppDispatch();
  const settings = useSettingsState();
  const { micPermission } = useMediaDevices();
  const { Icon, label, noneFound, preference, prefer } = KINDS[type];
  // The device that rings in addition can't be the speaker as well.
  const takenName = type === 'output' ? settings.preferredAdditionalOutputDevice?.name : undefined;
  // Compares by name. For inputs takenName is undefined, so a microphone is kept even if it shares
  // its name with the additional ringing device.
  const devices = settings.devices.filter((device) => device.type === type && device.name !== takenName);
  // Shown only when the list is empty. Without the permission an empty list doesn't prove that no
  // device is there, so the notice speaks of the permission instead.
  const [title, description] = micPermission === 'granted' ? noneFound : NO_PERMISSION;

  // The radio items carry names as their values, so the name is first turned back into a device.
  // If none matches, the preference stays as it was.
  function choose(name: string) {
    const device = findDeviceByName(devices, name, type);
    if (!device) return;
    dispatch(prefer(device));
    // Runs for speakers as well as microphones. The choice is already stored by then and doesn't
    // wait for the outcome.
    void PlatformBridge._requestMicrophonePermission(device.id);
  }

  return (
    <Menu>
      <Menu.Trigger ariaLabel={t(label)} className={styles.trigger}>
        <Icon size={20} />
        {devices.length === 0 && <SolidIcons.Warning size={12} className={styles.warning} />}
      </Menu.Trigger>
      <Menu.List side="right" sideOffset={8} align="end">
        {devices.length > 0 ? (
          <MenuRadioGroup
            value={findAudioDevice(settings.devices, type, settings[preference])?.name ?? ''}
            onValueChange={choose}
          >
            {toDeviceSelectOptions(devices).map(({ id, name, displayValue }) => (
              <MenuRadioGroup.Item key={id} value={name} label={displayValue} />
            ))}
          </MenuRadioGroup>
        ) : (
          <MenuItem className={styles.notice}>
            <strong>{t(title)}</strong>
            {t(description)}
          </MenuItem>
        )}
        <MenuDivider />
        <NextStep />
      </Menu.List>
    </Menu>
  );
}

function NextStep() {
  const dispatch = useAppDispatch();
  const { micPermission, requestMicPermission } = useMediaDevices();

  if (micPermission === 'granted') {
    return (
      <MenuItem onClick={() => dispatch(showDialog({ type: 'settings', subPath: 'audio' }))}>
        {t(k.avatarPopover_audioSettings_button_label)}
        <Icons.ArrowRight className={styles.arrow} />
      </MenuItem>
    );
  }
  // Browsers don't ask again after a denial, so the entry leads to a help page instead of a new
  // request.
  if (micPermission === 'denied') {
    // The desktop app and the browser have separate help pages. The address is a translated text,
    // so it can differ by language.
    const isDesktop = PlatformBridge.platform() === 'desktop';
    const address = t(
      isDesktop ? k.global_faq_desktop_microphoneDenied_url : k.global_faq_microphoneDenied_url,
    );
    return <MenuLinkItem to={address}>{t(k.avatarPopover_helpcenter_button_label)}</MenuLinkItem>;
  }
  // Reached while the permission is neither granted nor denied, when a request can still bring up
  // the question.
  return (
    <MenuItem onClick={() => requestMicPermission()}>
      {t(k.global_appBanner_button_permissionPrompt_label)}
    </MenuItem>
  );
}
