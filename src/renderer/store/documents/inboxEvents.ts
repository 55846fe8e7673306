/*
 * Reads inbox events, marks them done or open, and edits the documentation stored with them. A
 * single event is checked and its numbers normalized, while a list of open events is handed on as
 * it was read. Simple fields are changed by updates and batches; entries of a list need a
 * transaction, since the whole array is read and written back. Every write goes through
 * withWriteLimit, and list changes wait in a queue of their own before that.
 */
import type { DocumentData, DocumentSnapshot } from 'firebase/firestore';
import pLimit from 'p-limit';
import { loadDatabase } from '@/renderer/core/cloud';
import { callLogger, schemaLogger } from '@/renderer/core/logging';
import { normalizeInboxEventNumbers } from '@/renderer/core/numbers/normalizeInboxEventNumbers';
import { collectionPaths, documentPaths } from '@/renderer/core/paths';
import { withWriteLimit } from '@/renderer/core/withWriteLimit';
import {
  type InboxEvent,
  type InboxEventDocumentation,
  type InboxEventIdentifier,
  safeParseInboxEvent,
} from '@/renderer/data';

const MAX_BATCH_SIZE = 500;

function toInboxEvent(snapshot: DocumentSnapshot): InboxEvent | null {
  const { data, error } = safeParseInboxEvent(snapshot.data());
  if (data) return normalizeInboxEventNumbers(data, snapshot.id);
  schemaLogger.withContext({ inboxId: snapshot.id }).warn('InboxEvent has invalid format.', error);
  return null;
}

/** Null when an id is missing or the event doesn't exist or is invalid; a failed read rejects. */
export async function getInboxEvent(identifier: InboxEventIdentifier): Promise<InboxEvent | null> {
  const { accountId, channelId, docId } = identifier;
  // Collects the names of the ids that aren't there, before a path is built from them: an event
  // without a channel id logs "missing channelId".
  const missing = Object.entries({ accountId, channelId, docId }).flatMap(([name, id]) => (id ? [] : [name]));
  if (missing.length > 0) {
    callLogger
      .withContext(docId ? { inboxId: docId } : {})
      .warn(`getInboxEvent: missing ${missing.join(', ')}`);
    return null;
  }
  const { doc, getDatabase, getDoc } = await loadDatabase();
  const snapshot = await getDoc(doc(getDatabase(), documentPaths.inboxEvent(identifier)));
  return snapshot.exists() ? toInboxEvent(snapshot) : null;
}

/** All open events of a channel since the cutoff, running calls and unreadable events included. */
export async function getUnresolvedInboxEvents(
  accountId: string,
  channelId: string,
  cutoffMs?: number,
): Promise<{ id: string }[]> {
  // Asks the server and not the cache, so the call rejects when there is no connection instead of
  // giving an old list.
  const { collection, getDatabase, getDocsFromServer, query, where } = await loadDatabase();
  // Only an undefined cutoff drops the time filter; 0 still applies it. With the filter, Firestore
  // also leaves out events that have no call.startedAt at all.
  const { docs } = await getDocsFromServer(
    query(
      collection(getDatabase(), collectionPaths.inboxEvents(accountId, channelId)),
      where('unresolved', '==', true),
      ...(cutoffMs === undefined ? [] : [where('call.startedAt', '>=', new Date(cutoffMs))]),
    ),
  );
  // The snapshots aren't parsed, which is why unreadable events stay in the list and why callers
  // are promised nothing but an id.
  return docs;
}

/**
 * Keys with dots address nested fields, so the rest of the event stays as it is. The update
 * rejects when the event doesn't exist.
 */
async function updateInboxEvent(identifier: InboxEventIdentifier, fields: DocumentData): Promise<void> {
  const { doc, getDatabase, updateDoc } = await loadDatabase();
  await withWriteLimit(() => updateDoc(doc(getDatabase(), documentPaths.inboxEvent(identifier)), fields));
}

// ---------- Done and open ----------

export const setInboxEventUnresolved = (
  accountId: string,
  channelId: string,
  event: { id: string },
  unresolved: boolean,
): Promise<void> => updateInboxEvent({ accountId, channelId, docId: event.id }, { unresolved });

/** Marks the events done. When a batch fails, those before it stay written. */
export async function resolveInboxEvents(
  accountId: string,
  channelId: string,
  events: readonly { id: string }[],
): Promise<void> {
  const { doc, getDatabase, writeBatch } = await loadDatabase();
  // 1200 events make batches of 500, 500 and 200, each committed before the next is built. An
  // empty list writes nothing.
  for (let start = 0; start < events.length; start += MAX_BATCH_SIZE) {
    const batch = writeBatch(getDatabase());
    for (const { id } of events.slice(start, start + MAX_BATCH_SIZE)) {
      const path = documentPaths.inboxEvent({ accountId, channelId, docId: id });
      // An update fails for an event that no longer exists, and then nothing of its batch is
      // written.
      batch.update(doc(getDatabase(), path), { unresolved: false });
    }
    await withWriteLimit(() => batch.commit());
  }
}

/** Marks every open call with this number done; the number as stored, without "+". */
export async function resolveInboxEventsOfNumber(
  accountId: string,
  channelId: string,
  number: string,
): Promise<void> {
  const { collection, getDatabase, getDocs, query, where } = await loadDatabase();
  const { docs } = await getDocs(
    query(
      collection(getDatabase(), collectionPaths.inboxEvents(accountId, channelId)),
      where('call.remotePhoneNumber', '==', number),
      where('unresolved', '==', true),
    ),
  );
  // The snapshots serve as events here, because only their ids are used.
  await resolveInboxEvents(accountId, channelId, docs);
}

// ---------- Documentation ----------

/** A result is deleted by its status, so that the service doesn't make it anew. */
export const markDocumentationDeleted = (
  accountId: string,
  channelId: string,
  docId: string,
  part: keyof InboxEventDocumentation,
): Promise<void> => {
  const deleted = { status: 'deleted' };
  // A voicemail has its status one level down.
  const value = part === 'voicemail' ? { visual: deleted } : deleted;
  // The path ends at the part itself, so its whole value is replaced: the content goes and only
  // the status is left, while the other parts stay.
  return updateInboxEvent({ accountId, channelId, docId }, { [`documentation.${part}`]: value });
};

/**
 * Goes one level deeper than deleting the voicemail part: only the transcription is replaced, and
 * whatever else the voicemail holds is kept.
 */
export const deleteVoicemailTranscription = (
  accountId: string,
  channelId: string,
  docId: string,
): Promise<void> =>
  updateInboxEvent(
    { accountId, channelId, docId },
    { 'documentation.voicemail.transcription': { status: 'deleted' } },
  );

type ListPart = 'actionItem' | 'smallTalk' | 'smartAnswers';
/**
 * The type of one entry in a part's list; both the part and its items may be absent, so each is
 * made non-null first.
 */
type ItemOf<Part extends ListPart> = NonNullable<NonNullable<InboxEventDocumentation[Part]>['items']>[number];

/** Transactions of one window would only make each other start over. */
const oneAtATime = pLimit(1);

/** Changes the list as it is stored now, so that nobody's change in the meantime is undone. */
function changeItems<Part extends ListPart>(
  identifier: InboxEventIdentifier,
  part: Part,
  change: (items: ItemOf<Part>[]) => ItemOf<Part>[],
): Promise<void> {
  // The same dotted path serves to read the list and to write it back, so other fields of the part
  // aren't touched.
  const field = `documentation.${part}.items`;
  return oneAtATime(async () => {
    const { doc, getDatabase, runTransaction } = await loadDatabase();
    const event = doc(getDatabase(), documentPaths.inboxEvent(identifier));
    const transact = () =>
      runTransaction(getDatabase(), async (current) => {
        // Firestore runs this function again when the event has changed before the commit. The
        // change must therefore depend only on the items it is given and have no side effects.
        // Where there is no list, nothing is written and the promise still resolves.
        const items: unknown = (await current.get(event)).get(field);
        if (Array.isArray(items)) current.update(event, { [field]: change(items) });
      });
    await withWriteLimit(transact);
  });
}

/**
 * Only the matching item is copied with the new value. An unknown id changes no item, though the
 * list is still written back.
 */
export const setActionItemChecked = (identifier: InboxEventIdentifier, itemId: string, checked: boolean) =>
  changeItems(identifier, 'actionItem', (items) =>
    items.map((item) => (item.id === itemId ? { ...item, checked } : item)),
  );

export const updateSmallTalkItem = (
  identifier: InboxEventIdentifier,
  itemId: string,
  fields: Pick<ItemOf<'smallTalk'>, 'pinned'>,
) =>
  changeItems(identifier, 'smallTalk', (items) =>
    items.map((item) => (item.id === itemId ? { ...item, ...fields } : item)),
  );

/**
 * Works from the list as stored, so an item that is already gone is no error: the others are
 * written back unchanged.
 */
export const deleteSmallTalkItem = (identifier: InboxEventIdentifier, itemId: string) =>
  changeItems(identifier, 'smallTalk', (items) => items.filter((item) => item.id !== itemId));

/**
 * Smart answers are matched by their questionId, where the other lists use the item's id.
 */
export const deleteSmartAnswerItem = (identifier: InboxEventIdentifier, questionId: string) =>
  changeItems(identifier, 'smartAnswers', (items) => items.filter((item) => item.questionId !== questionId));
