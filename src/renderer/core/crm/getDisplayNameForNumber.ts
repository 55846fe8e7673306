import { localizePhoneNumber } from '../numbers/phoneNumbers';
import { getContactDisplayName } from './contactNames';
import type { ContactRecord } from './contactRecord';

/** The contact's name, when the number is really one of theirs. */
export function getDisplayNameForNumber(
  e164: string,
  contact: ContactRecord | null | undefined,
  region: string,
): string {
  const isTheirs = contact?.phoneNumbers.some((number) => number.e164 === e164);
  return (isTheirs && getContactDisplayName(contact!).title) || localizePhoneNumber(e164, region);
}
