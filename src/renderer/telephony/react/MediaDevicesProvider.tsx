import { type ReactNode, useCallback, useEffect, useMemo, useRef, useState } from 'react';
import { flushSync } from 'react-dom';
import { k, type TranslationEntry, t } from '@/i18n';
import type { AudioDevice } from '@/renderer/core/calls/AudioDevice';
import { callLogger } from '@/renderer/core/logging';
import { PlatformBridge } from '@/renderer/core/platform';
import { updateDevices, updateHidDevices, useAppDispatch } from '@/renderer/store';
import { NotificationTone, useSnackbar } from '@/renderer/ui';
import { buildAudioConstraints, listAudioDevicesWithMobileFallback } from '../audio/devices';
import { listHidHeadsets, matchHidDevices } from '../audio/hidHeadsets';
import {
  MediaDevicesContext,
  type MediaDevicesContextValue,
  type MicPermission,
} from './MediaDevicesContext';
import { useAutomaticDeviceChangeNotice } from './useAutomaticDeviceChangeNotice';

/** Keeps the lists of audio devices and headsets current and tells the user when one is missing. */
export function MediaDevicesProvider({ children }: { children: ReactNode }) {
  const [micPermission, setMicPermission] = useState<MicPermission>(null);
  const refresh = useDeviceRefresh(micPermission);
  useDeviceChangeSnackbar('input', k.global_confirmdialog_headset_text_deviceType_input);
  useDeviceChangeSnackbar('output', k.global_confirmdialog_headset_text_deviceType_output);

  useEffect(() => PlatformBridge.checkMicrophonePermission(setMicPermission), []);

  const value = useMemo(
    (): MediaDevicesContextValue => ({
      micPermission,
      async requestMicPermission(deviceId) {
        const permission = await PlatformBridge._requestMicrophonePermission(deviceId);
        // Firefox may have called it granted before, and yet have withheld the devices.
        if (permission === micPermission) await refresh();
        setMicPermission(permission);
        return permission;
      },
      async getMicrophoneStream(deviceId) {
        if (!navigator.mediaDevices?.getUserMedia) throw new Error('Could not get mediaDevices');
        const stream = await navigator.mediaDevices.getUserMedia(buildAudioConstraints(deviceId));
        setMicPermission('granted');
        return stream;
      },
      async requestHidDevice() {
        const [device] = await PlatformBridge.settings.hid.requestHidDevice();
        if (!device) return null;
        await refresh();
        return device;
      },
    }),
    [micPermission, refresh],
  );

  return <MediaDevicesContext value={value}>{children}</MediaDevicesContext>;
}

/** Lists the devices now and after every change; gives the function that lists them again. */
function useDeviceRefresh(micPermission: MicPermission): () => Promise<void> {
  const dispatch = useAppDispatch();
  const { showSnackbar } = useSnackbar();
  const running = useRef<AbortController>(undefined);

  const refresh = useCallback(async () => {
    running.current?.abort();
    const controller = new AbortController();
    running.current = controller;
    if (micPermission !== 'granted') {
      dispatch(updateHidDevices([]));
      dispatch(updateDevices([]));
      return;
    }
    try {
      const [headsets, devices] = await Promise.all([
        listHidHeadsets(),
        listAudioDevicesWithMobileFallback(controller),
      ]);
      if (!devices) return;
      dispatch(updateHidDevices(headsets));
      // The change is told as it is rendered; a missing device is told last, so that it lies in front.
      flushSync(() => dispatch(updateDevices(matchHidDevices(devices, headsets))));
      const notice = getMissingDeviceNotice(devices);
      if (notice) showSnackbar(t(notice), NotificationTone.CRITICAL);
    } catch (error) {
      callLogger.error('Error while fetching media devices', error);
    }
  }, [micPermission, dispatch, showSnackbar]);

  useEffect(() => {
    void refresh();
    navigator.mediaDevices?.addEventListener('devicechange', refresh);
    return () => {
      navigator.mediaDevices?.removeEventListener('devicechange', refresh);
      running.current?.abort();
    };
  }, [refresh]);

  return refresh;
}

function getMissingDeviceNotice(devices: AudioDevice[]): TranslationEntry | undefined {
  const hasInput = devices.some(({ type }) => type === 'input');
  const hasOutput = devices.some(({ type }) => type === 'output');
  if (!hasInput && !hasOutput) return k.global_notification_errorNoMicrophoneAndSpeakers;
  if (!hasInput) return k.global_notification_errorNoMicrophoneConnected;
  return hasOutput ? undefined : k.global_notification_errorNoSpeakers;
}

function useDeviceChangeSnackbar(type: AudioDevice['type'], kind: TranslationEntry): void {
  const { showSnackbar } = useSnackbar();
  useAutomaticDeviceChangeNotice(type, (device) => {
    // That there is none any more is told anyway.
    if (!device) return;
    const text = t(k.global_notification_automaticDeviceChange, t(kind), device.name);
    showSnackbar(text, NotificationTone.INFO);
  });
}
