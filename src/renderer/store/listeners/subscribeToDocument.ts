import type { z } from 'zod';
import { appLogger, schemaLogger } from '@/renderer/core/logging';
import { firestoreWorkerClient } from './firestoreWorkerClient';

type DocumentListener<Data> = {
  path: string;
  schema: z.ZodType<Data>;
  /** The log line about a document that breaks the schema. */
  describeInvalid: (id: string) => string;
  /** A warning unless given. */
  invalidLevel?: 'warn' | 'error';
  /** The log line when the listener fails. */
  errorText: string;
  /** Receives the valid document with every change. */
  onUpdate: (data: Data, id: string) => void;
  /** Unless given, a document that doesn't exist counts as invalid. */
  onMissing?: () => void;
  /** Runs after that log line. */
  onInvalid?: () => void;
  /** Runs after the log line of a failed listener. */
  onError?: () => void;
};

/** Returns the stop function. */
export function subscribeToDocument<Data>(listener: DocumentListener<Data>): () => void {
  const { path, schema, describeInvalid, invalidLevel = 'warn', errorText } = listener;
  const { onUpdate, onMissing, onInvalid, onError } = listener;
  return firestoreWorkerClient.onDocSnapshot(
    path,
    ({ id, data }) => {
      if (!data && onMissing) return onMissing();
      const result = schema.safeParse(data);
      if (result.success) return onUpdate(result.data, id);
      schemaLogger[invalidLevel](describeInvalid(id), result.error);
      onInvalid?.();
    },
    (error) => {
      appLogger.error(errorText, error);
      onError?.();
    },
  );
}
