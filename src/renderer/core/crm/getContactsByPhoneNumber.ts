import { DorixClient } from '@/renderer/data';
import type { PhoneNumberEntry } from '../numbers/phoneNumbers';
import type { ContactRecord } from './contactRecord';
import { readContacts } from './toContact';

/** The contacts that the connected CRMs hold for a number, the highest priority first. */
export async function getContactsByPhoneNumber(
  { e164 }: Pick<PhoneNumberEntry, 'e164'>,
  options: { signal?: AbortSignal } = {},
): Promise<ContactRecord[] | null> {
  if (!e164) return null;
  const { data } = await DorixClient.Contacts.listByPhoneNumber({ phoneNumber: e164 }, options);
  return readContacts(data).sort((a, b) => (b.priority ?? 1) - (a.priority ?? 1));
}
