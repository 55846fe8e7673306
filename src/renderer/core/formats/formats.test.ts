/*
 * Checks the labels at the borders where one form gives way to the next. The clock stands at 10:00
 * on Wednesday, 18 June 2025, in Los Angeles, so neither the machine's zone nor its date matters.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import {
  dayIndex,
  dayLabel,
  formatDateTimeLabel,
  formatDuration,
  formatInboxDateLabel,
  formatTimeOfDay,
} from '.';

/**
 * Text without an offset is read in the zone of the moment. The tables therefore keep their times
 * as text, since they are built before beforeEach sets the zone.
 */
const local = (text: string) => new Date(text).getTime();

beforeEach(() => {
  // Has to come before `local`, which reads the time in this zone.
  vi.stubEnv('TZ', 'America/Los_Angeles');
  vi.useFakeTimers({ now: local('2025-06-18T10:00') });
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllEnvs();
});

// 12 June is six days ago and the last to get its weekday; a second earlier the short date begins.
test.each([
  ['en-GB', '2025-06-18T00:00', 'Today'],
  ['de-DE', '2025-06-17T23:59', 'Gestern'],
  ['en-GB', '2025-06-12T00:00', 'Thursday'],
  ['en-GB', '2025-06-11T23:59:59', '11 Jun'],
  ['de-DE', '2025-02-03T12:00', '03.Feb.'],
  ['de-DE', '2024-12-31T12:00', '31.12.2024'],
])('a row in %s labels %s as %s', (locale, time, label) => {
  expect(formatInboxDateLabel(locale, local(time))).toBe(label);
});

// The clocks went forward on 9 March. Going back 24 hours from midnight on the 10th would reach
// 23:00 on the 8th, and 23:30 would pass for yesterday.
test('yesterday is yesterday although it had only 23 hours', () => {
  vi.setSystemTime(local('2025-03-10T10:00'));
  expect(formatInboxDateLabel('en-GB', local('2025-03-09T00:00'))).toBe('Yesterday');
  expect(formatInboxDateLabel('en-GB', local('2025-03-08T23:30'))).toBe('Saturday');
});

test.each([
  ['en-GB', '2025-06-18T12:05', /^12:05\spm$/],
  ['de-DE', '2025-06-18T00:05', /^00:05 Uhr$/],
])('%s tells the time of %s', (locale, time, text) => {
  expect(formatTimeOfDay(locale, local(time))).toMatch(text);
});

test.each([
  ['2025-06-18T23:59', 'Today'],
  ['2025-06-17T00:00', 'Yesterday'],
  ['2025-06-10T23:59', '10 June'],
  ['2025-01-01T00:00', '1 January'],
  ['2024-12-31T23:59', '31 Dec 2024'],
])('a thread puts a call of %s under %s', (time, label) => {
  expect(dayLabel('en-GB', dayIndex(local(time)))).toBe(label);
});

// `Yesterday` stands beside `Uhr` because `t` isn't given the locale.
test('only older dates go without their time unless it is asked for', () => {
  expect(formatDateTimeLabel('de-DE', new Date('2025-06-17T08:30'))).toBe('Yesterday 08:30 Uhr');
  expect(formatDateTimeLabel('de-DE', new Date('2025-06-16T08:30'))).toBe('16. Juni');
  expect(formatDateTimeLabel('de-DE', new Date('2025-06-16T08:30'), true)).toBe('16. Juni, 08:30 Uhr');
});

// The last row is 36,000,000 ms for 10 hours, 1,200,000 for 20 minutes and 30,000 for 30 seconds.
test.each([
  [59_999, '59 sec.'],
  [60_000, '01:00 min.'],
  [3_600_000, '1:00:00 h'],
  [37_230_000, '10:20:30 h'],
])('%i ms last %s', (durationMs, text) => {
  expect(formatDuration(durationMs, 'en-GB')).toBe(text);
});
