/*
 * Checks the order and grouping of the list rows by flattening them into one string: a divider
 * gives its character, a contact its id without the prefix, and other rows their type.
 */
import { expect, test } from 'vitest';
import { toContact } from '@/renderer/core/crm/toContact';
import type { DorixContact } from '@/renderer/data';
import { buildContactListRows } from './buildContactListRows';

/**
 * The mix covers the edge cases: a contact with only an organization, an umlaut, and a lower-case
 * name that must share its section with an upper-case one.
 */
const CONTACTS = [
  { id: 'ida', firstName: 'Ida', lastName: 'Berg' },
  { id: 'cafe', organization: 'Café Ahoi' },
  { id: 'aenne', firstName: 'änne', lastName: 'Zander' },
  { id: 'ingo', firstName: 'ingo', lastName: 'Zoll' },
].map((fields) => toContact({ source: 'CRM', ...fields } as DorixContact));
/**
 * Ida is also among the contacts, so the first case shows that a favourite stays in the
 * alphabetical part too.
 */
const FAVORITES = [{ id: 'f1', contactId: 'CRM_ida', integrationName: 'CRM' }];

test.each([
  ['FIRST_NAME', CONTACTS, FAVORITES, 'favorite Favorites Ä aenne C cafe I ida ingo Spacer'],
  ['LAST_NAME', CONTACTS, [], 'B ida C cafe Z aenne ingo Spacer'],
  ['FIRST_NAME', [], [], ''],
] as const)('the rows by %s, case %#', (field, contacts, favorites, expected) => {
  const names = buildContactListRows(contacts, favorites, field).map((row) =>
    row.type === 'Divider'
      ? row.char
      : row.type === 'Contact'
        ? row.contact.id.replace('CRM_', '')
        : row.type,
  );
  expect(names.join(' ')).toBe(expected);
});
