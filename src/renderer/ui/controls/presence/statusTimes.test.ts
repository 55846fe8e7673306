/*
 * Pins the wording and the limits of the status age and the countdown, against fixed times instead
 * of the real clock.
 */
import { expect, test } from 'vitest';
import { formatCountdown, formatStatusAge } from './statusTimes';

/**
 * Without a zone the string is read as local time, as is the day that `formatStatusAge` compares.
 * So 01:00 less 120 minutes falls on the day before in whatever zone the tests run.
 */
const at = (time: string) => new Date(`2026-03-10T${time}`);
/**
 * Negative minutes give a start in the future.
 */
const ago = (now: Date, minutes: number) => ({ seconds: now.getTime() / 1000 - minutes * 60 });

test.each([
  ['18:00:00', 0.5, '(For 1 minute)'],
  ['18:00:00', -3, '(For 1 minute)'],
  ['18:00:00', 59, '(For 59 minutes)'],
  ['18:00:00', 90, '(For 1 hour)'],
  ['18:00:00', 300, '(For 5 hours)'],
  ['01:00:00', 120, undefined],
])('at %s, a status %s minutes old reads %s', (time, minutes, text) => {
  expect(formatStatusAge(ago(at(time), minutes), at(time))).toBe(text);
});

test('a countdown stops at zero', () => {
  const now = at('18:00:00');
  const inSeconds = (seconds: number) => formatCountdown({ seconds: now.getTime() / 1000 + seconds }, now);
  // 245 seconds are 4 × 60 + 5; 7500 are 125 minutes, which aren't split into hours.
  expect([245, 7500, -60].map(inSeconds)).toEqual(['(04:05)', '(125:00)', '(00:00)']);
});
