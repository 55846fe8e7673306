import { localizePhoneNumber } from '../numbers/phoneNumbers';
import { type ContactDisplayName, formatPersonName, getContactDisplayName } from './contactNames';
import type { ContactRecord } from './contactRecord';

/** What a call partner is called: the colleague, else the contact, else the number. */
export function displayTitleFor(
  number: string | null | undefined,
  contact: ContactRecord | null | undefined,
  webuser: { firstName: string; lastName: string } | null | undefined,
  region: string,
): ContactDisplayName {
  if (webuser) return { title: formatPersonName(webuser.firstName, webuser.lastName), subTitle: '' };
  if (contact) return getContactDisplayName(contact);
  return { title: number ? localizePhoneNumber(number, region) : '', subTitle: '' };
}
