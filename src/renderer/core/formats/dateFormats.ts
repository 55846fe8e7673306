/*
 * Turns times into labels for lists, threads and file names, by the calendar days of the user's
 * time zone rather than by hours passed. Days are compared as day indexes or date strings, so a
 * day of 23 or 25 hours still counts as one. The inbox label picks its words for today and
 * yesterday from the locale, while the thread labels ask `t` for them. Other dates go through the
 * shared formats of getDateTimeFormat.
 */
import { k, t } from '@/i18n';
import { getDateTimeFormat } from './getDateTimeFormat';

export const DAY_MS = 86_400_000;

const isGerman = (locale: string) => locale.includes('de');
const isThisYear = (time: number | Date) => new Date(time).getFullYear() === new Date().getFullYear();

/** `Today`, `Yesterday`, the weekday within the last six days, else a short date. */
export function formatInboxDateLabel(locale: string, timeMs: number): string {
  // Both sides are whole days, so 23:59 yesterday is one day ago even at 00:01. A time on a later
  // day gives a negative number and counts as today.
  const daysAgo = dayIndex(Date.now()) - dayIndex(timeMs);
  if (daysAgo <= 0) return isGerman(locale) ? 'Heute' : 'Today';
  if (daysAgo === 1) return isGerman(locale) ? 'Gestern' : 'Yesterday';
  // Seven days ago would bear the name of today's weekday, so names stop at six.
  if (daysAgo <= 6) return getDateTimeFormat(locale, { weekday: 'long' }).format(timeMs);
  const label = getDateTimeFormat(
    locale,
    isThisYear(timeMs)
      ? { day: '2-digit', month: 'short' }
      : { day: '2-digit', month: '2-digit', year: 'numeric' },
  ).format(timeMs);
  // Only the first space goes: `03. Feb.` becomes `03.Feb.`, and `31.12.2024` has none to lose.
  return isGerman(locale) ? label.replace(' ', '') : label;
}

/** Such as `09:05 AM` or `09:05 Uhr`. */
export function formatTimeOfDay(locale: string, time: number | Date, withSeconds = false): string {
  const text = getDateTimeFormat(locale, {
    hour: '2-digit',
    minute: '2-digit',
    second: withSeconds ? '2-digit' : undefined,
    hourCycle: locale.includes('en') ? 'h12' : 'h23',
  }).format(time);
  return isGerman(locale) ? `${text} Uhr` : text;
}

/** Day and month; in another year with that year. */
const formatLongDate = (locale: string, date: Date): string =>
  getDateTimeFormat(
    locale,
    isThisYear(date)
      ? { day: 'numeric', month: 'long' }
      : { day: 'numeric', month: 'short', year: 'numeric' },
  ).format(date);

/** Today and yesterday always come with their time. */
export function formatDateTimeLabel(locale: string, date: Date, withTime = false): string {
  const time = formatTimeOfDay(locale, date);
  const day = date.toDateString();
  if (day === new Date().toDateString()) return `${t(k.global_description_today)} ${time}`;
  if (day === dateDaysFromNow(-1).toDateString()) return `${t(k.global_description_dayBefore)} ${time}`;
  const longDate = formatLongDate(locale, date);
  return withTime ? `${longDate}, ${time}` : longDate;
}

function dateDaysFromNow(days: number, now = new Date()): Date {
  // A copy, because setDate changes the date it is called on.
  const date = new Date(now);
  // Day 0 rolls back into the month before, so yesterday also works on the first of a month.
  date.setDate(date.getDate() + days);
  return date;
}

/** The number of the user's day, counted from 1970. */
export function dayIndex(timeMs: number): number {
  const date = new Date(timeMs);
  // The local date is taken as if it were UTC, where a day has exactly DAY_MS, so the division
  // leaves no fraction: 2 January 1970 gives 1.
  return Date.UTC(date.getFullYear(), date.getMonth(), date.getDate()) / DAY_MS;
}

/** The name of a day index. */
export function dayLabel(locale: string, day: number, now = new Date()): string {
  const today = dayIndex(now.getTime());
  if (day === today) return t(k.global_description_today);
  if (day === today - 1) return t(k.global_description_dayBefore);
  // Undoes dayIndex: the constructor carries surplus days into months and years, so index 31 gives
  // 1 February 1970. It is local midnight, because the format reads local time too.
  return formatLongDate(locale, new Date(1970, 0, 1 + day));
}

/** For file names, such as `2025-3-7_9-5`. */
export const formatFileTimestamp = (date: Date): string =>
  `${date.getFullYear()}-${date.getMonth() + 1}-${date.getDate()}_${date.getHours()}-${date.getMinutes()}`;
