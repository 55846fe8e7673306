/**
 * Labels a row by comparing its time with the start of the user's day. The checks run from the
 * newest range to the oldest, so each needs only a lower bound, and times to come count as today.
 */
const DAY_MS = 86_400_000;

/** `Today`, `Yesterday`, the weekday within the last six days, else a short date. */
export function formatInboxDateLabel(locale: string, timeMs: number): string {
  const isGerman = locale.includes('de');
  const now = new Date();
  // Without hours the constructor gives local midnight, not that of UTC.
  const todayMs = new Date(now.getFullYear(), now.getMonth(), now.getDate()).getTime();
  if (timeMs >= todayMs) return isGerman ? 'Heute' : 'Today';
  if (timeMs >= todayMs - DAY_MS) return isGerman ? 'Gestern' : 'Yesterday';
  const date = new Date(timeMs);
  if (timeMs >= todayMs - 6 * DAY_MS) return date.toLocaleDateString(locale, { weekday: 'long' });
  const label = date.toLocaleDateString(
    locale,
    date.getFullYear() === now.getFullYear()
      ? { day: '2-digit', month: 'short' }
      : { day: '2-digit', month: '2-digit', year: 'numeric' },
  );
  // A string pattern replaces only its first match, here the space between day and month.
  return isGerman ? label.replace(' ', '') : label;
}
