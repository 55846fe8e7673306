import { dayIndex } from '@/renderer/core/formats';
import type { InboxEvent } from '@/renderer/data';

type ThreadItem = { type: 'HEADER'; day: number } | { type: 'EVENT'; event: InboxEvent };

/** Newest first. Of an event in both lists, the given copy counts. */
export function mergeThreadEvents(given: readonly InboxEvent[], extra: readonly InboxEvent[]): InboxEvent[] {
  const givenIds = new Set(given.map(({ id }) => id));
  return [...given, ...extra.filter(({ id }) => !givenIds.has(id))].sort(
    (a, b) => b.call.startedAt.toMillis() - a.call.startedAt.toMillis(),
  );
}

/** Puts a header before the first event of each day. */
export function groupThreadItemsByDay(newestFirst: readonly InboxEvent[]): ThreadItem[] {
  const items: ThreadItem[] = [];
  let lastDay: number | undefined;
  for (const event of newestFirst) {
    const day = dayIndex(event.call.startedAt.seconds * 1000);
    if (day !== lastDay) items.push({ type: 'HEADER', day });
    items.push({ type: 'EVENT', event });
    lastDay = day;
  }
  return items;
}
