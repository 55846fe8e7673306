/*
 * Turns the stored settings into the audio choice for a call. The preferred devices are looked up
 * in the stored device list, while the processing switches and the ringtone are taken from the
 * settings as they are now. It keeps no state, so a later change of settings needs a new call.
 */
import { resolveRingtone } from '@/renderer/assets/ringtones';
import type { RootState } from '@/renderer/store';
import { findAudioDevice } from '../audio/devices';
import type { CallAudioChoice } from '../contracts';

export function getCallAudioChoice({ settings }: Pick<RootState, 'settings'>): CallAudioChoice {
  const { devices, preferredAdditionalOutputDevice } = settings;
  const outputDevice = findAudioDevice(devices, 'output', settings.preferredOutputDevice);
  // Without a stored preference no look-up runs and the falsy preference itself is carried on.
  const additionalOutputDevice =
    preferredAdditionalOutputDevice && findAudioDevice(devices, 'output', preferredAdditionalOutputDevice);
  // An additional output with the same id as the main one becomes null, so one device is not
  // chosen twice.
  return {
    audioSettings: {
      noiseSuppression: {
        aiNoiseSuppression: settings.isAiNoiseSuppressionEnabled,
        noiseSuppression: settings.isNoiseSuppressionEnabled,
        echoCancellation: settings.isEchoCancellationEnabled,
        autoGainControl: settings.isAutoGainControlEnabled,
      },
      iceServers: [],
    },
    ringtone: resolveRingtone(settings.currentRingtone).src,
    isRingtoneMuted: settings.isRingtoneMuted,
    inputDevice: findAudioDevice(devices, 'input', settings.preferredInputDevice),
    outputDevice,
    additionalOutputDevice: additionalOutputDevice?.id === outputDevice?.id ? null : additionalOutputDevice,
  };
}
