import { createContext, useContext } from 'react';
import type { PermissionState } from '@/renderer/core/platform';

/** Null until the first check has answered. */
export type MicPermission = PermissionState | null;

export interface MediaDevicesContextValue {
  micPermission: MicPermission;
  requestMicPermission(deviceId?: string): Promise<MicPermission>;
  /** The caller has to stop the stream's tracks. */
  getMicrophoneStream(deviceId: string): Promise<MediaStream>;
  /** Lets the user pair a headset; null when none was chosen. */
  requestHidDevice(): Promise<HIDDevice | null>;
}

export const MediaDevicesContext = createContext<MediaDevicesContextValue>({
  micPermission: null,
  requestMicPermission: async () => 'granted',
  getMicrophoneStream: async () => new MediaStream(),
  requestHidDevice: async () => null,
});

export const useMediaDevices = () => useContext(MediaDevicesContext);
