/*
 * Provides the selects for microphone, speaker and additional ringing device, each paired with a
 * way to try it: a level meter or a ringtone test. `useAudioDevices` supplies both the lists and
 * the current choices, and a new choice goes to the store as a whole `AudioDevice`. The three
 * fields share `DeviceSelect`, which translates between devices and the names that the select
 * works with.
 */
import type { ReactNode } from 'react';
import { k, t } from '@/i18n';
import type { AudioDevice } from '@/renderer/core/calls/AudioDevice';
import {
  clearAdditionalOutput,
  setPreferredInputDevice,
  setPreferredOutputDevice,
  updateAdditionalOutput,
  useAppDispatch,
} from '@/renderer/store';
import { toDeviceSelectOptions, useMediaDevices } from '@/renderer/telephony/react';
import { Select, Switch } from '@/renderer/ui';
import styles from './DeviceFields.module.css';
import { MicrophoneLevelMeter } from './MicrophoneLevelMeter';
import { RingtoneTestButton } from './RingtoneTestButton';
import { useAudioDevices } from './useAudioDevices';

/**
 * The meter listens to the same microphone that the select shows. It stays disabled until the
 * permission is granted, so that showing this page does not open the microphone before then.
 */
export function MicrophoneField({ placeholder }: { placeholder: string }) {
  const dispatch = useAppDispatch();
  const { micPermission } = useMediaDevices();
  const { microphone, microphones } = useAudioDevices();
  return (
    <div className={styles.withMeter}>
      <DeviceSelect
        label={t(k.global_description_inputDevice)}
        placeholder={placeholder}
        devices={microphones}
        chosen={microphone}
        onChoose={(device) => dispatch(setPreferredInputDevice(device))}
      />
      <MicrophoneLevelMeter inputDevice={microphone} disabled={micPermission !== 'granted'} />
    </div>
  );
}

export function SpeakerField({ placeholder }: { placeholder: string }) {
  const dispatch = useAppDispatch();
  const { speaker, speakers, ringtone } = useAudioDevices();
  return (
    <FieldWithTest>
      <DeviceSelect
        label={t(k.global_description_outputDevice)}
        placeholder={placeholder}
        devices={speakers}
        chosen={speaker}
        onChoose={(device) => dispatch(setPreferredOutputDevice(device))}
      />
      <RingtoneTestButton
        outputDevice={speaker}
        ringtone={ringtone.src}
        label={t(k.global_button_testSelectedRingtone_alt)}
      />
    </FieldWithTest>
  );
}

/** The second device that rings. */
export function AdditionalDeviceFields() {
  const dispatch = useAppDispatch();
  // `storedAdditional` is the saved choice and `additional` the device to use for it. If only the
  // first is set, the select stays enabled and its placeholder names the device that was not
  // found.
  const { storedAdditional, additional, additionals, ringtone } = useAudioDevices();
  // The first candidate is what turning the switch on selects. It is undefined for an empty list,
  // and then the switch is disabled, unless a device is stored: that one can still be cleared.
  const [otherOutputDevice] = additionals;
  return (
    <>
      <Switch
        label={t(k.settings_checkbox_additionalAudioDevice_label)}
        subline={t(k.settingsPreferences_description_hearOnAdditionalDevices)}
        checked={storedAdditional !== null}
        disabled={!storedAdditional && !otherOutputDevice}
        onChange={(isOn) =>
          dispatch(
            isOn && otherOutputDevice ? updateAdditionalOutput(otherOutputDevice) : clearAdditionalOutput(),
          )
        }
      />
      <FieldWithTest>
        <DeviceSelect
          label={t(k.global_textInput_additionalDevice_label)}
          placeholder={
            storedAdditional && !additional
              ? t(k.global_checkbox_additionalDeviceNotFound_placeholder, storedAdditional.name)
              : t(k.global_checkbox_additionalDeviceOutput_placeholder)
          }
          devices={additionals}
          chosen={additional}
          disabled={!storedAdditional}
          onChoose={(device) => dispatch(updateAdditionalOutput(device))}
        />
        <RingtoneTestButton
          outputDevice={additional}
          ringtone={ringtone.src}
          label={t(k.global_button_playRingtoneOnAdditionalDevice_alt)}
        />
      </FieldWithTest>
    </>
  );
}

/** A select with the `RingtoneTestButton` beside it. */
export const FieldWithTest = ({ children }: { children: ReactNode }) => (
  <div className={styles.withTest}>{children}</div>
);

type DeviceSelectProps = {
  label: string;
  placeholder: string;
  devices: AudioDevice[];
  /**
   * Null, or a device that is not among the options, leaves the select on its placeholder.
   */
  chosen: AudioDevice | null;
  disabled?: boolean;
  onChoose: (device: AudioDevice) => void;
};

/**
 * Names, not ids, identify a device here: the select's value, the lookup of the shown option and
 * the way back in `choose` all compare `name`. If two devices share a name, `choose` passes on the
 * first.
 */
function DeviceSelect({ label, placeholder, devices, chosen, disabled, onChoose }: DeviceSelectProps) {
  const options = toDeviceSelectOptions(devices);
  const shown = options.find(({ name }) => name === chosen?.name);
  // The select reports just a name, while callers need the device. A name that is no longer in the
  // list is ignored.
  const choose = (name: string) => {
    const device = devices.find((each) => each.name === name);
    if (device) onChoose(device);
  };
  return (
    <Select value={shown?.name ?? null} onChange={choose} disabled={disabled || options.length === 0}>
      <Select.Trigger label={label} placeholder={placeholder}>
        {shown?.displayValue}
      </Select.Trigger>
      <Select.List>
        {options.map(({ id, name, displayValue }) => (
          <Select.List.Item key={id} value={name}>
            {displayValue}
          </Select.List.Item>
        ))}
      </Select.List>
    </Select>
  );
}
