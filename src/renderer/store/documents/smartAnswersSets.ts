/*
 * Keeps a user's sets of smart answers and, in one document per channel, the ids of the sets for
 * inbound and outbound calls. Because channels point to sets by id, a deletion also has to clear
 * those references. One helper gathers these writes for both the explicit deletion and the
 * cleanup, which drops blank questions inside a transaction.
 */
import type { DocumentData, DocumentReference, UpdateData } from 'firebase/firestore';
import { k, t } from '@/i18n';
import { loadDatabase } from '@/renderer/core/cloud';
import { appLogger } from '@/renderer/core/logging';
import { collectionPaths, documentPaths } from '@/renderer/core/paths';
import type { SmartAnswersSet } from '@/renderer/data';

type Direction = 'inbound' | 'outbound';
type SetFields = Omit<SmartAnswersSet, 'id'>;

const fieldOf = (direction: Direction) => (direction === 'inbound' ? 'inboundSetId' : 'outboundSetId');

/** With an id made beforehand, a second attempt can't make a second set. */
export async function createSmartAnswersSet(
  uid: string,
  fields: SetFields,
  setId: string = crypto.randomUUID(),
): Promise<string> {
  const { doc, getDatabase, setDoc } = await loadDatabase();
  // Without a merge the document is written whole, so a repeated attempt with the same id replaces
  // the set with the same content.
  await setDoc(doc(getDatabase(), documentPaths.smartAnswersSet(uid, setId)), fields);
  return setId;
}

export async function updateSmartAnswersSetDocument(
  uid: string,
  setId: string,
  fields: UpdateData<SetFields>,
): Promise<void> {
  // An update and not a set, so a late change to a deleted set rejects instead of bringing back
  // part of it.
  const { doc, getDatabase, updateDoc } = await loadDatabase();
  await updateDoc(doc(getDatabase(), documentPaths.smartAnswersSet(uid, setId)), fields);
}

export async function assignSmartAnswersSet(
  uid: string,
  setId: string,
  channelId: string,
  direction: Direction,
): Promise<void> {
  const { doc, getDatabase, setDoc } = await loadDatabase();
  const fields = { [fieldOf(direction)]: setId };
  // Creates the channel's document at the first assignment; the merge keeps the set of the other
  // direction.
  await setDoc(doc(getDatabase(), documentPaths.smartAnswersChannel(uid, channelId)), fields, {
    merge: true,
  });
}

export async function unassignSmartAnswersSet(
  uid: string,
  channelId: string,
  direction: Direction,
): Promise<void> {
  const { deleteField, doc, getDatabase, updateDoc } = await loadDatabase();
  // Removes only this direction's field. Unlike assigning, this rejects when the channel has no
  // document yet.
  await updateDoc(doc(getDatabase(), documentPaths.smartAnswersChannel(uid, channelId)), {
    [fieldOf(direction)]: deleteField(),
  });
}

/** A batch or a transaction. */
type Writes = {
  delete(reference: DocumentReference): unknown;
  update(reference: DocumentReference, fields: UpdateData<DocumentData>): unknown;
};

/** Set and references go together, so that no channel is left with a set that is gone. */
async function writeDeletion(writes: Writes, uid: string, setId: string): Promise<void> {
  const { collection, deleteField, doc, getDatabase, getDocs } = await loadDatabase();
  // Transactions of the web library read single documents and not collections, so the channels
  // come from a plain read. The writes are only gathered below; they take effect when the caller's
  // batch or transaction commits.
  const channels = await getDocs(collection(getDatabase(), collectionPaths.smartAnswersChannels(uid)));
  writes.delete(doc(getDatabase(), documentPaths.smartAnswersSet(uid, setId)));
  for (const channel of channels.docs) {
    // A channel may use the set in both directions, and then both fields go in one update. If it
    // uses the set in one, the other field stays; if in none, the channel isn't written.
    const references = ['inboundSetId', 'outboundSetId'].filter((field) => channel.get(field) === setId);
    if (references.length > 0) {
      writes.update(channel.ref, Object.fromEntries(references.map((field) => [field, deleteField()])));
    }
  }
}

export async function deleteSmartAnswersSet(uid: string, setId: string): Promise<void> {
  const { getDatabase, writeBatch } = await loadDatabase();
  const batch = writeBatch(getDatabase());
  await writeDeletion(batch, uid, setId);
  await batch.commit();
}

/**
 * Drops blank questions when the editor closes, and the whole set when none is left. Tells whether it did the latter.
 * Whoever has come back to the editor meanwhile keeps what they have typed.
 */
export async function cleanUpSmartAnswersSet(uid: string, setId: string): Promise<boolean> {
  try {
    const { collection, doc, getDatabase, getDocs, runTransaction } = await loadDatabase();
    const reference = doc(getDatabase(), documentPaths.smartAnswersSet(uid, setId));
    // Firestore starts this over when the set changes before the commit, so the blank questions
    // are always picked from the latest content.
    return await runTransaction(getDatabase(), async (transaction) => {
      const set = (await transaction.get(reference)).data() as Partial<SetFields> | undefined;
      // The set is already gone, so this call didn't delete it and answers false.
      if (!set) return false;
      // Spaces alone count as blank. A set without a questions field is treated as having none and
      // is deleted below.
      const questions = (set.questions ?? []).filter(({ question }) => question.trim());
      if (questions.length === 0) {
        await writeDeletion(transaction, uid, setId);
        return true;
      }
      const fields: UpdateData<SetFields> = { questions };
      if (!set.title?.trim()) {
        // The count includes this set, which is stored already: an untitled set among three gets
        // the default title with the number 3.
        const { size } = await getDocs(collection(getDatabase(), collectionPaths.smartAnswersSets(uid)));
        fields.title = t(k.aiFeatues_smartAnswers_settings_detail_default_title, size);
      }
      transaction.update(reference, fields);
      return false;
    });
  } catch (error) {
    const context = { setId, userId: uid, error };
    // Logged with its ids and thrown on, so that a caller can tell a failed cleanup from false,
    // which means the set wasn't deleted.
    appLogger.error('Error cleaning up empty questions of smart answers set', context);
    throw error;
  }
}
