/*
 * Keeps Firestore listeners for one page and posts plain copies of what they report. A request
 * enters through handleFirestoreWorkerMessage, which starts a document or collection listener and
 * files it in one shared map under its subscription id. Both kinds run inside `follow`, which
 * tells keepListening about success or failure and posts the answer under the same id. The map
 * holds each request beside its stop function, because listenAnew ends a listener and then starts
 * it again from that request.
 */
import { FirebaseError } from 'firebase/app';
import {
  collection,
  type DocumentData,
  DocumentReference,
  type DocumentSnapshot,
  doc,
  documentId,
  type Firestore,
  limit,
  onSnapshot,
  orderBy,
  type QueryConstraint,
  query,
  Timestamp,
  where,
} from 'firebase/firestore';
import { keepListening } from '@/renderer/core/waiting';
import {
  DOCUMENT_ID,
  type FirestoreQueryOptions,
  type FirestoreWorkerAnswer,
  type Snapshot,
  type SubscriptionRequest,
} from './firestoreWorkerMessages';

type Post = (answer: FirestoreWorkerAnswer) => void;

/** Database types don't survive the way to the page; a reference wouldn't even be copied. */
function toPlain(value: unknown): unknown {
  if (Array.isArray(value)) return value.map(toPlain);
  // Has to come before the prototype test below, which would hand on a Timestamp as the class
  // instance it is.
  if (value instanceof Timestamp) return { seconds: value.seconds, nanoseconds: value.nanoseconds };
  if (value instanceof DocumentReference) return value.path;
  // Only object literals are walked through; primitives, null and instances of other classes pass
  // unchanged.
  if (typeof value !== 'object' || value === null || Object.getPrototypeOf(value) !== Object.prototype) {
    return value;
  }
  return Object.fromEntries(Object.entries(value).map(([key, member]) => [key, toPlain(member)]));
}

const copyOf = (document: DocumentSnapshot<DocumentData>) => {
  const data = document.data();
  return data ? { id: document.id, data: toPlain(data) as Record<string, unknown> } : { id: document.id };
};

function buildQueryConstraints(options: FirestoreQueryOptions): QueryConstraint[] {
  // Undoes what `toPlain` does to timestamps: a value with `seconds` becomes a Timestamp again,
  // since Firestore wouldn't compare a plain record as a time.
  const conditions = (options.where ?? []).map(({ field, operator, value }) =>
    where(
      field === DOCUMENT_ID ? documentId() : field,
      operator,
      typeof value === 'object' && value !== null && 'seconds' in value
        ? new Timestamp(value.seconds, value.nanoseconds)
        : value,
    ),
  );
  // A limit of 0 counts as no limit.
  return [
    ...conditions,
    ...(options.orderBy ? [orderBy(options.orderBy.field, options.orderBy.direction)] : []),
    ...(options.limit ? [limit(options.limit)] : []),
  ];
}

const errorText = (error: unknown) => (error instanceof FirebaseError ? error.message : 'Unknown error');

/**
 * Holds the database listeners of one page and posts a copy of every state. Offline the database client answers
 * "missing" and "empty" for all that it hasn't cached, so the server has to confirm those.
 */
export function createDocumentRelay(database: Firestore, post: Post) {
  const subscriptions = new Map<string, { request: SubscriptionRequest; stop: () => void }>();
  const confirmed = { includeMetadataChanges: true };

  const postError = (subscriptionId: string, error: unknown) =>
    post({ type: 'ERROR_DATA', subscriptionId, error: errorText(error) });

  /** Of failures in a row, only the first is told. What `listen` sends after one is the whole state again. */
  function follow(
    subscriptionId: string,
    listen: (send: (snapshot: Snapshot) => void, onError: (error: unknown) => void) => () => void,
  ): () => void {
    // Lives outside the callback that keepListening gets, so it outlasts a restart. Failure,
    // failure, snapshot, failure posts two errors: the first and the last.
    let isFailing = false;
    return keepListening((succeed, fail) =>
      listen(
        (snapshot) => {
          isFailing = false;
          succeed();
          post({ type: 'SNAPSHOT_DATA', subscriptionId, snapshot });
        },
        (error) => {
          if (!isFailing) postError(subscriptionId, error);
          isFailing = true;
          fail();
        },
      ),
    );
  }

  const subscribeDocumentInWorker = (subscriptionId: string, path: string) =>
    follow(subscriptionId, (send, error) => {
      // Starts empty with each new listener, so the state after a failure is sent even if it
      // equals the one before.
      let sent: string | undefined;
      return onSnapshot(doc(database, path), confirmed, {
        next: (document) => {
          // One that a list has brought is there at once, also offline.
          if (document.metadata.fromCache && !document.exists()) return;
          const data = copyOf(document);
          const text = JSON.stringify(data);
          // Metadata changes are listened to as well, so the same content can arrive twice, first
          // from the cache and then confirmed by the server. The second is dropped here.
          if (text === sent) return;
          sent = text;
          send({ type: 'doc', data });
        },
        error,
      });
    });

  const subscribeCollectionInWorker = (
    subscriptionId: string,
    path: string,
    options: FirestoreQueryOptions = {},
  ) =>
    follow(subscriptionId, (send, error) => {
      // True at first, so that a confirmed empty list is sent too; otherwise the page couldn't
      // tell it from one still loading.
      let hasNews = true;
      return onSnapshot(query(collection(database, path), ...buildQueryConstraints(options)), confirmed, {
        next: (result) => {
          // Changes are counted against the previous result, even one that was held back. If the
          // cache brings three documents and the server then confirms them without a change, the
          // flag from the first result lets the second through.
          hasNews ||= result.docChanges().length > 0;
          if (result.metadata.fromCache || !hasNews) return;
          hasNews = false;
          send({ type: 'collection', data: result.docs.map(copyOf) });
        },
        error,
      });
    });

  function clearWorkerSubscription(subscriptionId: string): void {
    const subscription = subscriptions.get(subscriptionId);
    if (!subscription) console.warn(`[${subscriptionId}]:`, `Subscription ${subscriptionId} not found`);
    // An unknown id only leaves the warning above.
    subscription?.stop();
    subscriptions.delete(subscriptionId);
  }

  function handleFirestoreWorkerMessage(request: SubscriptionRequest): void {
    const { subscriptionId } = request;
    try {
      if (request.type === 'ON_DOC') {
        // The map is written after the start, so a start that throws adds no entry.
        const stop = subscribeDocumentInWorker(subscriptionId, request.queryDoc);
        subscriptions.set(subscriptionId, { request, stop });
      } else if (request.type === 'ON_SNAPSHOT') {
        const stop = subscribeCollectionInWorker(subscriptionId, request.queryCollection, request.options);
        subscriptions.set(subscriptionId, { request, stop });
      } else if (request.type === 'CLEAR_SUBSCRIPTION') {
        clearWorkerSubscription(subscriptionId);
      }
    } catch (error) {
      console.error(`[${subscriptionId}]:`, 'Error in FirestoreWorkerController', error);
      postError(subscriptionId, error);
    }
  }

  return {
    handleFirestoreWorkerMessage,
    /** The database ends all listeners for good when the cloud login ends, even if the next one follows at once. */
    listenAnew(): void {
      // Stopping comes first, because handling the request overwrites the entry that holds the old
      // stop function.
      for (const { request, stop } of [...subscriptions.values()]) {
        stop();
        handleFirestoreWorkerMessage(request);
      }
    },
  };
}
