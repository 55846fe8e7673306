/*
 * Turns contact records into list entries and sorts them by first or last name. The sort order is
 * shared by the whole module: it is set once for the user and read as the default whenever a
 * caller names no field. Setting it doesn't reorder lists that are already sorted.
 */
import { k, t } from '@/i18n';
import type { ContactSortOrder } from '@/renderer/data';
import { getContactDisplayName } from './contactNames';
import type { ContactRecord } from './contactRecord';

/** A contact as lists hold it. */
export type ContactListEntry = Pick<
  ContactRecord,
  'id' | 'avatarUrl' | 'organization' | 'firstName' | 'lastName'
> & {
  name: string;
  /**
   * The whole record, for what the entry itself doesn't carry.
   */
  originalContact: ContactRecord;
  isFavorite: boolean;
};

let contactSortOrder: ContactSortOrder | undefined;

/** The signed-in user's setting, the default of every list. */
export function setContactSortOrder(field: ContactSortOrder | undefined): void {
  contactSortOrder = field;
}

export const toContactListEntry = (contact: ContactRecord, isFavorite: boolean): ContactListEntry => ({
  id: contact.id,
  avatarUrl: contact.avatarUrl,
  name: getContactDisplayName(contact).title || t(k.global_text_contactUnknown),
  organization: contact.organization,
  firstName: contact.firstName,
  lastName: contact.lastName,
  originalContact: contact,
  isFavorite,
});

/**
 * Without a setting the first name counts. An empty name part falls back to the display name, so a
 * contact with only an organization still gets a key if its title shows one.
 */
export const contactSortKey = (
  { firstName, lastName, name }: ContactListEntry,
  field = contactSortOrder,
): string => (field === 'LAST_NAME' ? lastName : firstName) || name;

export function sortContactListEntries(
  contacts: readonly ContactRecord[],
  isFavorite: boolean,
  field = contactSortOrder,
): ContactListEntry[] {
  // One collator serves the whole sort; its compare function is bound and works detached. Sorting
  // touches the mapped copy, not the caller's array.
  const { compare } = new Intl.Collator();
  return contacts
    .map((contact) => toContactListEntry(contact, isFavorite))
    .sort((a, b) => compare(contactSortKey(a, field), contactSortKey(b, field)));
}
