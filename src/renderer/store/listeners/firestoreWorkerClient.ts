/*
 * Passes Firestore subscriptions from the page to a worker and brings the answers back. A
 * subscription is stored under a random id and its request is posted; answers arrive in batches
 * and find their callbacks through that id. The stored requests are also what a worker that takes
 * over is given to go on with. createWorker has to run before the first subscription.
 */
import { sha1 } from 'js-sha1';
import { takeFirestoreWorker } from '@/renderer/workers/earlyWorker';
import type {
  DocumentCopy,
  FirestoreQueryOptions,
  FirestoreWorkerAnswer,
  FirestoreWorkerRequest,
  SubscriptionRequest,
} from '@/renderer/workers/firestoreWorkerMessages';
import { runWorker } from '@/renderer/workers/runWorker';

type OnError = (error: string) => void;
type Subscription = { request: SubscriptionRequest; onError: OnError } & (
  | { type: 'collection'; onUpdate: (documents: DocumentCopy[]) => void }
  | { type: 'doc'; onUpdate: (document: DocumentCopy) => void }
);

/** Live documents, listened to off the page's thread. Without a running worker a subscription stays silent for good. */
class FirestoreWorkerClient {
  #firestoreWorker: Worker | null = null;
  #stopWorker = () => {};
  readonly #subscriptions = new Map<string, Subscription>();

  createWorker(): void {
    // This empties the map too, so whoever subscribed before a second call has to subscribe again.
    this.destroy();
    this.#stopWorker = runWorker<FirestoreWorkerAnswer[]>(
      takeFirestoreWorker,
      (worker) => {
        this.#firestoreWorker = worker;
        // For the first worker the map is empty, since #subscribe needs a running one. A later
        // worker handed over here gets each open request again under its old id.
        for (const { request } of this.#subscriptions.values()) this.#send(request);
      },
      (answers) => {
        for (const answer of answers) {
          // One try for each answer: a callback that throws costs only its own answer, and the
          // rest of the batch is still delivered.
          try {
            this.#onAnswer(answer);
          } catch (error) {
            reportError(error);
          }
        }
      },
    );
  }

  destroy(): void {
    this.#stopWorker();
    this.#firestoreWorker = null;
    this.#subscriptions.clear();
  }

  /** `onUpdate` receives the whole list with every change. Returns the stop function. */
  onCollectionSnapshot(
    path: string,
    onUpdate: (documents: DocumentCopy[]) => void,
    onError: OnError,
    options?: FirestoreQueryOptions,
  ): () => void {
    return this.#subscribe((subscriptionId) => ({
      type: 'collection',
      request: { type: 'ON_SNAPSHOT', subscriptionId, queryCollection: path, options },
      onUpdate,
      onError,
    }));
  }

  /** Returns the stop function. */
  onDocSnapshot(path: string, onUpdate: (document: DocumentCopy) => void, onError: OnError): () => void {
    return this.#subscribe((subscriptionId) => ({
      type: 'doc',
      request: { type: 'ON_DOC', subscriptionId, queryDoc: path },
      onUpdate,
      onError,
    }));
  }

  /** Lets the worker's database try at once, as the service can be reached again. */
  reconnect(): void {
    this.#send({ type: 'RECONNECT' });
  }

  #subscribe(createSubscription: (id: string) => Subscription): () => void {
    // Nothing is stored here, so a worker created later doesn't pick this subscription up.
    if (!this.#firestoreWorker) return () => {};
    const id = sha1(crypto.randomUUID());
    const subscription = createSubscription(id);
    this.#subscriptions.set(id, subscription);
    this.#send(subscription.request);
    return () => this.#clearSubscription(id);
  }

  #clearSubscription(subscriptionId: string): void {
    // After destroy, a stop function still held by a caller ends here without a warning.
    if (!this.#firestoreWorker) return;
    if (!this.#subscriptions.delete(subscriptionId)) {
      console.warn(`Subscription ${subscriptionId} not found`);
      return;
    }
    this.#send({ type: 'CLEAR_SUBSCRIPTION', subscriptionId });
  }

  #send(request: FirestoreWorkerRequest): void {
    // postMessage throws when a request can't be cloned; the subscription then stays stored, but
    // without answers.
    try {
      this.#firestoreWorker?.postMessage(request);
    } catch (error) {
      console.error('Could not send message', error);
    }
  }

  /**
   * An error leaves its subscription in the map, so later snapshots still arrive. A snapshot of
   * the other kind than the subscription matches no branch and is dropped.
   */
  #onAnswer(answer: FirestoreWorkerAnswer): void {
    const subscription = this.#subscriptions.get(answer.subscriptionId);
    if (!subscription) {
      // Without the data: it can hold a password.
      console.warn(`Subscription ${answer.subscriptionId} not found. Skipping message…`, answer.type);
    } else if (answer.type === 'ERROR_DATA') {
      subscription.onError(answer.error);
    } else if (answer.snapshot.type === 'doc' && subscription.type === 'doc') {
      subscription.onUpdate(answer.snapshot.data);
    } else if (answer.snapshot.type === 'collection' && subscription.type === 'collection') {
      subscription.onUpdate(answer.snapshot.data);
    }
  }
}

export const firestoreWorkerClient = new FirestoreWorkerClient();
