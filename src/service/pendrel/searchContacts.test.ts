/*
 * Searches three invented contacts and compares the highlights as plain text, with each hit in
 * square brackets. The expected strings stand in the order of the results, so the ranking is
 * checked as well.
 */
import { expect, test } from 'vitest';
import type { DorixContact } from '@/renderer/data';
import { describeNumber } from '../demo/contacts';
import { searchContacts } from './searchContacts';

const create = (id: string, firstName: string, lastName: string, organization: string, e164: string) => ({
  id,
  source: 'HUBSPOT',
  firstName,
  lastName,
  organization,
  phoneNumbers: [describeNumber(e164, 'DE', 'WORK')],
});
const CONTACTS: DorixContact[] = [
  create('1', 'Jörg', 'Hannemann', 'Anton Vogel Ladenbau', '+492214710001'),
  create('2', 'Anna', 'Böhm', 'Museum am Deich', '+493023125002'),
  create('3', 'Ann', 'Webb', 'Vogel Architekten', '+441614960003'),
];

// For "ann" both contacts score 4 and keep their order in the list. "+49 30" appears only in the
// E.164 form, so the whole localized number is marked.
test.each([
  ['ann', ['[Ann]a Böhm', '[Ann] Webb']],
  ['bohm museum', ['Anna [Böhm]', '[Museum] am Deich']],
  ['vogel w', ['Ann [W]ebb', '[Vogel] Architekten']],
  ['0221 471', ['[0221471]0001']],
  ['+44 161', ['+[44161] 496 0003']],
  ['+49 30', ['[03023125002]']],
  ['nobody', []],
])('a search for "%s" marks what it found', (query, expected) => {
  const highlights = searchContacts(CONTACTS, query).flatMap((result) => result.highlights);
  const shown = highlights.map(({ texts }) =>
    texts.map(({ value, type }) => (type === 'hit' ? `[${value}]` : value)).join(''),
  );
  expect(shown).toEqual(expected);
});
