import { type InboxEvent, Timestamp } from '@/renderer/data';
import type { GroupedInboxEvent, RowOutline } from './inboxWorkerMessages';

/** A timestamp crosses from the worker as a plain record. */
const revive = ({ seconds, nanoseconds }: Timestamp) => new Timestamp(seconds, nanoseconds);

const reviveEvent = ({ call, ...event }: InboxEvent): InboxEvent => ({
  ...event,
  call: {
    ...call,
    startedAt: revive(call.startedAt),
    establishedAt: call.establishedAt ? revive(call.establishedAt) : null,
    terminatedAt: call.terminatedAt && revive(call.terminatedAt),
  },
});

const isSameRow = (a: GroupedInboxEvent, b: GroupedInboxEvent) =>
  a.contactId === b.contactId &&
  a.formattedDate === b.formattedDate &&
  a.formattedTime === b.formattedTime &&
  a.groupedCalls.length === b.groupedCalls.length &&
  a.groupedCalls.every((event, index) => event === b.groupedCalls[index]);

/**
 * The page's end of one load: puts the worker's events and outlines together. An event or a row that hasn't changed
 * stays the same object, so that only what shows a changed one renders again.
 */
export function createRowAssembler() {
  let events = new Map<string, InboxEvent>();
  let rowsById = new Map<string, GroupedInboxEvent>();

  function toRow({ groupedIds, ...facts }: RowOutline): GroupedInboxEvent {
    const row = { ...events.get(facts.id)!, ...facts, groupedCalls: groupedIds.map((id) => events.get(id)!) };
    const before = rowsById.get(row.id);
    return before && isSameRow(before, row) ? before : row;
  }

  return {
    findEvent: (id: string) => events.get(id),
    addEvents(added: InboxEvent[]): void {
      for (const event of added) events.set(event.id, reviveEvent(event));
    },
    assemble(outlines: RowOutline[]): GroupedInboxEvent[] {
      const rows = outlines.map(toRow);
      rowsById = new Map(rows.map((row) => [row.id, row]));
      events = new Map(rows.flatMap((row) => row.groupedCalls.map((event) => [event.id, event])));
      return rows;
    },
  };
}
