/*
 * Builds the list of caller ids a phone can be given and writes the chosen one. Caller ids are
 * compared as plain strings, so getPhoneCallerId first folds hidden numbers into one value. A
 * write strips the text to its bare form, sets it on the PBX, reads it back and stores that result
 * on the user's phone.
 */
import {
  getDeviceCallerId,
  setDeviceCallerId,
  splitExtensionUsername,
} from '@/renderer/core/api/channelsApi';
import { apiLogger } from '@/renderer/core/logging';
import { isAnonymousNumber, removePlusPrefix } from '@/renderer/core/numbers/phoneNumbers';
import {
  anonymousCallerId,
  type Channel,
  isSharedChannel,
  type Phone,
  setPhoneCallerId,
} from '@/renderer/store';

export const CUSTOM_CALLER_ID = 'custom';

export type PhoneCallerIdOption = { value: string; optionalLabel?: string };

export const getPhoneCallerId = (phone: Pick<Phone, 'callerId'> | undefined): string | undefined =>
  isAnonymousNumber(phone?.callerId) ? anonymousCallerId : phone?.callerId;

/** The phone's present caller id if it is none of the others, hidden, custom, then the numbers of all channels. */
export function buildCallerIdOptions(
  channels: readonly Channel[],
  phoneNumberLabels: Record<string, string>,
  phone: Pick<Phone, 'callerId'> | undefined,
): PhoneCallerIdOption[] {
  // A number without a label of its own takes the name of the first shared channel that has it;
  // one found in personal channels alone stays unlabelled.
  const findSharedChannel = (number: string) =>
    channels.find((channel) => isSharedChannel(channel) && channel.phoneNumbers.includes(number));
  const numbers = [...new Set(channels.flatMap(({ phoneNumbers }) => phoneNumbers))].sort();
  const options = [
    { value: anonymousCallerId },
    { value: CUSTOM_CALLER_ID },
    ...numbers.map((value) => ({
      value,
      optionalLabel: phoneNumberLabels[value] ?? findSharedChannel(value)?.getName(),
    })),
  ];
  const present = getPhoneCallerId(phone);
  return present && !options.some(({ value }) => value === present)
    ? [{ value: present }, ...options]
    : options;
}

/**
 * Strips separators and the plus but not letters: "+49 (30) 1234-56" becomes "4930123456".
 */
export const toCallerIdDigits = (text: string): string => removePlusPrefix(text).replace(/[\s*/+().-]/g, '');

/** The phone's document gets what the PBX has made of the caller id, not what was asked for. */
export async function updatePhoneCallerId(userId: string, phone: Phone, callerId: string): Promise<void> {
  const { id: phoneId, username } = phone;
  // Checked before anything is written, so a refused phone leaves both the PBX and the document as
  // they were.
  if (!splitExtensionUsername(username, 'e')) {
    apiLogger.error(`Phone '${phoneId}' for user ${userId} is not an e-Extension: '${username}'`);
    throw new Error('Phone is not an e-Extension');
  }
  const digits = toCallerIdDigits(callerId);
  apiLogger.info('Updating caller id', { phoneId, userId, callerId: digits });
  await setDeviceCallerId(username, digits);
  const stored = removePlusPrefix(await getDeviceCallerId(username));
  await setPhoneCallerId(userId, phoneId, stored);
  apiLogger.info('Successfully updated caller id', { phoneId, userId, callerId: stored });
}
