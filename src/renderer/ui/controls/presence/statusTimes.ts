import { k, t } from '@/i18n';
import { formatMinutesSeconds } from '@/renderer/core/formats/timeFormats';

/** A timestamp of the document database; only its whole seconds count. */
export type Seconds = { seconds: number };

/** Whole seconds from now until then; negative once it has passed. */
export const secondsUntil = ({ seconds }: Seconds, now = new Date()): number =>
  seconds - Math.floor(now.getTime() / 1000);

/**
 * How far the service's clock is ahead of this computer's, which may be minutes wrong. A follow-up that has just begun
 * tells it. For one that has run for a while the clock has to do, unless it can't be right.
 */
export function measureClockGap(
  startedAt: Seconds,
  validUntil: Seconds,
  hasJustBegun = false,
  now = new Date(),
): number {
  const startsIn = secondsUntil(startedAt, now);
  const isClockPossible = startsIn <= 0 && secondsUntil(validUntil, now) > 0;
  return !hasJustBegun && isClockPossible ? 0 : startsIn;
}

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
