import { getDateTimeFormat } from './getDateTimeFormat';

export const twoDigits = (value: number) => String(value).padStart(2, '0');

/** Such as 01:05, or 1:05 unpadded. */
export function formatMinutesSeconds(seconds: number, padMinutes = true): string {
  const whole = Math.round(seconds);
  const minutes = String(Math.floor(whole / 60)).padStart(padMinutes ? 2 : 1, '0');
  return `${minutes}:${twoDigits(whole % 60)}`;
}

export const formatMillisAsMinutes = (milliseconds: number | null | undefined): string =>
  milliseconds == null ? '--:--' : formatMinutesSeconds(milliseconds / 1000);

/** Minute and second of a span of time. In UTC, because some time zones are off by half an hour. */
export const formatClockMinutesSeconds = (locale: string, time: number | Date): string =>
  getDateTimeFormat(locale, { minute: '2-digit', second: '2-digit', timeZone: 'UTC' }).format(time);
