/*
 * Writes a span of time in seconds, minutes or hours, whichever is the largest unit it fills. From
 * a minute on, the span is formatted as if it were a time of day on 1 January 1970. An inbox event
 * takes its span from a processed voicemail first, else from the time between answer and end of
 * the call.
 */
import { k, t } from '@/i18n';
import type { InboxEventDocument } from '@/renderer/data';
import { getDateTimeFormat } from './getDateTimeFormat';

const MINUTE_MS = 60_000;
const HOUR_MS = 3_600_000;

/** Such as `59 sec.`, `01:00 min.` or `1:00:00 h`. */
export function formatDuration(durationMs: number, locale: string): string {
  // Rounding down keeps 59,999 ms at 59, and a negative span shows as 0.
  if (durationMs < MINUTE_MS)
    return `${Math.max(0, Math.floor(durationMs / 1000))} ${t(k.global_text_secondsShortcut)}`;
  // In UTC, or the user's offset would be added to the span.
  const minutes = { minute: '2-digit', second: '2-digit', timeZone: 'UTC' } as const;
  if (durationMs < HOUR_MS) {
    return `${getDateTimeFormat(locale, minutes).format(durationMs)} ${t(k.global_text_minutesShortcut)}`;
  }
  const hours = getDateTimeFormat(locale, { ...minutes, hour: 'numeric', hourCycle: 'h23' }).format(
    durationMs,
  );
  // Takes the padding from `01:00:00`, while `10:20:30` stays whole.
  return `${hours.replace(/^0/, '')} ${t(k.global_text_hoursShortcut)}`;
}

/** How long the voicemail or the conversation lasted; empty when there was neither. */
export function getInboxEventDuration({ call, documentation }: InboxEventDocument, locale: string): string {
  const visual = documentation?.voicemail?.visual;
  if (visual?.status === 'processed') return formatDuration(visual.duration * 1000, locale);
  if (!call.terminatedAt || !call.establishedAt) return '';
  return formatDuration((call.terminatedAt.seconds - call.establishedAt.seconds) * 1000, locale);
}
