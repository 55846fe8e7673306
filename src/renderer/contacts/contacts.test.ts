/*
 * Checks the rules for numbers, names, contact ids, favoured phone numbers, AI quotas and web
 * addresses, mostly as tables of input and expected output. The functions are called directly,
 * without rendering or network. The one state that the tests share is the contact name format,
 * which is reset after each of them.
 */
import { afterEach, expect, test } from 'vitest';
import {
  buildContactDisplayName,
  setContactNameFormat,
  splitNameForInitials,
} from '@/renderer/core/crm/contactNames';
import { pickContactPhoneNumber } from '@/renderer/core/crm/contactPhoneNumbers';
import { type ContactRecord, splitContactId } from '@/renderer/core/crm/contactRecord';
import { toContact } from '@/renderer/core/crm/toContact';
import {
  createPhoneNumberEntry,
  isDialableInput,
  localizePhoneNumber,
  normalizeRemoteNumber,
  normalizeStoredPhoneNumber,
  removePlusPrefix,
  sanitizeDialInput,
  toE164,
} from '@/renderer/core/numbers/phoneNumbers';
import type { DorixContact, PlanDocument } from '@/renderer/data';
import { canUseCallBoosts, isCallBoostsQuotaExhausted } from './callBoosts';
import { isHttpsUrl, isValidUrl } from './webAddresses';

// The name format outlives a test. Without the reset, the last-name-first order set for one row
// would still hold when the next row expects the default order.
afterEach(() => setContactNameFormat(undefined));

// Only an unbroken international number gains the "+". A leading 0, a blank inside or a length of
// just five digits leaves the text as it is.
test.each([
  ['493012345678', '+493012345678'],
  ['03012345678', '03012345678'],
  ['4930 12345678', '4930 12345678'],
  ['12345', '12345'],
  ['Suppressed', 'Suppressed'],
  ['', ''],
])('the stored number %j reads %j', (stored, expected) => {
  expect(normalizeStoredPhoneNumber(stored)).toBe(expected);
  // The remote side differs in one case: an empty number reads "suppressed" instead of staying
  // empty.
  expect(normalizeRemoteNumber(stored)).toBe(expected || 'suppressed');
});

// A number of the own country loses its country code, a foreign one keeps it. Words with a meaning
// are translated, and other text passes unchanged.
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
  // The region may be given in small letters here, while the calls below use capitals.
  expect(removePlusPrefix(toE164('030 12345678', 'de'))).toBe('493012345678');
  // A short number stays without a country code and is marked as a direct dial.
  expect(createPhoneNumberEntry('12345', 'DE')).toMatchObject({ e164: '12345', type: 'DIRECT_DIAL' });
  expect(createPhoneNumberEntry('030 12345678', 'DE')).toMatchObject({
    e164: '+493012345678',
    type: 'STANDARD',
  });
});

// The full name wins in the default order, but the other order is built from the parts, so "Dr.
// Ada King" becomes "King, Ada" without the title. With no name at all, the organization comes
// before the email.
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

// The last word is the last name and all before it the first. A single word leaves the second part
// empty, and an empty name gives "?".
test.each([
  ['Ada Maria King', ['Ada Maria', 'King']],
  ['Özlem Übel', ['Özlem', 'Übel']],
  ['Ada', ['Ada', '']],
  ['', ['?', '']],
])('the initials of %j come from %j', (name, parts) => {
  expect(splitNameForInitials(name, 'contact')).toEqual(parts);
});

// The first row holds invisible direction marks and a no-break space, as pasted text may. The last
// has 21 digits: too long to count as a number, yet it is not cut.
test.each([
  ['\u202d+49\u00a0(40) 669-691 00\u202c', true, '+494066969100'],
  ['*21*24#', false, '*21*24#'],
  ['030/123.45', true, '03012345'],
  ['Ann 24', false, 'Ann24'],
  ['123456789012345678901', false, '123456789012345678901'],
])('the typed text %j: a number? %j, dialled as %j', (text, isNumber, dialled) => {
  // The marks are taken out for this check only; `sanitizeDialInput` gets the raw text and has to
  // drop them itself.
  expect(isDialableInput(text.replaceAll(/[\u202c\u202d]/g, ''))).toBe(isNumber);
  expect(sanitizeDialInput(text)).toBe(dialled);
});

test('a contact belongs to the integration with the longest fitting name', () => {
  const integrations = [{ name: 'ZOHO' }, { name: 'ZOHO_DESK' }];
  // Both names fit this id. With the shorter one it would be split into "ZOHO" and "DESK_7".
  expect(splitContactId(integrations, 'ZOHO_DESK_7')).toEqual(['ZOHO_DESK', '7']);
  // The prefix is taken off once, so an id that itself begins with the name stays whole.
  expect(splitContactId(integrations, 'ZOHO_ZOHO_7')).toEqual(['ZOHO', 'ZOHO_7']);
  expect(splitContactId(integrations, 'HUBSPOT_7')).toEqual([null, null]);
});

const phoneNumber = (e164: string, type = 'STANDARD') => ({ e164, type, localized: e164, label: 'MOBILE' });
const contactOf = (fields: object) =>
  toContact({ id: '7', source: 'HUBSPOT', phoneNumbers: [], ...fields } as unknown as DorixContact);

test('a colleague is called on the direct dial, a contact on the number used last', () => {
  const phoneNumbers = [
    phoneNumber('+493012345678'),
    phoneNumber('24', 'DIRECT_DIAL'),
    phoneNumber('+49171'),
  ];
  // Both picks get the same last used number, +49171. The colleague's direct dial 24 wins over it.
  const pick = (isTeam: boolean) =>
    pickContactPhoneNumber(contactOf({ phoneNumbers, isTeam }), 'DE', '+49171');
  expect([pick(true).e164, pick(false).e164]).toEqual(['24', '+49171']);
  // Without any number the result is still an entry, with an empty `e164`, and not undefined.
  expect(pickContactPhoneNumber(contactOf({}), 'DE')).toMatchObject({ e164: '', label: 'Unknown' });
});

test('a contact that breaks the agreed form keeps what can be shown', () => {
  // A name that is an object and an unknown type are dropped, and so is the null among the
  // numbers. The number without `localized` shows its `e164` instead.
  const contact = contactOf({
    name: { first: 'Ann' },
    type: 'PERSON',
    phoneNumbers: [null, { e164: '+4930' }],
  });
  // The id gains its source as a prefix: "7" from HUBSPOT becomes "HUBSPOT_7".
  expect(contact).toMatchObject({ id: 'HUBSPOT_7', name: null, type: undefined });
  expect(contact.phoneNumbers).toMatchObject([{ e164: '+4930', localized: '+4930', label: null }]);
  expect(contactOf({ phoneNumbers: 'none' }).phoneNumbers).toEqual([]);
});

// Reaching the limit is enough: 9 of 10 leaves a call, 10 of 10 does not. When switched off, the
// AI is neither usable nor exhausted, so both answers are false.
test.each([
  ['no quota', undefined, 99, true, true, false],
  ['some left', 10, 9, true, true, false],
  ['used up', 10, 10, true, false, true],
  ['used up, but switched off', 10, 10, false, false, false],
])('AI calls with %s', (_case, limit, used, isOn, canUse, isExhausted) => {
  const quotas = limit ? [{ grant: 'CALL_BOOSTS', limit }] : undefined;
  const user = {
    getPlan: () => ({ quotas }) as PlanDocument,
    usedQuotas: { CALL_BOOSTS: used },
    hasCallSummary: isOn,
    hasCallTranscription: false,
  };
  expect([canUseCallBoosts(user), isCallBoostsQuotaExhausted(user)]).toEqual([canUse, isExhausted]);
});

// The two checks differ both ways: a CRM address may lack the scheme or a dot in the host but not
// use http, while a link may use http or ftp but not the bare host "intranet".
test.each([
  ['crm.example', true, true],
  ['http://crm.example/hook', false, true],
  ['https://crm.example:8443/a?b', true, true],
  ['ftp://192.0.2.7', false, true],
  ['https://intranet', true, false],
  ['javascript:alert(1)', false, false],
  ['', false, false],
])('%j: a CRM address? %j, a link? %j', (text, isCrmAddress, isLink) => {
  expect([isHttpsUrl(text), isValidUrl(text)]).toEqual([isCrmAddress, isLink]);
});
