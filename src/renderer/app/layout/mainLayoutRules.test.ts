/*
 * Checks the pure rules behind three hooks of the layout: which sender number a channel gets,
 * which notice a user sees and which audio device counts as new. The functions are called directly
 * with plain data, so no component is rendered. The tables share base values that pass by
 * themselves, and a row changes only what it is about.
 */
import { expect, test } from 'vitest';
import { chooseSenderNumber } from '@/renderer/channels/settings/useSenderNumberDefaults';
import type { InAppInfoDocument } from '@/renderer/data';
import { chooseInAppInfo, type InAppInfoAudience } from './useInAppInfo';
import { findNewDevice } from './useNewHeadsetPrompt';

const numbers = ['+4940100', '+4940200'];
/**
 * The caller id is not among the numbers above, so a result of +4940300 can only have come from
 * the phone.
 */
const phone = { id: 'p1', callerId: '+4940300' } as Parameters<typeof chooseSenderNumber>[2][number];

// A row holds the name, the expected result and then the arguments of chooseSenderNumber in their
// order. The last two differ from the fourth in a single argument each or in the list of numbers,
// which shows what turns undefined into a number and a number into 'suppressed'.
test.each<[string, string | undefined, ...Parameters<typeof chooseSenderNumber>]>([
  [
    'the number once chosen',
    '+49409',
    { phoneNumbers: numbers },
    { selectedPhoneNumber: '+49409' },
    [],
    true,
  ],
  [
    'the caller id of the chosen phone',
    '+4940300',
    { phoneNumbers: numbers },
    { selectedPhoneId: 'p1' },
    [phone],
    false,
  ],
  ['the first number of a channel with settings', '+4940100', { phoneNumbers: numbers }, {}, [], false],
  ['nothing on the classic PBX', undefined, { phoneNumbers: numbers }, undefined, [], false],
  ['the first number on the zel PBX', '+4940100', { phoneNumbers: numbers }, undefined, [], true],
  ['no number where there is none to show', 'suppressed', { phoneNumbers: [] }, undefined, [], true],
])('a channel without a sender number gets %s', (_name, expected, ...args) => {
  expect(chooseSenderNumber(...args)).toBe(expected);
});

/**
 * Visible by default: enabled, for everyone, and ending at 2000 while the clock below stands at
 * 1000.
 */
const notice = (fields: Partial<InAppInfoDocument>): InAppInfoDocument => ({
  type: 'INFO',
  message: { DE: 'Hallo', EN: 'Hello' },
  enabled: true,
  testAccountOnly: false,
  expires: 2000,
  ...fields,
});
const audience: InAppInfoAudience = {
  isTestAccount: false,
  product: 'pro',
  crms: ['HUBSPOT'],
  registrars: [],
};
/**
 * 1.10.0 is newer than 1.9.9 but sorts before it as text. The rows with versions therefore fail if
 * the parts are not compared as numbers.
 */
const place = { os: 'linux', version: '1.10.0', now: 1000 };

// Two rows pin the limits: toVersion 1.10.0 still includes version 1.10.0, whereas a notice that
// expires at 1000 is already gone at 1000.
test.each<[string, Partial<InAppInfoDocument>, boolean]>([
  ['a plain one', {}, true],
  ['one for this version', { fromVersion: '1.9.0', toVersion: '1.10.0' }, true],
  ['one for a CRM of theirs', { crm: ['ZOHO', 'HUBSPOT'] }, true],
  ['one that is switched off', { enabled: false }, false],
  ['one that has ended', { expires: 1000 }, false],
  ['one for test accounts', { testAccountOnly: true }, false],
  ['one for older versions', { toVersion: '1.9.9' }, false],
  ['one for another system', { os: ['darwin'] }, false],
  ['one for phones of another registrar', { registrars: ['sip.example'] }, false],
])('of the notices, the user sees %s: %j %s', (_name, fields, isShown) => {
  expect(chooseInAppInfo([notice(fields)], audience, place) !== undefined).toBe(isShown);
});

test('the most important notice wins', () => {
  // The winner stands in the middle, so taking the first or the last would fail. The third has no
  // priority and must not get in the way.
  const infos = [notice({ priority: 1 }), notice({ priority: 5, type: 'CRITICAL' }), notice({})];
  expect(chooseInAppInfo(infos, audience, place)?.type).toBe('CRITICAL');
});

test('a headset is new by name and kind, whatever its id', () => {
  const device = (id: string, name: string, isDefault = false) =>
    ({ id, groupId: id, name, type: 'input', default: isDefault }) as const;
  // Built-in is known under id 1 and comes back as 7, which is not new. The default entry that
  // repeats a device under a prefixed name is not reported either, but Jet itself is. With an
  // empty known list nothing is new, as there is nothing to compare with.
  const known = [device('1', 'Built-in')];
  expect(
    findNewDevice([device('7', 'Built-in'), device('default', 'Default - Jet', true)], known),
  ).toBeUndefined();
  expect(findNewDevice([device('7', 'Built-in'), device('8', 'Jet')], known)?.name).toBe('Jet');
  expect(findNewDevice([device('8', 'Jet')], [])).toBeUndefined();
});
