declare global {
  /** `isLit` while any of its lamps is on. */
  var headset: { isLit: boolean; pressHook(): void };
}

/** Runs in the page before the app: a headset that the browser hands out once the user has paired it. */
export function plugInHeadset() {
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
  const device = Object.assign(new EventTarget(), {
    productName: 'Headset Duo',
    collections: [{ usagePage: 11, usage: 5, inputReports, outputReports }],
    opened: false,
    isLit: false,
    open: async () => void Object.assign(device, { opened: true }),
    close: async () => void Object.assign(device, { opened: false }),
    sendReport: async (_id: number, data: Uint8Array) =>
      void Object.assign(device, { isLit: data.some(Boolean) }),
    pressHook() {
      const report = { reportId: 1, data: new DataView(Uint8Array.of(1).buffer) };
      device.dispatchEvent(Object.assign(new Event('inputreport'), report));
    },
  });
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
