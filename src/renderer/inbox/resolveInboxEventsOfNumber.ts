import { loadDatabase } from '@/renderer/core/cloud';
import { AccountCollection, ChannelCollection, RootCollection } from '@/renderer/data';

/** Marks every open call with this number done; the number as stored, without "+". */
export async function resolveInboxEventsOfNumber(
  accountId: string,
  channelId: string,
  number: string,
): Promise<void> {
  const { collection, getDatabase, getDocs, query, updateDoc, where } = await loadDatabase();
  const path = `${RootCollection.ACCOUNTS}/${accountId}/${AccountCollection.CHANNELS}/${channelId}/${ChannelCollection.INBOX_EVENTS}`;
  const { docs } = await getDocs(
    query(
      collection(getDatabase(), path),
      where('call.remotePhoneNumber', '==', number),
      where('unresolved', '==', true),
    ),
  );
  for (const event of docs) await updateDoc(event.ref, { unresolved: false });
}
