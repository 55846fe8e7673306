/*
 * Turns contacts and favourites into one flat array of rows, so that a list can render dividers,
 * people and the closing spacer from a single sequence. Browsing sorts the contacts and groups
 * them by first character, while search rows keep the order they are given. Both paths end in the
 * same spacer step, which leaves an empty result empty.
 */
import { k, t } from '@/i18n';
import { getContactDisplayName } from '@/renderer/core/crm/contactNames';
import type { ContactRecord } from '@/renderer/core/crm/contactRecord';
import type { ContactSortOrder } from '@/renderer/data';
import type { Favorite } from '@/renderer/store';

/** The `char` of the divider above the favourites. */
export const FAVORITES_CHAR = 'favorite';

/**
 * `key` has to be unique within a list, hence the prefix for each type: a contact and a favourite
 * may carry the same id. `isFocusable` is true for the rows that stand for a person.
 */
export type ContactListRow = { key: string; isFocusable: boolean } & (
  | { type: 'Divider'; char: string }
  | { type: 'Contact'; contact: ContactRecord }
  | { type: 'Favorites'; favorite: Favorite }
  | { type: 'Spacer' }
);

/**
 * The key takes the id of the contact below and not the character, because a character can head
 * more than one section: where "Ä" sorts with "A", Adam, Änne, Anton give A, Ä, A.
 */
const dividerRow = (char: string, nextId = ''): ContactListRow => ({
  type: 'Divider',
  key: `divider ${nextId}`,
  isFocusable: false,
  char,
});

const contactRow = (contact: ContactRecord): ContactListRow => ({
  type: 'Contact',
  key: `contact ${contact.id}`,
  isFocusable: true,
  contact,
});

const favoriteListRow = (favorite: Favorite): ContactListRow => ({
  type: 'Favorites',
  key: `favorite ${favorite.id}`,
  isFocusable: true,
  favorite,
});

/**
 * An empty array comes back without a spacer, so callers can still tell "no rows" by the length.
 */
const withSpacer = (rows: ContactListRow[]): ContactListRow[] =>
  rows.length > 0 ? [...rows, { type: 'Spacer', key: 'spacer', isFocusable: false }] : rows;

/**
 * Uses `||` so that an empty name falls through as well as a missing one: a contact with only the
 * organization "Café Ahoi" sorts under C. Any order but LAST_NAME, also an undefined one, goes by
 * first name.
 */
const contactSortKey = (contact: ContactRecord, field?: ContactSortOrder): string =>
  (field === 'LAST_NAME' ? contact.lastName : contact.firstName) ||
  getContactDisplayName(contact).title ||
  t(k.global_text_contactUnknown);

/** The favourites in the order given, then the contacts sorted, with a divider before each new first character. */
export function buildContactListRows(
  contacts: readonly ContactRecord[],
  favorites: readonly Favorite[],
  field?: ContactSortOrder,
): ContactListRow[] {
  const rows = favorites.length > 0 ? [dividerRow(FAVORITES_CHAR), ...favorites.map(favoriteListRow)] : [];
  // `compare` is bound to its collator, so it can be taken out and called alone.
  const { compare } = new Intl.Collator();
  // Each sort key is worked out once, before sorting, and reused for the dividers. `map` makes a
  // new array, so the caller's contacts keep their order.
  const sorted = contacts
    .map((contact) => ({ contact, sortKey: contactSortKey(contact, field) }))
    .sort((a, b) => compare(a.sortKey, b.sortKey));
  let section: string | undefined;
  for (const { contact, sortKey } of sorted) {
    // Destructuring takes a whole code point, so a character made of a surrogate pair is not cut
    // in half.
    const [first = ''] = sortKey;
    const char = first.toUpperCase();
    if (char !== section) rows.push(dividerRow(char, contact.id));
    section = char;
    rows.push(contactRow(contact));
  }
  return withSpacer(rows);
}

export const buildContactSearchRows = (contacts: readonly ContactRecord[]): ContactListRow[] =>
  withSpacer(contacts.map(contactRow));
