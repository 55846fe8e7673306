import {
  collection,
  type Firestore,
  limit,
  onSnapshot,
  orderBy,
  type QueryDocumentSnapshot,
  query,
  Timestamp,
  where,
} from 'firebase/firestore';
import { normalizeInboxEventNumbers } from '@/renderer/core/numbers/normalizeInboxEventNumbers';
import { collectionPaths } from '@/renderer/core/paths/documentPaths';
import { INBOX_EVENTS_LIMIT, type InboxEvent, safeParseInboxEvent } from '@/renderer/data';
import type { SubscribeToInboxEvents } from './InboxLoad';
import type { InboxLoadRequest } from './inboxWorkerMessages';

const buildQuery = (
  database: Firestore,
  { accountId, channelId, selectedTab, cutoffTimestamp }: InboxLoadRequest,
) =>
  query(
    collection(database, collectionPaths.inboxEvents(accountId, channelId)),
    ...(selectedTab === 'unresolved' ? [where('unresolved', '==', true)] : []),
    ...(cutoffTimestamp === undefined
      ? []
      : [where('call.startedAt', '>=', Timestamp.fromMillis(cutoffTimestamp))]),
    orderBy('call.startedAt', 'desc'),
    limit(INBOX_EVENTS_LIMIT),
  );

/** Nothing for an invalid document, or for a call that still runs. */
function readEndedEvent(document: QueryDocumentSnapshot): InboxEvent | undefined {
  const stored = document.data();
  // Transcripts are most of an inbox's bytes, and only the detail shows one, from a listener of its own.
  delete stored.documentation?.transcription?.items;
  const { data, error } = safeParseInboxEvent(stored);
  if (!data) console.warn('InboxEvent', document.id, 'has invalid format.', error);
  return data?.call.terminatedAt ? normalizeInboxEventNumbers(data, document.id) : undefined;
}

/** Offline the database client answers with what it has cached, which would pass for an empty inbox. */
export const createInboxSubscriber =
  (database: Firestore): SubscribeToInboxEvents =>
  (request, { onReceived, onEvents, onError }) => {
    const events = new Map<string, InboxEvent | undefined>();
    let hasNews = true;
    return onSnapshot(
      buildQuery(database, request),
      { includeMetadataChanges: true },
      (snapshot) => {
        if (!snapshot.metadata.fromCache) onReceived();
        for (const { type, doc } of snapshot.docChanges()) {
          hasNews = true;
          if (type === 'removed') events.delete(doc.id);
          else events.set(doc.id, readEndedEvent(doc));
        }
        if (snapshot.metadata.fromCache || !hasNews) return;
        hasNews = false;
        onEvents(snapshot.docs.flatMap(({ id }) => events.get(id) ?? []));
      },
      onError,
    );
  };
