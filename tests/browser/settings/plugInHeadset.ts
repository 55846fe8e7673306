/**
 * Puts one fake HID headset behind `navigator.hid`, in each window where it runs. Output reports
 * carry the lamps the app switches, and hook movements go back as `inputreport` events. Pairing
 * lives in `localStorage`, so `getDevices` gives the headset out only after `requestDevice` has
 * run. A broadcast channel tells the other windows of lamp changes.
 */
declare global {
  /** `isLit` while any of its lamps is on. */
  var headset: { isLit: boolean; pressHook(): void };
}

/** Runs in the pages before the app: a headset that the browser hands out once the user has paired it. */
export function plugInHeadset() {
  // A full usage has its page in the upper 16 bits: 11 << 16 is 720896, and with 32 it gives
  // 720928.
  const [TELEPHONY_PAGE, LED_PAGE, HOOK_SWITCH, OFF_HOOK, RING] = [11 << 16, 8 << 16, 32, 23, 24];
  const bits = (...usages: number[]) => ({
    usages,
    reportSize: 1,
    reportCount: usages.length,
    isAbsolute: true,
    hasPreferredState: false,
    logicalMinimum: 0,
    logicalMaximum: 1,
  });
  const inputReports = [{ reportId: 1, items: [bits(TELEPHONY_PAGE | HOOK_SWITCH)] }];
  const outputReports = [{ reportId: 2, items: [bits(LED_PAGE | OFF_HOOK, LED_PAGE | RING)] }];
  let isOffHook = false;
  const moveHook = (isUp: boolean) => {
    const report = { reportId: 1, data: new DataView(Uint8Array.of(Number(isUp)).buffer) };
    if (device.opened) device.dispatchEvent(Object.assign(new Event('inputreport'), report));
  };
  // Bit 0 is off-hook and bit 1 is ring, in the order of the output report. Going from 1 to 0
  // reports the hook as down, while 2 to 0 only ends the ringing.
  const takeLamps = (lamps: number) => {
    const isHungUp = isOffHook && !(lamps & 1);
    isOffHook = !!(lamps & 1);
    device.isLit = lamps > 0;
    if (isHungUp) moveHook(false);
  };
  const device = Object.assign(new EventTarget(), {
    productName: 'Headset Duo',
    collections: [{ usagePage: 11, usage: 5, inputReports, outputReports }],
    opened: false,
    isLit: false,
    open: async () => void Object.assign(device, { opened: true }),
    close: async () => void Object.assign(device, { opened: false }),
    async sendReport(_id: number, [lamps = 0]: Uint8Array) {
      // A channel doesn't deliver to its own sender, hence the direct call after it.
      otherWindows.postMessage(lamps);
      takeLamps(lamps);
    },
    pressHook: () => moveHook(true),
  });
  // It is one headset, whichever window speaks to it.
  const otherWindows = new BroadcastChannel('headset');
  otherWindows.onmessage = ({ data }) => takeLamps(data);
  const hid = Object.assign(new EventTarget(), {
    getDevices: async () => (localStorage.getItem('isHeadsetPaired') ? [device] : []),
    async requestDevice() {
      localStorage.setItem('isHeadsetPaired', 'true');
      return [device];
    },
  });
  Object.defineProperty(navigator, 'hid', { value: hid });
  globalThis.headset = device;
}
