import type { z } from 'zod';
import { schemaLogger } from '@/renderer/core/logging';
import type { DocumentCopy } from '@/renderer/workers/firestoreWorkerMessages';

/** A long list is read in slices of some milliseconds, so that the page stays responsive. */
const SLICE_SIZE = 100;

export type DocumentReader<T> = {
  /** Hands over the valid records; at once for a short list, and never for a list that a newer one overtakes. */
  read: (documents: DocumentCopy[], onRead: (records: T[]) => void) => void;
  stop: () => void;
};

/**
 * Reads the lists that the relay sends. An invalid document is skipped with a warning. One that hasn't changed since
 * the last list keeps its record, so that only what shows the changed ones renders again.
 */
export function createDocumentReader<Data, T>(
  schema: z.ZodType<Data>,
  toRecord: (data: Data, id: string) => T,
  describeInvalid: (id: string) => string,
): DocumentReader<T> {
  const known = new Map<string, { text: string; record: T | undefined }>();
  let timer: ReturnType<typeof setTimeout> | undefined;

  function readDocument({ id, data }: DocumentCopy): void {
    const text = JSON.stringify(data);
    if (known.get(id)?.text === text) return;
    known.set(id, { text, record: undefined });
    try {
      known.set(id, { text, record: toRecord(schema.parse(data), id) });
    } catch (error) {
      schemaLogger.warn(describeInvalid(id), error);
    }
  }

  function read(documents: DocumentCopy[], onRead: (records: T[]) => void, from = 0): void {
    clearTimeout(timer);
    const next = from + SLICE_SIZE;
    for (const document of documents.slice(from, next)) readDocument(document);
    if (next < documents.length) {
      timer = setTimeout(read, 0, documents, onRead, next);
      return;
    }
    const ids = new Set(documents.map(({ id }) => id));
    for (const id of known.keys()) if (!ids.has(id)) known.delete(id);
    onRead([...ids].flatMap((id) => known.get(id)?.record ?? []));
  }

  return { read: (documents, onRead) => read(documents, onRead), stop: () => clearTimeout(timer) };
}
