/*
 * Reads what belongs to a call's log (the call's details, its stored note, its task and its
 * entities) and writes the task back. The reads of the call info and the note have a time limit
 * and turn failures into a logged undefined, while those of the task and the entities let a
 * database error reject. What is read goes through a schema or a converter before it is handed
 * out.
 */
import { loadDatabase } from '@/renderer/core/cloud';
import { type CallLogCallInfo, toCallLogCallInfo } from '@/renderer/core/crm/callLogDraft';
import { appLogger } from '@/renderer/core/logging';
import { collectionPaths, documentPaths } from '@/renderer/core/paths';
import { within } from '@/renderer/core/waiting';
import {
  CallLogDocumentSchema,
  type EntityDocument,
  EntityDocumentSchema,
  type TaskDocument,
  TaskDocumentSchema,
} from '@/renderer/data';
import type { CallLogIdentifier } from '../slices/callLoggingSlice';
import { getInboxEvent } from './inboxEvents';

/**
 * Covers the whole read, loading the database included, because the complete promise is what gets
 * wrapped.
 */
const READ_LIMIT_MS = 2000;

export type CallLogSessionTask = Pick<TaskDocument, 'title' | 'content' | 'type' | 'due'>;

/** None when the call's inbox event is missing or can't be read in time; the log is saved without it then. */
export async function readCallInfo({
  accountId,
  channelId,
  sessionId,
}: CallLogIdentifier): Promise<CallLogCallInfo | undefined> {
  try {
    const event = await within(READ_LIMIT_MS, getInboxEvent({ accountId, channelId, docId: sessionId }));
    return event ? toCallLogCallInfo(event) : undefined;
  } catch (error) {
    appLogger.warn('Could not read the inbox event of a call log', error);
    return undefined;
  }
}

/** Past the cache, which may not know yet what the platform has written. */
async function readFromServer(path: string): Promise<unknown> {
  const { doc, getDatabase, getDocFromServer } = await loadDatabase();
  const snapshot = await getDocFromServer(doc(getDatabase(), path));
  return snapshot.data();
}

/**
 * Has no time limit and no catch, unlike the note below: a document that doesn't fit the schema
 * gives undefined, but a failed read rejects.
 */
export async function readTaskDocument({ accountId, channelId, sessionId }: CallLogIdentifier) {
  const task = await readFromServer(documentPaths.task(accountId, channelId, sessionId));
  return TaskDocumentSchema.safeParse(task).data;
}

/** None when it can't be read in time. */
export async function readStoredNote({ accountId, channelId, sessionId }: CallLogIdentifier) {
  try {
    const path = documentPaths.callLog(accountId, channelId, sessionId);
    const callLog = await within(READ_LIMIT_MS, readFromServer(path));
    // A call without a stored document is parsed as an empty object, so the schema decides what
    // its note is. A document that doesn't fit throws here and ends in the catch, like a failed
    // read.
    return CallLogDocumentSchema.parse(callLog ?? {}).note.content;
  } catch (error) {
    appLogger.warn('Could not read the stored note of a call', error);
    return undefined;
  }
}

export async function readCallLogEntities({
  accountId,
  channelId,
  sessionId,
}: CallLogIdentifier): Promise<EntityDocument[]> {
  const { collection, getDatabase, getDocs } = await loadDatabase();
  const path = collectionPaths.callLogEntities(accountId, channelId, sessionId);
  const { docs } = await getDocs(collection(getDatabase(), path));
  // An entity that fails its schema adds nothing to the list instead of failing the read: of three
  // documents with one invalid, two come back.
  return docs.flatMap((snapshot) => EntityDocumentSchema.safeParse(snapshot.data()).data ?? []);
}

/** Never rejects: the document only lets the form outlive a reload. */
export async function writeTaskDocument(
  identifier: CallLogIdentifier,
  task: CallLogSessionTask,
): Promise<void> {
  const { accountId, channelId, sessionId, owner } = identifier;
  if (!owner) {
    appLogger.error("Didn't update task document, because no owner was provided");
    return;
  }
  try {
    const { deleteField, doc, getDatabase, setDoc } = await loadDatabase();
    const reference = doc(getDatabase(), documentPaths.task(accountId, channelId, sessionId));
    // Merging keeps stored fields that aren't given, so a type the task no longer has must be
    // deleted explicitly, or the old one would stay.
    await setDoc(reference, { ...task, owner, type: task.type ?? deleteField() }, { merge: true });
  } catch (error) {
    appLogger.error('Could not update task document', error);
  }
}
