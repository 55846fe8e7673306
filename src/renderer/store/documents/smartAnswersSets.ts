import {
  addDoc,
  collection,
  deleteField,
  doc,
  getDoc,
  getDocs,
  setDoc,
  type UpdateData,
  updateDoc,
  writeBatch,
} from 'firebase/firestore';
import { k, t } from '@/i18n';
import { getDatabase } from '@/renderer/core/cloud';
import { appLogger } from '@/renderer/core/logging';
import { RootCollection, SmartAnswersCollection, type SmartAnswersSet } from '@/renderer/data';

type Direction = 'inbound' | 'outbound';
type SetFields = Omit<SmartAnswersSet, 'id'>;

const collectionOf = (uid: string, name: string) =>
  collection(getDatabase(), RootCollection.SMART_ANSWERS_CONFIGS, uid, name);
const setRef = (uid: string, setId: string) => doc(collectionOf(uid, SmartAnswersCollection.SETS), setId);
const channelRef = (uid: string, channelId: string) =>
  doc(collectionOf(uid, SmartAnswersCollection.CHANNELS), channelId);
const fieldOf = (direction: Direction) => (direction === 'inbound' ? 'inboundSetId' : 'outboundSetId');

export const createSmartAnswersSet = async (uid: string, fields: SetFields): Promise<string> =>
  (await addDoc(collectionOf(uid, SmartAnswersCollection.SETS), fields)).id;

export const updateSmartAnswersSetDocument = (
  uid: string,
  setId: string,
  fields: UpdateData<SetFields>,
): Promise<void> => updateDoc(setRef(uid, setId), fields);

export const assignSmartAnswersSet = (
  uid: string,
  setId: string,
  channelId: string,
  direction: Direction,
): Promise<void> => setDoc(channelRef(uid, channelId), { [fieldOf(direction)]: setId }, { merge: true });

export const unassignSmartAnswersSet = (
  uid: string,
  channelId: string,
  direction: Direction,
): Promise<void> => updateDoc(channelRef(uid, channelId), { [fieldOf(direction)]: deleteField() });

/** Set and references go together, so that no channel is left with a set that is gone. */
export async function deleteSmartAnswersSet(uid: string, setId: string): Promise<void> {
  const channels = await getDocs(collectionOf(uid, SmartAnswersCollection.CHANNELS));
  const batch = writeBatch(getDatabase()).delete(setRef(uid, setId));
  for (const channel of channels.docs) {
    const references = ['inboundSetId', 'outboundSetId'].filter((field) => channel.get(field) === setId);
    if (references.length > 0) {
      batch.update(channel.ref, Object.fromEntries(references.map((field) => [field, deleteField()])));
    }
  }
  await batch.commit();
}

/** Drops blank questions when the editor closes, and the whole set when none is left. Tells whether it did the latter. */
export async function cleanUpSmartAnswersSet(uid: string, setId: string): Promise<boolean> {
  try {
    const set = (await getDoc(setRef(uid, setId))).data() as Partial<SetFields> | undefined;
    if (!set) return false;
    const questions = (set.questions ?? []).filter(({ question }) => question.trim());
    if (questions.length === 0) {
      await deleteSmartAnswersSet(uid, setId);
      return true;
    }
    const fields: UpdateData<SetFields> = { questions };
    if (!set.title?.trim()) {
      const { size } = await getDocs(collectionOf(uid, SmartAnswersCollection.SETS));
      fields.title = t(k.aiFeatues_smartAnswers_settings_detail_default_title, size);
    }
    await updateSmartAnswersSetDocument(uid, setId, fields);
    return false;
  } catch (error) {
    const context = { setId, userId: uid, error };
    appLogger.error('Error cleaning up empty questions of smart answers set', context);
    throw error;
  }
}
