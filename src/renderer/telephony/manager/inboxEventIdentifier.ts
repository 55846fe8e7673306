/*
 * Works out under which account, channel and document a call is filed, with the session id as the
 * document id. The answer depends on the order of the channel list, since the first match wins.
 */
import { normalizeStoredPhoneNumber, toE164 } from '@/renderer/core/numbers/phoneNumbers';
import { type Channel, isPersonalChannel } from '@/renderer/store';
import type { CallEvent, CallUser } from '../contracts';
import type { CallEventIdentifier } from '../vocabulary';

/** Finds the channel that a call belongs to: the one it is meant for, else the one of the user's own number. */
export function getInboxEventIdentifier(
  { sessionId, onPhoneNumber, targetChannelId, direction }: CallEvent,
  channels: Channel[],
  user: CallUser,
): CallEventIdentifier {
  const ownNumber = toE164(normalizeStoredPhoneNumber(onPhoneNumber), user.getPhoneNumberRegion());
  const own = channels.find(
    ({ phoneNumbers, directDial }) => phoneNumbers.includes(ownNumber) || directDial === onPhoneNumber,
  );
  // A target id that matches no channel falls through to the own channel, then to the first
  // personal one.
  const channel =
    channels.find(({ id }) => id === targetChannelId) ?? own ?? channels.find(isPersonalChannel);
  if (!channel) throw new Error('Channel not found');
  const identifier = { accountId: user.masterSipId, channelId: channel.id, docId: sessionId };
  // With target channel B and the dialled number in channel A, channelId is B and
  // originalIncomingChannelId is A.
  return direction === 'INCOMING'
    ? { ...identifier, originalIncomingChannelId: own?.id, isUserInOriginalIncomingChannel: !!own }
    : identifier;
}
