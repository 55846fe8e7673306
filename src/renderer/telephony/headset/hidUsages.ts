/** The parts of the HID Usage Tables that telephony headsets speak. */
export const HidUsagePage = { LED: 8, TELEPHONY: 11 } as const;

/** Usage of a whole device on the telephony page. */
export const HEADSET_USAGE = 5;

/**
 * Ids without their page, so they mean something only next to HidUsagePage.TELEPHONY.
 */
export const TelephonyUsage = {
  PHONE: 1,
  PROGRAMMABLE_BUTTON: 7,
  HOOK_SWITCH: 32,
  FLASH: 33,
  FEATURE: 34,
  REDIAL: 36,
  DROP: 38,
  LINE: 42,
  PHONE_MUTE: 47,
  SPEED_DIAL: 80,
  ANSWER_ON_OFF: 116,
  LINE_BUSY_TONE: 151,
  RINGER: 158,
} as const;

/**
 * 32 and 33 also occur among the telephony ids; an id must not be looked up before its page is
 * known.
 */
export const HidLedUsage = { MUTE: 9, OFF_HOOK: 23, RING: 24, HOLD: 32, MICROPHONE: 33 } as const;

/**
 * Page 8 and id 23 give 524311, the form in which WebHID lists usages.
 */
const toUsageValue = (page: number, id: number): number => (page << 16) | id;
/**
 * The unsigned shift keeps pages from 0x8000 up positive.
 */
export const getUsagePage = (value: number): number => value >>> 16;
export const getUsageId = (value: number): number => value & 0xffff;

const nameOf = (usages: Record<string, number>, id: number) =>
  Object.keys(usages).find((name) => usages[name] === id);

/**
 * An id without a name is shown as its number, as in TELEPHONY.99. On a foreign page the name is a
 * mere hint, with telephony tried first: id 32 gives UNKNOWN.HOOK_SWITCH.
 */
export function describeHidUsage(value: number): string {
  const id = getUsageId(value);
  const telephonyName = nameOf(TelephonyUsage, id);
  const ledName = nameOf(HidLedUsage, id);
  switch (getUsagePage(value)) {
    case HidUsagePage.TELEPHONY:
      return `TELEPHONY.${telephonyName ?? id}`;
    case HidUsagePage.LED:
      return `LED.${ledName ?? id}`;
    default:
      return `UNKNOWN.${telephonyName ?? ledName ?? 'UNKNOWN'}`;
  }
}

export type HidDirection = 'INPUT' | 'OUTPUT';

/**
 * Builds the same full value that getSupportedUsages reports, so the two can be compared directly.
 */
const expected = (page: HidDirection, usagePage: keyof typeof HidUsagePage, id: number) => ({
  page,
  usageId: toUsageValue(HidUsagePage[usagePage], id),
});

/** Every usage that the app makes use of. */
export const expectedHidUsages = [
  expected('INPUT', 'TELEPHONY', TelephonyUsage.HOOK_SWITCH),
  expected('INPUT', 'TELEPHONY', TelephonyUsage.DROP),
  expected('OUTPUT', 'LED', HidLedUsage.OFF_HOOK),
  expected('OUTPUT', 'LED', HidLedUsage.RING),
  expected('OUTPUT', 'TELEPHONY', TelephonyUsage.RINGER),
];
