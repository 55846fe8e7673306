import { normalizeInboxEventNumbers } from '@/renderer/core/numbers/normalizeInboxEventNumbers';
import { removePlusPrefix } from '@/renderer/core/numbers/phoneNumbers';
import { collectionPaths, documentPaths } from '@/renderer/core/paths';
import { INBOX_EVENTS_LIMIT, type InboxEvent, Timestamp, TolerantInboxEventSchema } from '@/renderer/data';
import { inboxWorkerClient } from './inboxWorkerClient';
import { subscribeToCollection } from './subscribeToCollection';
import { subscribeToDocument } from './subscribeToDocument';

/** The most values that the database takes for `in`. */
const MAX_IN_VALUES = 30;

const inboxEvents = {
  schema: TolerantInboxEventSchema,
  describeInvalid: (id: string) => `InboxEvent ${id} has invalid format.`,
  errorText: 'Could not subscribe to InboxEvents in Firestore',
};

/** How long the database may take, before the event is shown as the inbox has it. */
const LISTED_AFTER_MS = 1000;

/** `onEvent` gets null while the event doesn't exist. Returns the stop function. */
export const subscribeToInboxEvent = (
  accountId: string,
  channelId: string,
  docId: string,
  onEvent: (event: InboxEvent | null) => void,
  onError?: () => void,
): (() => void) => {
  // The inbox has a database client of its own, so in an outage this one's may lack what the user can read there.
  const timer = setTimeout(() => {
    const listed = inboxWorkerClient.findEvent(docId);
    if (listed) onEvent(listed);
  }, LISTED_AFTER_MS);
  const answer = (event: InboxEvent | null) => {
    clearTimeout(timer);
    onEvent(event);
  };
  const stop = subscribeToDocument({
    ...inboxEvents,
    path: documentPaths.inboxEvent({ accountId, channelId, docId }),
    onUpdate: (event, id) => answer(normalizeInboxEventNumbers(event, id)),
    onMissing: () => answer(null),
    onError,
  });
  return () => {
    clearTimeout(timer);
    stop();
  };
};

/** The channel's ended calls with any of these numbers, newest first. Returns the stop function. */
export function subscribeToInboxEventForNumbers(
  accountId: string,
  channelId: string,
  numbers: readonly string[],
  onEvents: (events: InboxEvent[]) => void,
  limit = INBOX_EVENTS_LIMIT,
  cutoffMs?: number,
): () => void {
  const stored = [...new Set(numbers.map(removePlusPrefix))];
  const queryCount = Math.ceil(stored.length / MAX_IN_VALUES);
  const results = new Map<number, InboxEvent[]>();

  function deliver(index: number, events: InboxEvent[]) {
    results.set(index, events);
    if (results.size < queryCount) return;
    const ended = [...results.values()].flat().filter(({ call }) => call.terminatedAt);
    onEvents(ended.sort((a, b) => b.call.startedAt.toMillis() - a.call.startedAt.toMillis()).slice(0, limit));
  }

  const sinceCutoff =
    cutoffMs === undefined
      ? []
      : [{ field: 'call.startedAt', operator: '>=' as const, value: Timestamp.fromMillis(cutoffMs) }];
  const stops = Array.from({ length: queryCount }, (_, index) => {
    const value = stored.slice(index * MAX_IN_VALUES, (index + 1) * MAX_IN_VALUES);
    return subscribeToCollection({
      ...inboxEvents,
      path: collectionPaths.inboxEvents(accountId, channelId),
      options: {
        where: [...sinceCutoff, { field: 'call.remotePhoneNumber', operator: 'in', value }],
        orderBy: { field: 'call.startedAt', direction: 'desc' },
        limit,
      },
      toRecord: normalizeInboxEventNumbers,
      onUpdate: (events) => deliver(index, events),
    });
  });
  return () => {
    for (const stop of stops) stop();
  };
}
