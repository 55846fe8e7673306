import { localStore, type SeenMarkPrefix } from '@/shared/localStore';

const storageKey = (key: string, prefix: SeenMarkPrefix) => `${prefix}_${key}` as const;

/** What this browser has been shown; the other kinds of announcement have a prefix of their own. */
export const markFeatureAnnouncementSeen = (key: string, prefix: SeenMarkPrefix = 'FA') =>
  localStore.setItem(storageKey(key, prefix), String(Date.now()));

/** Nothing for an old mark without a time: such an announcement is offered once more. */
export function getFeatureAnnouncementSeenAt(key: string, prefix: SeenMarkPrefix = 'FA'): Date | null {
  const timeMs = Number.parseInt(localStore.getItem(storageKey(key, prefix)) ?? '', 10);
  return Number.isNaN(timeMs) ? null : new Date(timeMs);
}

/** An old mark without a time counts, and gets one. */
export function hasSeenFeatureAnnouncement(key: string, prefix: SeenMarkPrefix = 'FA'): boolean {
  const mark = localStore.getItem(storageKey(key, prefix));
  if (mark === 'true') markFeatureAnnouncementSeen(key, prefix);
  return mark !== null;
}
