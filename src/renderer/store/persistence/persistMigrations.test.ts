/*
 * Checks the migrations of saved state in two ways. A table runs one migration at a time on a
 * small state and compares the result, also making sure that the input isn't changed. After that
 * all migrations run in a row on states that are empty or hold values of the wrong type, which
 * none of them may choke on or overwrite.
 */
import { expect, test } from 'vitest';
import { persistMigrations, type SavedState } from './persistMigrations';

/**
 * `after` is the result of the migration with that number alone, not of the whole chain. So
 * version 9 clears the sender number '12345' but keeps '123456', while version 12 clears '123456'
 * too. Several rows exist to show what must stay: another ringtone, favourites already in today's
 * shape, or `lastSynced` beside the emptied phones. A new migration needs its row here, as nothing
 * checks that each version has one.
 */
const cases: [name: string, version: number, before: SavedState, after: SavedState][] = [
  [
    'the renamed ringtone',
    1,
    { settings: { currentRingtone: './audio/ringtones/ringtone.mp3', isRingtoneMuted: true } },
    { settings: { currentRingtone: './audio/ringtones/ringtone-new.mp3', isRingtoneMuted: true } },
  ],
  ['another ringtone', 1, { settings: { currentRingtone: 'r2' } }, { settings: { currentRingtone: 'r2' } }],
  ['a bare list of favourites', 2, { favorites: [{ id: 1 }] }, { favorites: { favorites: [{ id: 1 }] } }],
  ['favourites of today', 2, { favorites: { favorites: [] } }, { favorites: { favorites: [] } }],
  ['old audio devices', 3, { settings: { devices: [1], a: 1 } }, { settings: { devices: [], a: 1 } }],
  [
    'providers without registrars',
    4,
    { settings: { devices: [1] }, providers: { providers: [{ id: 'x' }] } },
    {
      settings: { devices: [] },
      providers: { providers: [{ id: 'x', registrars: { options: [], prefilled: true } }] },
    },
  ],
  [
    'old phones',
    5,
    { phones: { activePhoneId: 'p', phones: [1], other: 1 } },
    { phones: { activePhoneId: 'p', phones: [] } },
  ],
  ['recording both sides', 6, { settings: {} }, { settings: { recordRemote: true } }],
  [
    'devices that become preferred ones',
    7,
    { settings: { inputDevice: { id: 'mic' }, devices: [{ id: 'mic' }] } },
    {
      settings: {
        preferredInputDevice: { id: 'mic' },
        preferredOutputDevice: null,
        preferredAdditionalOutputDevice: null,
        devices: [{ id: 'mic' }],
        knownDevices: [{ id: 'mic' }],
        recordRemote: true,
        inputDevice: null,
        outputDevice: null,
        additionalOutputDevice: null,
      },
    },
  ],
  ['a renamed root key', 8, { phoneNumbersToPreferredPhone: { a: 1 } }, { preferredPhones: { a: 1 } }],
  [
    'a sender number of five characters',
    9,
    { account: { customSenderNumber: '12345' } },
    { account: { customSenderNumber: null } },
  ],
  [
    'a sender number of six characters',
    9,
    { account: { customSenderNumber: '123456' } },
    { account: { customSenderNumber: '123456' } },
  ],
  [
    'an empty sender number',
    9,
    { account: { customSenderNumber: '' } },
    { account: { customSenderNumber: '' } },
  ],
  [
    'call windows',
    10,
    { settings: { callWindowBehaviorIncoming: { focusWindow: false, openCallLogging: true } } },
    {
      settings: {
        callWindowBehaviorIncoming: { focusWindow: true, openCallLogging: true },
        callWindowBehaviorOutgoing: { focusWindow: false },
      },
    },
  ],
  [
    'a headset of the old settings',
    11,
    { settings: { preferredOutputDevice: { hidDevice: 'Headset' }, isHeadsetManagerEnabled: false } },
    {
      settings: { preferredOutputDevice: { hidDevice: 'Headset' }, isHeadsetManagerEnabled: false },
      hidDevices: { selectedDeviceName: 'Headset', isHidEnabled: false },
    },
  ],
  ['no settings at all', 11, {}, { hidDevices: { selectedDeviceName: null, isHidEnabled: true } }],
  [
    'phones and sender number once more',
    12,
    { account: { customSenderNumber: '123456', a: 1 }, phones: { phones: [1], lastSynced: 5 } },
    { account: { customSenderNumber: null, a: 1 }, phones: { phones: [], lastSynced: 5 } },
  ],
];

// The version is part of the title because it is the key of the migration under test.
test.each(cases)('%s (version %i)', (_name, version, before, after) => {
  // Adds a root key that the migrations have no part in, to prove that they carry over what they
  // don't know.
  const kept = { ...before, other: 'kept' };
  // A deep copy is needed: a shallow one would share the nested objects and change along with
  // them, hiding the very mutation that the last check looks for.
  const input = structuredClone(kept);
  // `toEqual` ignores keys that are undefined, so a migration may either drop a key or set it to
  // undefined. A version without a migration fails the test, as there is nothing to call.
  expect(persistMigrations[version]!(kept)).toEqual({ ...after, other: 'kept' });
  // The saved state has to stay as it was, nested values included.
  expect(kept).toEqual(input);
});

// The second state has a string, a number, null, an array and a zero where the migrations expect
// objects, so reading or spreading them carelessly would throw or change them.
test.each([
  ['an empty state', {}],
  ['a state of unexpected values', { settings: 'x', favorites: 1, providers: null, phones: [], account: 0 }],
])('no migration fails on %s', (_name, state: SavedState) => {
  // Keys that are whole numbers are listed in ascending order, so the migrations run by version,
  // with 2 before 10, each on the result of the one before.
  const migrated = Object.values(persistMigrations).reduce((saved, migration) => migration(saved), state);
  // `toMatchObject` allows additional keys, which is needed because version 11 adds `hidDevices`
  // even to an empty state. The odd values themselves must come through unchanged.
  expect(migrated).toMatchObject(state);
});
