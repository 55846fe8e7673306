import { presenceApi } from '@/renderer/core/api';
import { loadDatabase } from '@/renderer/core/cloud';
import { appLogger, schemaLogger } from '@/renderer/core/logging';
import { removePlusPrefix, toE164 } from '@/renderer/core/numbers/phoneNumbers';
import { documentPaths } from '@/renderer/core/paths';
import { type ChannelDocument, ChannelDocumentSchema } from '@/renderer/data';
import type { AppDispatch } from '../rootReducer';
import { setChannelSettingsDialedIn } from '../slices/accountSlice';
import { updateUser } from './users';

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
  await updateDoc(
    doc(getDatabase(), documentPaths.channel(accountId, channelId)),
    new FieldPath('senderNumbers', webuserId),
    removePlusPrefix(toE164(number, region)),
  );
}

/** Shows the new state at once and takes it back when the service refuses. */
export async function setChannelDialIn(
  dispatch: AppDispatch,
  webuserId: string,
  channelId: string,
  isDialedIn: boolean,
): Promise<void> {
  const dialedIn = !isDialedIn;
  appLogger.log(`Toggling dialed in for channel ${channelId} to ${dialedIn}`);
  dispatch(setChannelSettingsDialedIn({ channelId, dialedIn }));
  try {
    await presenceApi.setLoggedInStatus(webuserId, channelId, dialedIn);
  } catch (error) {
    dispatch(setChannelSettingsDialedIn({ channelId, dialedIn: isDialedIn }));
    appLogger.error('Could not dial in/out of channel', error);
  }
}

/** Whoever dials in is no longer to be left alone; when that can't be said, nothing changes. */
export async function toggleChannelDialIn(
  isDialedIn: boolean,
  dispatch: AppDispatch,
  channelId: string,
  uid: string,
  webuserId: string,
): Promise<void> {
  if (!isDialedIn) await updateUser(uid, { isDnd: false });
  await setChannelDialIn(dispatch, webuserId, channelId, isDialedIn);
}
