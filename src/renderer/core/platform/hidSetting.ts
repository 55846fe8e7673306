import type { PlatformSettings } from './platform';

/** Headsets are paired through the browser's own chooser, in the desktop shell too. */
export const hidSetting: PlatformSettings['hid'] = {
  supported: () => 'hid' in navigator,
  // Usage page 11 holds telephony devices, usage 5 the headsets among them.
  requestHidDevice: () => navigator.hid.requestDevice({ filters: [{ usagePage: 11, usage: 5 }] }),
};
