/*
 * Builds the flat row sequence of a contact list from favourites and contacts, leaving the sorting
 * and the sort key to the shared contact list helpers. The loop relies on the entries arriving
 * sorted, since it compares each first character only with the one before. Search rows skip
 * sorting and dividers and share just the row builders and the spacer.
 */
import { contactSortKey, sortContactListEntries } from '@/renderer/core/crm/contactList';
import type { ContactRecord } from '@/renderer/core/crm/contactRecord';
import type { ContactSortOrder } from '@/renderer/data';
import type { Favorite } from '@/renderer/store';

/** The `char` of the divider above the favourites. */
export const FAVORITES_CHAR = 'favorite';

/**
 * The `type` tells which payload a row carries; a spacer has none beyond the common fields.
 */
export type ContactListRow = { key: string; isFocusable: boolean } & (
  | { type: 'Divider'; char: string }
  | { type: 'Contact'; contact: ContactRecord }
  | { type: 'Favorites'; favorite: Favorite }
  | { type: 'Spacer' }
);

/**
 * Above the favourites `nextId` is left out, so that divider has a key no contact's divider shares
 * as long as contact ids are not empty.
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

const favoriteRow = (favorite: Favorite): ContactListRow => ({
  type: 'Favorites',
  key: `favorite ${favorite.id}`,
  isFocusable: true,
  favorite,
});

/**
 * Adds the spacer to a copy, and only if there is something to put it under.
 */
const withSpacer = (rows: ContactListRow[]): ContactListRow[] =>
  rows.length > 0 ? [...rows, { type: 'Spacer', key: 'spacer', isFocusable: false }] : rows;

/** The favourites in the order given, then the contacts sorted, with a divider before each new first character. */
export function buildContactListRows(
  contacts: readonly ContactRecord[],
  favorites: readonly Favorite[],
  field?: ContactSortOrder,
): ContactListRow[] {
  const rows = favorites.length > 0 ? [dividerRow(FAVORITES_CHAR), ...favorites.map(favoriteRow)] : [];
  let section: string | undefined;
  // The same `field` must go to the sorting and to `contactSortKey`; with different ones the
  // dividers would not follow the order of the rows.
  for (const entry of sortContactListEntries(contacts, false, field)) {
    const [first = ''] = contactSortKey(entry, field);
    // Upper case puts "ida" and "Ingo" under one I.
    const char = first.toUpperCase();
    if (char !== section) rows.push(dividerRow(char, entry.id));
    section = char;
    // The row carries the original contact, not the entry made for sorting.
    rows.push(contactRow(entry.originalContact));
  }
  return withSpacer(rows);
}

export const buildContactSearchRows = (contacts: readonly ContactRecord[]): ContactListRow[] =>
  withSpacer(contacts.map(contactRow));
