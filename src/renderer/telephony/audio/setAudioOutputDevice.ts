/** An empty id stands for the system's default output. Some browsers can't choose; there nothing happens. */
export async function setAudioOutputDevice(
  element: HTMLAudioElement,
  deviceId?: string | null,
): Promise<void> {
  await element.setSinkId?.(deviceId || 'default');
}
