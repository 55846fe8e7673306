/*
 * Checks how report descriptors become bit positions and control types, then runs whole calls on a
 * fake headset. Session, manager and store are the real ones; the fake keeps the last bytes it was
 * sent and dispatches input reports. A call test puts the headset into the store, signals the
 * session, waits for the queued promises to run, and then compares lamps and emitted events.
 */
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import { createUserStore, enableHid, updateHidDevices, updateSelectedDevice } from '@/renderer/store';
import { HeadsetManager } from './HeadsetManager';
import { HeadsetSession } from './HeadsetSession';
import { getHidControlType, HidControlType, parseHeadsetLayout } from './headsetReports';

/**
 * A usage value has its page in the upper 16 bits and its id in the lower: 11 << 16 | 32 is
 * 720928, the hook switch.
 */
const TELEPHONY = 11 << 16;
const LED = 8 << 16;

type Item = Partial<HIDReportItem>;
/**
 * Gives every usage one bit of its own, so the position in the array is the position in the
 * report.
 */
const bits = (usages: number[], item: Item = {}): HIDReportItem =>
  ({ usages, reportSize: 1, reportCount: usages.length, ...item }) as HIDReportItem;
const toggleSwitch: Item = {
  isAbsolute: true,
  hasPreferredState: false,
  logicalMinimum: 0,
  logicalMaximum: 1,
};
const toggleButton: Item = {
  isAbsolute: false,
  hasPreferredState: true,
  logicalMinimum: 0,
  logicalMaximum: 1,
};
/**
 * Differs from the toggle switch only in its preferred state, and from the toggle button only in
 * being absolute.
 */
const reTrigger: Item = { isAbsolute: true, hasPreferredState: true, logicalMinimum: 0, logicalMaximum: 1 };
/** Constant bits between the buttons. */
const padding = (reportCount: number) => ({ reportSize: 1, reportCount }) as HIDReportItem;

/** A headset with its lamps in view and its buttons at hand. */
class FakeHeadset extends EventTarget {
  opened = false;
  /**
   * Bytes of the last output report; empty until one is sent, which is how a test sees that the
   * headset was left alone.
   */
  lamps: number[] = [];
  readonly collections: HIDCollectionInfo[];

  /**
   * Another usage page than 11 makes a device that has reports but no telephony collection.
   */
  constructor(
    hookSwitch: Item,
    readonly productName = 'Jab 40',
    usagePage = 11,
  ) {
    super();
    const inputReports = [
      {
        reportId: 2,
        items: [padding(3), bits([TELEPHONY | 32], hookSwitch), bits([TELEPHONY | 38], toggleButton)],
      },
    ];
    // The second byte is needed on purpose: 2 lamps and 7 constant bits put RING at bit 9 and
    // RINGER at bit 10, which are bits 1 and 2 of byte 1.
    const outputReports = [
      { reportId: 3, items: [bits([LED | 23, LED | 9]), padding(7), bits([LED | 24, TELEPHONY | 158])] },
    ];
    this.collections = [{ usagePage, usage: 5, inputReports, outputReports } as HIDCollectionInfo];
  }

  async open() {
    this.opened = true;
  }
  async close() {
    this.opened = false;
  }
  /**
   * The id can be ignored because the fake has a single output report. The copy is a plain array,
   * which compares with the lamp constants below.
   */
  async sendReport(_reportId: number, data: Uint8Array) {
    this.lamps = [...data];
  }
  /** The hook switch is bit 3 of its report, the drop button bit 4. */
  sends(byte: number) {
    const report = { reportId: 2, data: new DataView(new Uint8Array([byte]).buffer) };
    // The handler reads just these two fields, so a plain event that carries them will do.
    this.dispatchEvent(Object.assign(new Event('inputreport'), report));
  }
}
const HOOK = 0b1000;
const DROP = 0b10000;
const DARK = [0, 0];
/**
 * Bits 9 and 10 of the report, thus 0b110 in the second byte.
 */
const RINGING = [0, 0b110];
const OFF_HOOK = [1, 0];

// The last two rows fall through to Undefined: a relative control from 0 to 1 needs a preferred
// state, and an item without any properties has no maximum of 1.
test.each([
  [toggleSwitch, 'ToggleSwitch'],
  [toggleButton, 'ToggleButton'],
  [reTrigger, 'ReTriggerControl'],
  [{ isAbsolute: false, hasPreferredState: false, logicalMinimum: -1, logicalMaximum: 1 }, 'OnOffButtons'],
  [{ isAbsolute: false, hasPreferredState: false, logicalMinimum: 0, logicalMaximum: 1 }, 'Undefined'],
  [{}, 'Undefined'],
] as const)('a control of %o is a %s', (item, name) => {
  expect(getHidControlType(item as HIDReportItem)).toBe(HidControlType[name]);
});

test('the place of every button and lamp counts the bits before it', () => {
  const layout = parseHeadsetLayout(new FakeHeadset(toggleSwitch) as unknown as HIDDevice);
  // Matches loosely because each input also carries its control type.
  expect(Object.fromEntries(layout.inputs)).toMatchObject({
    HOOK_SWITCH: { reportId: 2, bitOffset: 3 },
    DROP: { reportId: 2, bitOffset: 4 },
  });
  expect(Object.fromEntries(layout.outputs)).toEqual({
    OFF_HOOK: { reportId: 3, bitOffset: 0 },
    RING: { reportId: 3, bitOffset: 9 },
    RINGER: { reportId: 3, bitOffset: 10 },
  });
  // 2 + 7 + 2 = 11 bits, rounded up to 2 bytes.
  expect([...layout.outputByteLengths]).toEqual([[3, 2]]);
});

describe('a call on the headset', () => {
  let store: ReturnType<typeof createUserStore>;
  let session: HeadsetSession;
  let presses: string[];
  // A timer fires only after the pending promise callbacks, so one wait covers the whole chain of
  // lock, open and write, none of which uses a timer here.
  const settled = () => new Promise((resolve) => setTimeout(resolve));

  // Selects the headset before the session exists, so the constructor already finds it. Each call
  // gets its own manager, which keeps queue, lamps and re-trigger state out of the next test.
  const startCall = async (headset: FakeHeadset) => {
    store.dispatch(updateHidDevices([headset as unknown as HIDDevice]));
    store.dispatch(updateSelectedDevice(headset.productName));
    session = new HeadsetSession(new HeadsetManager(), store);
    session.on('onHeadsetAcceptCall', () => presses.push('accept'));
    session.on('onHeadsetTerminateCall', () => presses.push('terminate'));
    session.signalIncomingCall();
    await settled();
  };

  beforeEach(() => {
    // jsdom has none, and there is one window here.
    Object.assign(navigator, { locks: { request: (...args: (() => unknown)[]) => args.at(-1)!() } });
    localStorage.clear();
    store = createUserStore('lena');
    presses = [];
  });
  afterEach(() => vi.restoreAllMocks());

  test('rings, is answered and ended by the hook switch, and leaves the headset closed', async () => {
    const headset = new FakeHeadset(toggleSwitch);
    await startCall(headset);
    expect(headset.lamps).toEqual(RINGING);
    // Watches from here on, so the ringing reports are not counted.
    const reports = vi.spyOn(headset, 'sendReport');
    headset.sends(HOOK);
    // Comes before the writes of the accept have run: both sets of writes wait in the manager's
    // queue and must agree on off hook.
    session.signalEstablishedCall();
    await settled();
    // Any other would put it on hook again.
    expect(new Set(reports.mock.calls.map(([, lamps]) => [...lamps].join()))).toEqual(
      new Set([OFF_HOOK.join()]),
    );
    // Opening the switch ends the call only because the terminate observer has been subscribed by
    // now.
    headset.sends(0);
    expect(presses).toEqual(['accept', 'terminate']);
    session.destroyAndCleanup();
    await settled();
    // The lamps go dark before the close, since the manager queues that write first.
    expect(headset.lamps).toEqual(DARK);
    expect(headset.opened).toBe(false);
  });

  test('rings although the call before it is still closing the headset', async () => {
    const headset = new FakeHeadset(toggleSwitch);
    store.dispatch(updateHidDevices([headset as unknown as HIDDevice]));
    store.dispatch(updateSelectedDevice(headset.productName));
    const manager = new HeadsetManager();
    const previous = new HeadsetSession(manager, store);
    await settled();
    previous.destroyAndCleanup();
    // Follows without a wait: the close of the previous session is still queued, and the new open
    // has to line up behind it.
    new HeadsetSession(manager, store).signalIncomingCall();
    await settled();
    expect([headset.opened, headset.lamps]).toEqual([true, RINGING]);
  });

  test('goes on with the headset that is plugged in again', async () => {
    await startCall(new FakeHeadset(toggleSwitch));
    session.signalEstablishedCall();
    await settled();
    // Same product name but another object, which is what the session compares. The store change
    // alone must bring the off-hook lamp back, without a new signal.
    const headset = new FakeHeadset(toggleSwitch);
    store.dispatch(updateHidDevices([headset as unknown as HIDDevice]));
    await settled();
    expect(headset.lamps).toEqual(OFF_HOOK);
    headset.sends(0);
    expect(presses).toEqual(['terminate']);
  });

  test('is refused by the drop button', async () => {
    const headset = new FakeHeadset(toggleSwitch);
    await startCall(headset);
    // The hook bit is 0 in this report, which the accept observer ignores; the drop button is no
    // toggle switch, so its set bit refuses.
    headset.sends(DROP);
    await settled();
    expect(presses).toEqual(['terminate']);
    expect(headset.lamps).toEqual(DARK);
  });

  test('is not ended by a hook switch that springs back after answering', async () => {
    const headset = new FakeHeadset(reTrigger);
    await startCall(headset);
    headset.sends(HOOK);
    session.signalEstablishedCall();
    await settled();
    // The first report marked the re-trigger as received, so this one is dropped before it reaches
    // the terminate observer.
    headset.sends(0);
    expect(presses).toEqual(['accept']);
  });

  // The first case needs a function because the table is built before beforeEach has made a store.
  // The gamepad fails while its layout is parsed, which is before it would be opened.
  test.each([
    ['switched off', () => store.dispatch(enableHid(false)), new FakeHeadset(toggleSwitch)],
    ['no telephony headset', () => {}, new FakeHeadset(toggleSwitch, 'Gamepad', 1)],
  ])('goes on without a headset that is %s', async (_case, prepare, headset) => {
    prepare();
    await startCall(headset);
    expect(headset.opened).toBe(false);
    expect(headset.lamps).toEqual([]);
  });
});
