import { k, t } from '@/i18n';
import type { AudioDevice } from '@/renderer/core/calls/AudioDevice';
import { callLogger } from '@/renderer/core/logging';
import type { AudioCaptureConstraints, NoiseSuppressionSwitches } from '../contracts';

const DEFAULT_DEVICE_ID = 'default';
/** Of the system's output, where the browser doesn't list it. */
export const SYSTEM_OUTPUT_ID = 'default-mobile-speaker';

export async function listAudioDevices(): Promise<AudioDevice[]> {
  try {
    const devices = await navigator.mediaDevices.enumerateDevices();
    return devices
      .filter(({ kind, deviceId }) => deviceId && (kind === 'audioinput' || kind === 'audiooutput'))
      .map(({ kind, deviceId, groupId, label }) => ({
        id: deviceId,
        groupId,
        name: label || 'Unknown',
        type: kind === 'audioinput' ? 'input' : 'output',
        default: deviceId === DEFAULT_DEVICE_ID,
      }));
  } catch (error) {
    callLogger.error('Error while getting audio devices', error);
    return [];
  }
}

/**
 * Even with the permission, Firefox withholds the device ids until the page has opened a microphone. It calls a
 * permission for once granted too, and then asks the user again.
 */
export async function areMicrophonesWithheld(): Promise<boolean> {
  const devices = await navigator.mediaDevices.enumerateDevices();
  const inputs = devices.filter(({ kind }) => kind === 'audioinput');
  return inputs.length > 0 && inputs.every(({ deviceId }) => !deviceId);
}

async function listUnlockedAudioDevices(): Promise<AudioDevice[]> {
  let stream: MediaStream | undefined;
  try {
    if (await areMicrophonesWithheld()) {
      stream = await navigator.mediaDevices.getUserMedia({ audio: true });
    }
  } catch (error) {
    callLogger.warn('Could not open the microphone to list the devices', error);
  }
  const devices = await listAudioDevices();
  stopStream(stream);
  return devices;
}

/**
 * For use once the microphone is granted. Phones and Safari play through the system's output without listing it, and
 * Firefox lists no output but those that share a device with a microphone. Gives null when aborted meanwhile.
 */
export async function listAudioDevicesWithMobileFallback({
  signal,
}: AbortController): Promise<AudioDevice[] | null> {
  const devices = await listUnlockedAudioDevices();
  if (signal.aborted) return null;
  const isMobile = /android|webos|iphone|ipad/i.test(navigator.userAgent);
  const canChooseOutput = !isMobile && 'setSinkId' in HTMLMediaElement.prototype;
  const listsAllOutputs = canChooseOutput && !('selectAudioOutput' in navigator.mediaDevices);
  if (listsAllOutputs || devices.some((device) => device.type === 'output' && device.default)) return devices;
  return [
    ...devices,
    {
      id: SYSTEM_OUTPUT_ID,
      groupId: 'default-mobile-speaker-group',
      name: t(k.global_default_outputDevice),
      type: 'output',
      default: true,
    },
  ];
}

export const findDeviceByName = (devices: AudioDevice[], name: string, type: AudioDevice['type']) =>
  devices.find((device) => device.name === name && device.type === type);

/** The preferred device while it is there, else the system's default, else any. */
export function findAudioDevice(
  devices: AudioDevice[],
  type: AudioDevice['type'],
  preferred: AudioDevice | null,
): AudioDevice | null {
  const ofType = devices.filter((device) => device.type === type);
  return (
    devices.find(({ name, type }) => name === preferred?.name && type === preferred.type) ??
    ofType.find((device) => device.default) ??
    ofType[0] ??
    null
  );
}

export function stopStream(stream: MediaStream | undefined): void {
  for (const track of stream?.getTracks() ?? []) track.stop();
}

export const buildAudioConstraints = (
  deviceId: string,
  switches: Partial<NoiseSuppressionSwitches> = {
    noiseSuppression: true,
    echoCancellation: true,
    autoGainControl: true,
  },
): AudioCaptureConstraints => ({ audio: { ...switches, deviceId: { exact: deviceId } }, video: false });

/** The names of the devices with these ids, as far as they are known. */
export async function getAudioDeviceNames(ids: {
  input?: string;
  output?: string;
}): Promise<{ input?: string; output?: string }> {
  const devices = await listAudioDevices();
  const nameOf = (type: AudioDevice['type']) =>
    devices.find((device) => device.type === type && device.id === ids[type])?.name;
  return { input: nameOf('input'), output: nameOf('output') };
}
