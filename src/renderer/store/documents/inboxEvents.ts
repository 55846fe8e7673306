import { loadDatabase } from '@/renderer/core/cloud';
import { appLogger, schemaLogger } from '@/renderer/core/logging';
import { documentPaths } from '@/renderer/core/paths';
import {
  type InboxEventDocument,
  InboxEventDocumentSchema,
  type InboxEventIdentifier,
} from '@/renderer/data';

/** Null when an id is missing or the event doesn't exist or is invalid; a failed read rejects. */
export async function getInboxEvent(
  identifier: InboxEventIdentifier,
): Promise<(InboxEventDocument & { id: string }) | null> {
  const { accountId, channelId, docId } = identifier;
  const missing = Object.entries({ accountId, channelId, docId }).flatMap(([name, id]) => (id ? [] : [name]));
  if (missing.length > 0) {
    appLogger.warn(`getInboxEvent: missing ${missing.join(', ')}`);
    return null;
  }
  const { doc, getDatabase, getDoc } = await loadDatabase();
  const snapshot = await getDoc(doc(getDatabase(), documentPaths.inboxEvent(identifier)));
  if (!snapshot.exists()) return null;
  const { data, error } = InboxEventDocumentSchema.safeParse(snapshot.data());
  if (!data) {
    schemaLogger.warn(`InboxEvent ${docId} has invalid format.`, error);
    return null;
  }
  return { ...data, id: docId };
}
