import type { z } from 'zod';
import { schemaLogger } from '@/renderer/core/logging';
import type { DocumentCopy } from '@/renderer/workers/firestoreWorkerMessages';
import { isDeepEqual } from './isDeepEqual';

type Entry<T> = { data: unknown; record: T | undefined };

/**
 * Reads the lists that the relay sends. An invalid document is skipped with a warning. One that hasn't changed since
 * the last list keeps its record, so that only what shows the changed ones renders again.
 */
export function createDocumentReader<Data, T>(
  schema: z.ZodType<Data>,
  toRecord: (data: Data, id: string) => T,
  describeInvalid: (id: string) => string,
): (documents: DocumentCopy[]) => T[] {
  let known = new Map<string, Entry<T>>();

  const read = (id: string, data: unknown): Entry<T> => {
    try {
      return { data, record: toRecord(schema.parse(data), id) };
    } catch (error) {
      schemaLogger.warn(describeInvalid(id), error);
      return { data, record: undefined };
    }
  };

  return (documents) => {
    const next = new Map<string, Entry<T>>();
    for (const { id, data } of documents) {
      const before = known.get(id);
      next.set(id, before && isDeepEqual(before.data, data) ? before : read(id, data));
    }
    known = next;
    return [...next.values()].flatMap(({ record }) => (record === undefined ? [] : [record]));
  };
}
