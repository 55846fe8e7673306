/*
 * Turns the loaded contacts into the list to choose from, leaving out nameless ones and favourites
 * and sorting the rest by a lower-case name key.
 */
import type { ContactRecord } from '@/renderer/core/crm/contactRecord';

const hasContactName = ({ name, firstName, lastName, organization }: ContactRecord): boolean =>
  !!(name || firstName || lastName || organization);

/**
 * Trimming turns two missing name parts into an empty string, so that name and then organization
 * can step in; firstName "Ada" alone gives "ada".
 */
const contactSortKey = ({ name, firstName, lastName, organization }: ContactRecord): string => {
  const person = `${firstName ?? ''} ${lastName ?? ''}`.trim();
  return (person || name || organization || '').toLowerCase();
};

/** The named contacts that aren't listed as favourites already. */
export function sortScopeContacts(
  contacts: readonly ContactRecord[],
  favorites: readonly { contactId: string }[],
): ContactRecord[] {
  const favoriteIds = new Set(favorites.map(({ contactId }) => contactId));
  const { compare } = new Intl.Collator();
  // The filter makes a new array, so the sort leaves the caller's list as it was, and each key is
  // built once instead of at every comparison.
  return contacts
    .filter((contact) => hasContactName(contact) && !favoriteIds.has(contact.id))
    .map((contact) => ({ contact, key: contactSortKey(contact) }))
    .sort((a, b) => compare(a.key, b.key))
    .map(({ contact }) => contact);
}
