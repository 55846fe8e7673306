import { resolveRingtone } from '@/renderer/assets/ringtones';
import { useSettingsState } from '@/renderer/store';
import { findAudioDevice, findDeviceByName } from '@/renderer/telephony/react';

/** The devices and the ringtone that a call would use now, and what else can be chosen. */
export function useAudioDevices() {
  const settings = useSettingsState();
  const { devices, preferredAdditionalOutputDevice: storedAdditional } = settings;
  const speaker = findAudioDevice(devices, 'output', settings.preferredOutputDevice);
  const additional = (storedAdditional && findDeviceByName(devices, storedAdditional.name, 'output')) ?? null;
  const outputs = devices.filter(({ type }) => type === 'output');
  return {
    microphone: findAudioDevice(devices, 'input', settings.preferredInputDevice),
    microphones: devices.filter(({ type }) => type === 'input'),
    speaker,
    // The speaker may have fallen back to the additional device, and must still be shown.
    speakers: outputs.filter(({ name }) => name !== additional?.name || name === speaker?.name),
    storedAdditional,
    additional,
    additionals: outputs.filter(({ name }) => name !== speaker?.name),
    ringtone: resolveRingtone(settings.currentRingtone),
  };
}
