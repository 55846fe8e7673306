import type { z } from 'zod';
import { appLogger } from '@/renderer/core/logging';
import type { FirestoreQueryOptions } from '@/renderer/workers/firestoreWorkerMessages';
import { createDocumentReader } from './createDocumentReader';
import { firestoreWorkerClient } from './firestoreWorkerClient';

type CollectionListener<Data, T> = {
  path: string;
  options?: FirestoreQueryOptions;
  schema: z.ZodType<Data>;
  /** Unless given, the record is the document with its id. */
  toRecord?: (data: Data, id: string) => T;
  /** The warning about a document that breaks the schema. */
  describeInvalid: (id: string) => string;
  /** The log line when the listener fails. */
  errorText: string;
  /** Receives all valid documents with every change. */
  onUpdate: (records: T[]) => void;
  /** Runs after the log line of a failed listener. */
  onError?: () => void;
};

/** Returns the stop function. */
export function subscribeToCollection<Data, T = Data & { id: string }>(
  listener: CollectionListener<Data, T>,
): () => void {
  const { path, options, schema, describeInvalid, errorText, onUpdate, onError } = listener;
  const toRecord = listener.toRecord ?? ((data, id) => ({ ...data, id }) as T);
  const reader = createDocumentReader(schema, toRecord, describeInvalid);
  const stopListening = firestoreWorkerClient.onCollectionSnapshot(
    path,
    (documents) => reader.read(documents, onUpdate),
    (error) => {
      appLogger.error(errorText, error);
      onError?.();
    },
    options,
  );
  return () => {
    stopListening();
    reader.stop();
  };
}
