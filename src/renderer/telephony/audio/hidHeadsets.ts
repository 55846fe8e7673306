/*
 * Picks out the telephony headsets among the HID devices and links them to audio devices by
 * comparing names. Without the HID API, or after an error, the list of headsets is empty, and
 * matching against an empty list gives the audio devices back unmarked.
 */
import type { AudioDevice } from '@/renderer/core/calls/AudioDevice';
import { callLogger } from '@/renderer/core/logging';
import { HEADSET_USAGE, HidUsagePage } from '../headset/hidUsages';

/** The telephony headsets that the user let the app control. */
export async function listHidHeadsets(): Promise<HIDDevice[]> {
  if (!navigator.hid) {
    callLogger.info('HID API not available in this environment');
    return [];
  }
  try {
    const headsets = (await navigator.hid.getDevices()).filter(({ collections }) =>
      collections.some(
        ({ usagePage, usage }) => usagePage === HidUsagePage.TELEPHONY && usage === HEADSET_USAGE,
      ),
    );
    callLogger.info(`Fetched HID devices [${headsets.map(({ productName }) => productName)}]`);
    return headsets;
  } catch (error) {
    callLogger.error('Error while fetching HID devices', error);
    return [];
  }
}

/** Marks the audio devices that belong to a headset; only the names tell. */
export const matchHidDevices = (audioDevices: AudioDevice[], hidDevices: HIDDevice[]): AudioDevice[] =>
  audioDevices.map((device) => {
    // The first headset whose name contains the device's name, or is contained in it, wins. An
    // empty product name is skipped, because every string includes the empty string and so it
    // would match any device.
    const match = hidDevices.find(
      ({ productName }) =>
        productName && (device.name.includes(productName) || productName.includes(device.name)),
    );
    if (!match) return device;
    callLogger.info(`Found HID device for output device ${device.name}: ${match.productName}`);
    return { ...device, hidDevice: match.productName };
  });
