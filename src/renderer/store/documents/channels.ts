/*
 * Reads a channel's document and changes one webuser's entry in its map of sender numbers. A
 * document that fails its schema is logged and treated like a missing one, whereas database errors
 * reject in both functions.
 */
import { loadDatabase } from '@/renderer/core/cloud';
import { schemaLogger } from '@/renderer/core/logging';
import { removePlusPrefix, toE164 } from '@/renderer/core/numbers/phoneNumbers';
import { documentPaths } from '@/renderer/core/paths';
import { type ChannelDocument, ChannelDocumentSchema } from '@/renderer/data';

/** One read; null for a missing or invalid channel. */
export async function getChannel(
  accountId: string,
  channelId: string,
): Promise<(ChannelDocument & { id: string }) | null> {
  const { doc, getDatabase, getDoc } = await loadDatabase();
  const snapshot = await getDoc(doc(getDatabase(), documentPaths.channel(accountId, channelId)));
  if (!snapshot.exists()) return null;
  const { data, error } = ChannelDocumentSchema.safeParse(snapshot.data());
  if (data) return { ...data, id: channelId };
  schemaLogger.warn(`Channel ${channelId} has invalid format.`, error);
  return null;
}

/** The number that this webuser's calls from the channel show. */
export async function setChannelSenderNumber(
  accountId: string,
  channelId: string,
  webuserId: string,
  number: string,
  region: string,
): Promise<void> {
  const { doc, FieldPath, getDatabase, updateDoc } = await loadDatabase();
  // FieldPath takes the webuser's id as one literal key, so a dot in it wouldn't be read as a
  // further level, and the entries of other webusers stay. The number is brought into E.164 form
  // first, for which a national number needs the region, and then stored without its plus sign.
  await updateDoc(
    doc(getDatabase(), documentPaths.channel(accountId, channelId)),
    new FieldPath('senderNumbers', webuserId),
    removePlusPrefix(toE164(number, region)),
  );
}
