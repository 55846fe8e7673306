/*
 * Listens for call errors and sorts them into three outcomes. Ordinary errors get a snackbar at
 * once. A missing device leads to a permission reminder if microphone access is the cause, and
 * otherwise to a lasting notice that is closed when devices turn up.
 */
import { useEffect, useRef, useState } from 'react';
import { useAppSelector } from '@/renderer/store';
import { useEmitterEvent, useSnackbar } from '@/renderer/ui';
import { areMicrophonesWithheld } from '../audio/devices';
import { useMediaDevices } from './MediaDevicesContext';
import { useMultiCall } from './MultiCallContext';
import { isDeviceMissingError, showCallErrorSnackbar } from './showCallErrorSnackbar';
import { usePermissionSnackbars } from './usePermissionSnackbars';

/**
 * Shows the failures of calls that nobody waits for, and the missing permissions that would make calls fail.
 * The main layout mounts it once.
 */
export function useCallErrorSnackbar(): void {
  const { eventEmitter } = useMultiCall();
  const { micPermission } = useMediaDevices();
  const snackbar = useSnackbar();
  const [microphoneReminders, setMicrophoneReminders] = useState(0);
  const [isWithheld, setIsWithheld] = useState(false);
  const closeDeviceNotice = useRef(() => {});
  const hasDevices = useAppSelector(({ settings }) =>
    ['input', 'output'].every((wanted) => settings.devices.some(({ type }) => type === wanted)),
  );
  // A withheld microphone is passed on as 'prompt' only until both an input and an output are
  // listed. After that the reported permission counts again.
  usePermissionSnackbars(isWithheld && !hasDevices ? 'prompt' : micPermission, microphoneReminders);
  useEffect(() => {
    if (hasDevices) closeDeviceNotice.current();
  }, [hasDevices]);

  useEmitterEvent(eventEmitter, 'onCallError', async (error) => {
    if (!isDeviceMissingError(error)) return void showCallErrorSnackbar(snackbar, error);
    // Without the permission no device is listed, connected or not.
    const isGrantedForOnce = micPermission === 'granted' && (await areMicrophonesWithheld());
    setIsWithheld(isGrantedForOnce);
    // A count changes with each failed call, 0 to 1 to 2, where a flag would stay true and trigger
    // nothing the second time.
    if (micPermission !== 'granted' || isGrantedForOnce) return setMicrophoneReminders((count) => count + 1);
    // The older notice goes first, so that repeated failures do not pile up notices that never
    // expire.
    closeDeviceNotice.current();
    const id = showCallErrorSnackbar(snackbar, error);
    closeDeviceNotice.current = () => id !== undefined && snackbar.closeSnackbar(id);
  });
}
