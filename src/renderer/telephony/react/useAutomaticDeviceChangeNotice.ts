import { useEffect, useEffectEvent, useRef } from 'react';
import type { AudioDevice } from '@/renderer/core/calls/AudioDevice';
import { useAppSelector } from '@/renderer/store';
import { findAudioDevice } from '../audio/devices';

interface DeviceSituation {
  current: AudioDevice | null;
  preferred: AudioDevice | null;
  isPreferredInUse: boolean;
  hasDevices: boolean;
}

/** Calls back when the computer, and not the user, changed which device is used. */
export function useAutomaticDeviceChangeNotice(
  type: AudioDevice['type'],
  onChange: (device: AudioDevice | null) => void,
): void {
  const devices = useAppSelector((state) => state.settings.devices);
  const preferred = useAppSelector(({ settings }) =>
    type === 'input' ? settings.preferredInputDevice : settings.preferredOutputDevice,
  );
  const previousSituation = useRef<DeviceSituation>(undefined);

  const compare = useEffectEvent(() => {
    const current = findAudioDevice(devices, type, preferred);
    const isPreferredInUse = !!current && current.name === preferred?.name && current.type === type;
    const previous = previousSituation.current;
    previousSituation.current = { current, preferred, isPreferredInUse, hasDevices: devices.length > 0 };
    if (!previous?.hasDevices || devices.length === 0 || previous.preferred !== preferred) return;
    // The entry of the system's default takes the name of the device that it stands for.
    const hasDefaultMoved =
      !!previous.current?.default && !!current?.default && previous.current.name !== current.name;
    if (hasDefaultMoved || previous.isPreferredInUse !== isPreferredInUse) onChange(current);
  });

  // biome-ignore lint/correctness/useExhaustiveDependencies: these are what the comparison follows
  useEffect(() => compare(), [devices, preferred]);
}
