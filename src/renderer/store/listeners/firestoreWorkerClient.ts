import { sha1 } from 'js-sha1';
import { appLogger } from '@/renderer/core/logging';
import { takeFirestoreWorker } from '@/renderer/workers/earlyWorker';
import type {
  DocumentCopy,
  FirestoreQueryOptions,
  FirestoreWorkerAnswer,
  FirestoreWorkerRequest,
} from '@/renderer/workers/firestoreWorkerMessages';

type OnError = (error: string) => void;
type Subscription = { onError: OnError } & (
  | { type: 'collection'; onUpdate: (documents: DocumentCopy[]) => void }
  | { type: 'doc'; onUpdate: (document: DocumentCopy) => void }
);

/** Live documents, listened to off the page's thread. Without a running worker a subscription stays silent for good. */
class FirestoreWorkerClient {
  #firestoreWorker: Worker | null = null;
  readonly #subscriptions = new Map<string, Subscription>();

  createWorker(): void {
    this.destroy();
    this.#firestoreWorker = takeFirestoreWorker();
    this.#firestoreWorker.onmessage = ({ data }: MessageEvent<FirestoreWorkerAnswer[]>) => {
      for (const answer of data) {
        try {
          this.#onAnswer(answer);
        } catch (error) {
          reportError(error);
        }
      }
    };
    this.#firestoreWorker.onerror = ({ message }) =>
      appLogger.error('The document relay worker failed', message);
  }

  destroy(): void {
    this.#firestoreWorker?.terminate();
    this.#firestoreWorker = null;
  }

  /** `onUpdate` receives the whole list with every change. Returns the stop function. */
  onCollectionSnapshot(
    path: string,
    onUpdate: (documents: DocumentCopy[]) => void,
    onError: OnError,
    options?: FirestoreQueryOptions,
  ): () => void {
    return this.#subscribe({ type: 'collection', onUpdate, onError }, (subscriptionId) => ({
      type: 'ON_SNAPSHOT',
      subscriptionId,
      queryCollection: path,
      options,
    }));
  }

  /** Returns the stop function. */
  onDocSnapshot(path: string, onUpdate: (document: DocumentCopy) => void, onError: OnError): () => void {
    return this.#subscribe({ type: 'doc', onUpdate, onError }, (subscriptionId) => ({
      type: 'ON_DOC',
      subscriptionId,
      queryDoc: path,
    }));
  }

  #subscribe(subscription: Subscription, request: (id: string) => FirestoreWorkerRequest): () => void {
    if (!this.#firestoreWorker) return () => {};
    const id = sha1(crypto.randomUUID());
    this.#subscriptions.set(id, subscription);
    this.#send(request(id));
    return () => this.#clearSubscription(id);
  }

  #clearSubscription(subscriptionId: string): void {
    if (!this.#firestoreWorker) return;
    if (!this.#subscriptions.delete(subscriptionId)) {
      console.warn(`Subscription ${subscriptionId} not found`);
      return;
    }
    this.#send({ type: 'CLEAR_SUBSCRIPTION', subscriptionId });
  }

  #send(request: FirestoreWorkerRequest): void {
    try {
      this.#firestoreWorker?.postMessage(request);
    } catch (error) {
      console.error('Could not send message', error);
    }
  }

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
