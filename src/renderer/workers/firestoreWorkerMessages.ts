/*
 * Defines the messages between a page and its Firestore worker. Requests start or end a
 * subscription or ask for a reconnect, and answers bring a snapshot or an error. The
 * subscriptionId ties each answer to its request.
 */
import type { Timestamp, WhereFilterOp } from 'firebase/firestore';

/** Stands for the document's id in a condition. */
export const DOCUMENT_ID = 'DOCUMENT_ID';

export type FirestoreQueryOptions = {
  where?: {
    field: string;
    operator: WhereFilterOp;
    /**
     * A time is given as its two plain numbers; the relay recognises it by `seconds` and builds
     * the Timestamp itself.
     */
    value: string | number | boolean | readonly unknown[] | Pick<Timestamp, 'seconds' | 'nanoseconds'>;
  }[];
  orderBy?: { field: string; direction: 'asc' | 'desc' };
  limit?: number;
};

/** A plain copy of one document; `data` is absent when the document doesn't exist. */
export type DocumentCopy = { id: string; data?: Record<string, unknown> };

export type Snapshot = { type: 'collection'; data: DocumentCopy[] } | { type: 'doc'; data: DocumentCopy };

export type SubscriptionRequest =
  | { type: 'ON_SNAPSHOT'; subscriptionId: string; queryCollection: string; options?: FirestoreQueryOptions }
  | { type: 'ON_DOC'; subscriptionId: string; queryDoc: string }
  | { type: 'CLEAR_SUBSCRIPTION'; subscriptionId: string };

export type FirestoreWorkerRequest = SubscriptionRequest | { type: 'RECONNECT' };

export type FirestoreWorkerAnswer =
  | { type: 'SNAPSHOT_DATA'; subscriptionId: string; snapshot: Snapshot }
  | { type: 'ERROR_DATA'; subscriptionId: string; error: string };
