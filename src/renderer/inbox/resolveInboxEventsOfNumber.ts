/*
 * Sets `unresolved` to false on the matching events of one channel, which it queries once.
 */
import { loadDatabase } from '@/renderer/core/cloud';
import { collectionPaths } from '@/renderer/core/paths';

/** Marks every open call with this number done; the number as stored, without "+". */
export async function resolveInboxEventsOfNumber(
  accountId: string,
  channelId: string,
  number: string,
): Promise<void> {
  const { collection, getDatabase, getDocs, query, updateDoc, where } = await loadDatabase();
  const { docs } = await getDocs(
    query(
      collection(getDatabase(), collectionPaths.inboxEvents(accountId, channelId)),
      where('call.remotePhoneNumber', '==', number),
      where('unresolved', '==', true),
    ),
  );
  // One write after another: if one fails, the promise rejects, the events before it stay done and
  // those after it stay open.
  for (const event of docs) await updateDoc(event.ref, { unresolved: false });
}
