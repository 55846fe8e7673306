/*
 * Copies the HID setting and the name of the selected device into the analytics user properties,
 * at mount and whenever either changes.
 */
import { useEffect } from 'react';
import { amplitudeUpdateUserProperty } from '@/renderer/core/analytics';
import { useHidDevicesState } from '@/renderer/store';

export function useHeadsetAnalytics(): void {
  const { isHidEnabled, selectedDeviceName } = useHidDevicesState();
  useEffect(() => {
    amplitudeUpdateUserProperty('hid_enabled', isHidEnabled);
    amplitudeUpdateUserProperty('hid_selected_device', selectedDeviceName);
  }, [isHidEnabled, selectedDeviceName]);
}
