import { afterEach, expect, test } from 'vitest';
import { buildContactDisplayName, setContactNameFormat, splitNameForInitials } from './contactNames';
import type { ContactRecord } from './contactRecord';
import {
  createPhoneNumberEntry,
  localizePhoneNumber,
  normalizeRemoteNumber,
  normalizeStoredPhoneNumber,
  removePlusPrefix,
  toE164,
} from './phoneNumbers';

afterEach(() => setContactNameFormat(undefined));

test.each([
  ['493012345678', '+493012345678'],
  ['03012345678', '03012345678'],
  ['4930 12345678', '4930 12345678'],
  ['12345', '12345'],
  ['Suppressed', 'Suppressed'],
  ['', ''],
])('the stored number %j reads %j', (stored, expected) => {
  expect(normalizeStoredPhoneNumber(stored)).toBe(expected);
  expect(normalizeRemoteNumber(stored)).toBe(expected || 'suppressed');
});

test.each([
  ['+493012345678', '030 12345678'],
  ['+442079460000', '+44 20 7946 0000'],
  ['anonymous', 'Suppressed'],
  ['custom', 'Custom caller ID'],
  ['no number', 'no number'],
])('in Germany %j shows as %j', (number, expected) => {
  expect(localizePhoneNumber(number, 'DE')).toBe(expected);
});

test('numbers are written without "+" and dialled in full', () => {
  expect(removePlusPrefix(toE164('030 12345678', 'de'))).toBe('493012345678');
  expect(createPhoneNumberEntry('12345', 'DE')).toMatchObject({ e164: '12345', type: 'DIRECT_DIAL' });
  expect(createPhoneNumberEntry('030 12345678', 'DE')).toMatchObject({
    e164: '+493012345678',
    type: 'STANDARD',
  });
});

test.each<[Partial<ContactRecord>, string, string]>([
  [
    { name: 'Dr. Ada King', firstName: 'Ada', lastName: 'King', organization: 'Engines' },
    'Dr. Ada King',
    'King, Ada',
  ],
  [{ firstName: 'Ada', lastName: 'King' }, 'Ada King', 'King, Ada'],
  [{ lastName: 'King' }, 'King', 'King'],
  [{ organization: 'Engines', email: 'a@b.test' }, 'Engines', 'Engines'],
  [{ email: 'a@b.test' }, 'a@b.test', 'a@b.test'],
])('%j is called %j, or %j with the last name first', (fields, expected, expectedLastNameFirst) => {
  const contact = { phoneNumbers: [], ...fields } as unknown as ContactRecord;
  expect(buildContactDisplayName(contact)?.title).toBe(expected);
  setContactNameFormat('LAST_NAME_FIRST_NAME');
  expect(buildContactDisplayName(contact)?.title).toBe(expectedLastNameFirst);
});

test.each([
  ['Ada Maria King', ['Ada Maria', 'King']],
  ['Ada', ['Ada', '']],
  ['', ['?', '']],
])('the initials of %j come from %j', (name, parts) => {
  expect(splitNameForInitials(name, 'contact')).toEqual(parts);
});
