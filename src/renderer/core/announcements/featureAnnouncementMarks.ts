const storageKey = (key: string, prefix: string) => `${prefix}_${key}`;

/** What this browser has been shown; the other kinds of announcement have a prefix of their own. */
export const markFeatureAnnouncementSeen = (key: string, prefix = 'FA') =>
  localStorage.setItem(storageKey(key, prefix), String(Date.now()));

/** Nothing for an old mark without a time: such an announcement is offered once more. */
export function getFeatureAnnouncementSeenAt(key: string, prefix = 'FA'): Date | null {
  const timeMs = Number.parseInt(localStorage.getItem(storageKey(key, prefix)) ?? '', 10);
  return Number.isNaN(timeMs) ? null : new Date(timeMs);
}

/** An old mark without a time counts, and gets one. */
export function hasSeenFeatureAnnouncement(key: string, prefix = 'FA'): boolean {
  const mark = localStorage.getItem(storageKey(key, prefix));
  if (mark === 'true') markFeatureAnnouncementSeen(key, prefix);
  return mark !== null;
}
