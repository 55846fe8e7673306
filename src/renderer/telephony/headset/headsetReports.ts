/*
 * Translates a headset's HID report descriptors into what the app can use. parseHeadsetLayout
 * walks the reports of the telephony collection, adds up item sizes to find each bit, and keeps
 * those whose usage has a name here; the result is enough to read input reports and to build
 * output reports. The functions below it answer questions about a device from the same collection
 * and name tables, without building a layout and without throwing when the collection is missing.
 */
import {
  describeHidUsage,
  getUsageId,
  getUsagePage,
  type HidDirection,
  HidLedUsage,
  HidUsagePage,
  TelephonyUsage,
} from './hidUsages';

export const HidControlType = {
  Undefined: 0,
  OnOffButtons: 1,
  ToggleButton: 2,
  ToggleSwitch: 3,
  MomentaryControl: 4,
  ReTriggerControl: 5,
} as const;
export type HidControlType = (typeof HidControlType)[keyof typeof HidControlType];

export type HeadsetInput = 'HOOK_SWITCH' | 'DROP';
export type HeadsetOutput = 'OFF_HOOK' | 'RING' | 'RINGER';

/**
 * Counted from the start of the report's data, lowest bit of each byte first: bit 10 is bit 2 of
 * byte 1.
 */
interface ReportBit {
  reportId: number;
  bitOffset: number;
}

export interface HeadsetLayout {
  inputs: Map<HeadsetInput, ReportBit & { controlType: HidControlType }>;
  outputs: Map<HeadsetOutput, ReportBit>;
  /** By the id of each output report. */
  outputByteLengths: Map<number, number>;
}

/**
 * Keyed by the id without its page. One map can hold lights of both pages because 23, 24 and 158
 * differ.
 */
const outputNames = new Map<number, HeadsetOutput>([
  [HidLedUsage.OFF_HOOK, 'OFF_HOOK'],
  [HidLedUsage.RING, 'RING'],
  [TelephonyUsage.RINGER, 'RINGER'],
]);

const inputNames = new Map<number, HeadsetInput>([
  [TelephonyUsage.HOOK_SWITCH, 'HOOK_SWITCH'],
  [TelephonyUsage.DROP, 'DROP'],
]);

/**
 * The page has to be checked, since ids repeat between pages: 32 is the hook switch on the
 * telephony page but HOLD on the LED page.
 */
const getInputName = (usage: number) =>
  getUsagePage(usage) === HidUsagePage.TELEPHONY ? inputNames.get(getUsageId(usage)) : undefined;

const isOutputPage = (usage: number) =>
  getUsagePage(usage) === HidUsagePage.TELEPHONY || getUsagePage(usage) === HidUsagePage.LED;

const getOutputName = (usage: number) =>
  isOutputPage(usage) ? outputNames.get(getUsageId(usage)) : undefined;

/**
 * Tells the kinds apart by range, absoluteness and preferred state. An absolute item from 0 to 1
 * without a preferred state is a ToggleSwitch; with one it is a ReTriggerControl.
 */
export function getHidControlType(item: HIDReportItem): HidControlType {
  const { isAbsolute, hasPreferredState, logicalMinimum: minimum, logicalMaximum: maximum } = item;
  // Without this check a missing isAbsolute would pass for a relative control.
  if (maximum !== 1 || isAbsolute === undefined) return HidControlType.Undefined;
  // Has to come before the next check, which turns away every minimum but 0.
  if (minimum === -1 && !isAbsolute && !hasPreferredState) return HidControlType.OnOffButtons;
  if (minimum !== 0) return HidControlType.Undefined;
  if (isAbsolute) return hasPreferredState ? HidControlType.ReTriggerControl : HidControlType.ToggleSwitch;
  return hasPreferredState ? HidControlType.ToggleButton : HidControlType.Undefined;
}

/** Finds which bits of which reports carry the headset's buttons and lights. Throws for what is no headset. */
export function parseHeadsetLayout(device: HIDDevice): HeadsetLayout {
  if (!device.collections?.length) throw new Error('Undefined device collection');
  const collection = findTelephonyCollection(device);
  if (!collection) throw new Error('No telephony collection');
  const layout: HeadsetLayout = { inputs: new Map(), outputs: new Map(), outputByteLengths: new Map() };
  for (const report of collection.inputReports ?? []) {
    walkReport(report, (usage, bitOffset, item) => {
      const name = getInputName(usage);
      if (!name) return;
      const controlType = getHidControlType(item);
      // Reports without an id count as 0. If a name occurs twice, the later bit replaces the
      // earlier.
      layout.inputs.set(name, { reportId: report.reportId ?? 0, bitOffset, controlType });
    });
  }
  for (const report of collection.outputReports ?? []) {
    const reportId = report.reportId ?? 0;
    // The visitor fills the map during the walk, and the returned length then covers the whole
    // report, including lights that have no name here.
    const bitLength = walkReport(report, (usage, bitOffset) => {
      const name = getOutputName(usage);
      if (name) layout.outputs.set(name, { reportId, bitOffset });
    });
    // A report is sent in whole bytes: 11 bits need 2. The length is kept even if none of the
    // report's lights is known.
    layout.outputByteLengths.set(reportId, Math.ceil(bitLength / 8));
  }
  return layout;
}

/** Every item takes its place in the report, also those whose usages mean nothing here. Gives the length in bits. */
function walkReport(
  { items }: HIDReportInfo,
  visit: (usage: number, bitOffset: number, item: HIDReportItem) => void,
): number {
  let bitOffset = 0;
  for (const item of items ?? []) {
    const { usages = [], reportSize = 0, reportCount = 0 } = item;
    // Usages lie side by side from the item's start. After 3 constant bits, a one-bit hook switch
    // is visited at 3 and a drop button at 4.
    usages.forEach((usage, index) => {
      visit(usage, bitOffset + index * reportSize, item);
    });
    // Advances by the declared size and not by the number of usages, because constant bits have no
    // usages but still take up room.
    bitOffset += reportCount * reportSize;
  }
  return bitOffset;
}

const findTelephonyCollection = (device: HIDDevice) =>
  device.collections.find(({ usagePage }) => usagePage === HidUsagePage.TELEPHONY);

/**
 * Undefined both for a device without a telephony collection and for one without that button.
 */
const findInputItem = (device: HIDDevice, name: HeadsetInput): HIDReportItem | undefined =>
  findTelephonyCollection(device)
    ?.inputReports?.flatMap(({ items = [] }) => items)
    .find(({ usages = [] }) => usages.some((usage) => getInputName(usage) === name));

/** Such a hook switch only tells that it was pressed, so it can answer a call but not end it. */
export function hasMomentaryHookSwitch(device: HIDDevice): boolean {
  const item = findInputItem(device, 'HOOK_SWITCH');
  const controlType = item && getHidControlType(item);
  return controlType === HidControlType.MomentaryControl || controlType === HidControlType.ReTriggerControl;
}

export const hasDropButton = (device: HIDDevice): boolean => !!findInputItem(device, 'DROP');

/**
 * Here page is the direction of the report, while usageId is the full value that still contains
 * the usage page.
 */
export interface SupportedHidUsage {
  name: string;
  usageId: number;
  supported: boolean;
  page: HidDirection;
}

/**
 * Lists what the device declares, not only what the app handles: a FLASH button appears with
 * supported false. Both lists are empty without a telephony collection, and a usage declared twice
 * appears twice.
 */
export function getSupportedUsages(device: HIDDevice): {
  inputUsages: SupportedHidUsage[];
  outputUsages: SupportedHidUsage[];
} {
  const collection = findTelephonyCollection(device);
  // Relevance goes by the usage page and support by the name tables, so the second is the narrower
  // test.
  const describe = (
    reports: HIDReportInfo[] | undefined,
    page: HidDirection,
    isRelevant: (usage: number) => boolean,
    isSupported: (usage: number) => boolean,
  ) =>
    (reports ?? [])
      .flatMap(({ items = [] }) => items)
      .flatMap(({ usages = [] }) => usages)
      .filter(isRelevant)
      .map((usageId) => ({
        name: describeHidUsage(usageId),
        usageId,
        supported: isSupported(usageId),
        page,
      }));
  return {
    inputUsages: describe(
      collection?.inputReports,
      'INPUT',
      (usage) => getUsagePage(usage) === HidUsagePage.TELEPHONY,
      (usage) => !!getInputName(usage),
    ),
    outputUsages: describe(
      collection?.outputReports,
      'OUTPUT',
      isOutputPage,
      (usage) => !!getOutputName(usage),
    ),
  };
}
