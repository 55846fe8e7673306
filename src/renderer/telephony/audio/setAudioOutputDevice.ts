import { SYSTEM_OUTPUT_ID } from './devices';

/** Without an id it's the system's output. Some browsers can't choose; there nothing happens. */
export async function setAudioOutputDevice(
  element: HTMLAudioElement,
  deviceId?: string | null,
): Promise<void> {
  await element.setSinkId?.(deviceId === SYSTEM_OUTPUT_ID ? '' : (deviceId ?? ''));
}
