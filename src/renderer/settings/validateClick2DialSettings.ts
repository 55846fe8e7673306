/*
 * Checks a sender choice against the phones and channels passed in: the channel is resolved first,
 * then the sender, and the result is the same settings object or null, never a repaired copy.
 */
import { normalizeStoredPhoneNumber } from '@/renderer/core/numbers/phoneNumbers';
import { PERSONAL_CHANNEL_ROUTE_ID } from '@/renderer/core/paths';
import { type Channel, type Click2DialSettings, isPersonalChannel, type Phone } from '@/renderer/store';

/** The remembered sender of Click2Dial calls, as long as its channel and its phone or number still exist. */
export function validateClick2DialSettings(
  phones: readonly Phone[],
  channels: readonly Channel[],
  settings: Click2DialSettings | null,
): Click2DialSettings | null {
  if (!settings) return null;
  // The personal route ID is an alias that no channel ID has to match, so it resolves to the first
  // personal channel.
  const channel = channels.find((each) =>
    settings.channelId === PERSONAL_CHANNEL_ROUTE_ID
      ? isPersonalChannel(each)
      : each.id === settings.channelId,
  );
  if (!channel) return null;
  return isSenderKnown(settings, channel, phones, channels) ? settings : null;
}

function isSenderKnown(
  settings: Click2DialSettings,
  channel: Channel,
  phones: readonly Phone[],
  channels: readonly Channel[],
): boolean {
  if ('phoneId' in settings) {
    const { phoneId } = settings;
    // A `phoneId` with a leading plus is itself a number, and may belong to a channel other than
    // the selected one.
    return phoneId.startsWith('+')
      ? channels.some(({ phoneNumbers }) => phoneNumbers.includes(phoneId))
      : phones.some(({ id }) => id === phoneId);
  }
  const { phoneNumber } = settings;
  if (phoneNumber === 'anonymous' || phoneNumber === 'suppressed') return true;
  // `includes` needs identical strings, so sender numbers are normalized first; `phoneNumber` is
  // compared as it stands.
  const senderNumbers = Object.values(channel.senderNumbers ?? {}).map(normalizeStoredPhoneNumber);
  return [...channel.phoneNumbers, ...senderNumbers].includes(phoneNumber);
}
