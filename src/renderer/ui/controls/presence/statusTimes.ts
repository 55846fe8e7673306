import { k, t } from '@/i18n';
import { formatMinutesSeconds } from '@/renderer/core/formats/timeFormats';

/** A timestamp of the document database; only its whole seconds count. */
export type Seconds = { seconds: number };

/** Whole seconds from now until then; negative once it has passed. */
export const secondsUntil = ({ seconds }: Seconds, now = new Date()): number =>
  seconds - Math.floor(now.getTime() / 1000);

/** "(For 12 minutes)"; nothing for a status older than today. */
export function formatStatusAge(since: Seconds, now = new Date()): string | undefined {
  const minutes = Math.floor(-secondsUntil(since, now) / 60);
  const hours = Math.floor(minutes / 60);
  if (minutes <= 1) return t(k.global_relative_time_minute, 1);
  if (minutes < 60) return t(k.global_relative_time_minutes, minutes);
  if (hours <= 1) return t(k.global_relative_time_hour, hours);
  const isToday = new Date(since.seconds * 1000).toDateString() === now.toDateString();
  return isToday ? t(k.global_relative_time_hours, hours) : undefined;
}

/** "(04:05)" */
export const formatCountdown = (until: Seconds, now = new Date()): string =>
  `(${formatMinutesSeconds(Math.max(0, secondsUntil(until, now)))})`;
