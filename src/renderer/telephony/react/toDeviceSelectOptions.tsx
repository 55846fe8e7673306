import type { ReactNode } from 'react';
import { Icons } from '@/renderer/assets/icons';
import type { AudioDevice } from '@/renderer/core/calls/AudioDevice';
import styles from './toDeviceSelectOptions.module.css';

type DeviceSelectOption = { id: string; name: string; displayValue: ReactNode };

/** A select works with the `name`, as ids change between runs. Devices of a headset carry its icon. */
export const toDeviceSelectOptions = (devices: AudioDevice[]): DeviceSelectOption[] =>
  devices.map(({ id, name, hidDevice }) => ({
    id,
    name,
    displayValue: hidDevice ? (
      <>
        {name}
        <Icons.Headset size={16} className={styles.headset} />
      </>
    ) : (
      name
    ),
  }));
