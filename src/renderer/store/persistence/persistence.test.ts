/*
 * Runs real stores against `localStorage` and checks what is written, what a new store restores
 * and how two stores of one user share a key. A restart is played by creating another store for
 * the same user, and a second window by a second store in the same page. Saving is delayed, so a
 * test has to stop the persistor, run fake timers or emit the restart event before it looks at the
 * storage. The tests share the user `anna`, which works because the storage is emptied before
 * each.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { settingsEvents } from '@/renderer/core/platform';
import {
  createPersistor,
  createUserStore,
  loadFavorites,
  setBadgeEnabled,
  setChannelSettingsPhoneId,
  setExtension,
  setInboxViewState,
  setPreferredInputDevice,
  updateHidDevices,
  updateRingtoneMuted,
  updateSelectedDevice,
} from '..';

const favorite = { id: 'f1', contactId: 'HUBSPOT_1', integrationName: 'HUBSPOT' };
/**
 * Writes the stored form by hand: each member becomes a JSON text of its own, and the record of
 * these texts is turned into JSON again.
 */
const saveState = (userId: string, members: Record<string, unknown>) => {
  const texts = Object.entries(members).map(([key, value]) => [key, JSON.stringify(value)]);
  localStorage.setItem(`persist:${userId}`, JSON.stringify(Object.fromEntries(texts)));
};
/**
 * Undoes just the outer layer, so a test must still parse the member it looks at. A user without a
 * saved state gives an empty record.
 */
const readSaved = (userId: string): Record<string, string> =>
  JSON.parse(localStorage.getItem(`persist:${userId}`) ?? '{}');

/**
 * One whole session of a user. Stopping the persistor writes a pending save at once, so callers
 * can read the storage right afterwards without waiting for a timer.
 */
function run(userId: string, use: (store: ReturnType<typeof createUserStore>) => void) {
  const store = createUserStore(userId);
  const stop = createPersistor(store);
  use(store);
  stop();
  return store.getState();
}

beforeEach(() => localStorage.clear());

test('a restart brings back what is saved, and nothing else', () => {
  const before = run('anna', ({ dispatch }) => {
    dispatch(updateRingtoneMuted(true));
    dispatch(loadFavorites([favorite]));
    dispatch(setChannelSettingsPhoneId({ channelId: 'c1', phoneId: 'p1' }));
    dispatch(updateHidDevices([{ productName: 'Headset' } as HIDDevice]));
    dispatch(updateSelectedDevice('Headset'));
    dispatch(
      setExtension({
        id: 'x1',
        username: 'anna',
        password: 'sip-secret',
        sipServer: 'sip.test',
        sipServerWebsocketUrl: 'wss://sip.test',
      }),
    );
  });

  const saved = readSaved('anna');
  // Both lists are sorted because the order of the members doesn't matter, while an extra or a
  // lost one must fail the test.
  expect(Object.keys(saved).sort()).toEqual(
    'settings providers devices phones favorites account accountFeatureFlags hidDevices _persist'
      .split(' ')
      .sort(),
  );
  expect(JSON.parse(saved._persist!)).toEqual({ version: 12, rehydrated: true });
  // Of the account just the channel settings may be stored; the list of channels is left out.
  expect(JSON.parse(saved.account!)).toEqual({ channelSettings: { c1: { selectedPhoneId: 'p1' } } });
  // Looks through the whole storage, not just this user's key, so the SIP password can't slip in
  // under another one.
  expect(JSON.stringify(localStorage)).not.toContain('sip-secret');

  const after = createUserStore('anna').getState();
  expect(after.settings).toEqual(before.settings);
  expect(after.devices.activeDeviceId).toBe(before.devices.activeDeviceId);
  expect(after.favorites.favorites).toEqual([favorite]);
  expect(after.account).toMatchObject({ channels: [], channelSettings: { c1: { selectedPhoneId: 'p1' } } });
  // The device list itself isn't saved, but the chosen name is, so the choice outlives a restart
  // even before the device is listed again.
  expect(after.hidDevices).toEqual({ hidDevices: [], selectedDeviceName: 'Headset', isHidEnabled: true });
  expect(after.extensions.appExtension).toBeNull();

  // The key contains the user id, so another user of the same storage starts with the initial
  // state.
  expect(createUserStore('ben').getState().favorites.favorites).toEqual([]);
});

test('two windows of one user keep what is changed in the other', () => {
  // Both stores are created before either has saved, so neither learns of the other's changes by
  // restoring them.
  const windows = [createUserStore('anna'), createUserStore('anna')] as const;
  const stops = windows.map(createPersistor);
  const [one, other] = windows;
  one.dispatch(updateRingtoneMuted(true));
  one.dispatch(setChannelSettingsPhoneId({ channelId: 'c2', phoneId: 'p2' }));
  stops[0]!();
  other.dispatch(setChannelSettingsPhoneId({ channelId: 'c1', phoneId: 'p1' }));
  other.dispatch(setBadgeEnabled(false));
  // This save must merge with what the first window stored. The ringtone setting hasn't changed
  // here, so the stored true stays, and `c2`, known to the storage alone, is kept beside the new
  // `c1`.
  stops[1]!();
  expect(createUserStore('anna').getState()).toMatchObject({
    settings: { isRingtoneMuted: true, isBadgeEnabled: false },
    account: { channelSettings: { c1: { selectedPhoneId: 'p1' }, c2: { selectedPhoneId: 'p2' } } },
  });
});

test('a choice made in one window is followed by the other, which writes nothing back and goes on showing what it did', () => {
  // Has to come before the stores are used, or their save delay would run on the real clock.
  vi.useFakeTimers();
  const microphone = { id: 'm1', name: 'Headset', type: 'input', groupId: 'g1', default: false } as const;
  const [one, other] = [createUserStore('anna'), createUserStore('anna')] as const;
  const stops = [one, other].map(createPersistor);
  const save = () => {
    vi.runAllTimers();
    // The spy starts after the regular save has been written, so it counts just the writes that
    // following the other window would cause.
    const write = vi.spyOn(Storage.prototype, 'setItem');
    // Browsers send this event to the other windows and not to the one that wrote. Both stores
    // live in one page here, so it is sent by hand and reaches both.
    dispatchEvent(new StorageEvent('storage', { key: 'persist:anna' }));
    // A write back would wait for the save delay too, so the timers run once more before the
    // check.
    vi.runAllTimers();
    expect(write).not.toHaveBeenCalled();
    write.mockRestore();
  };
  one.dispatch(setPreferredInputDevice(microphone));
  one.dispatch(setInboxViewState({ channelId: 'c1', value: 'unresolved' }));
  save();
  // The microphone is taken over, but the inbox view of the first window isn't: each window keeps
  // its own.
  expect(other.getState().settings).toMatchObject({ preferredInputDevice: microphone, inboxViewState: [] });

  const { preferredInputDevice } = one.getState().settings;
  other.dispatch(updateRingtoneMuted(true));
  save();
  expect(one.getState().settings.isRingtoneMuted).toBe(true);
  // `toBe` asks for the same object, not an equal one, since a running call takes a new object for
  // another microphone.
  expect(one.getState().settings.preferredInputDevice).toBe(preferredInputDevice);
  // The other window has saved since then with an empty list of its own. It hadn't changed that
  // list, so the stored entry had to survive.
  expect(createUserStore('anna').getState().settings.inboxViewState).toHaveLength(1);
  for (const stop of stops) stop();
  vi.useRealTimers();
});

test('a field that is new since the last run starts with its initial value', () => {
  // Carries the current version, so no migration runs and the missing field can come from the
  // initial state alone.
  saveState('anna', { settings: { isRingtoneMuted: true }, _persist: { version: 12 } });
  expect(createUserStore('anna').getState().settings).toMatchObject({
    isRingtoneMuted: true,
    isEchoCancellationEnabled: true,
  });
});

test.each([
  ['an older version', 11, []],
  ['a newer version', 13, [{ id: 'p1' }]],
])('a state of %s', (_name, version, phones) => {
  // From 11, step 12 runs and empties the phones. From 13, the loop has no step to run and the
  // list stays. `lastSynced` survives both ways.
  saveState('anna', { phones: { phones: [{ id: 'p1' }], lastSynced: 5 }, _persist: { version } });
  expect(createUserStore('anna').getState().phones).toEqual({ phones, lastFetched: null, lastSynced: 5 });
});

test('an unreadable part costs only itself, and the next save replaces it', () => {
  // `settings` is cut off and can't be parsed; `devices` can be, but gives a string where a record
  // is needed. Both are passed over, and `favorites` between them must still be restored.
  localStorage.setItem(
    'persist:anna',
    JSON.stringify({
      settings: '{"isRingtoneMuted":tr',
      favorites: JSON.stringify({ favorites: [favorite] }),
      devices: '"no record"',
      _persist: '{"version":12}',
    }),
  );
  const state = run('anna', ({ dispatch }) => dispatch(updateRingtoneMuted(true)));
  expect(state.favorites).toEqual({ favorites: [favorite], pendingChanges: [], favoritesViewOpened: true });
  expect(state.devices.activeDeviceId).toEqual(expect.any(String));
  expect(JSON.parse(readSaved('anna').settings!)).toMatchObject({ isRingtoneMuted: true });

  // Now the outer text is broken, so nothing can be restored or merged, and the next save writes
  // the whole state anew.
  localStorage.setItem('persist:anna', 'not even JSON');
  run('anna', ({ dispatch }) => dispatch(setBadgeEnabled(false)));
  expect(createUserStore('anna').getState().settings).toMatchObject({
    isRingtoneMuted: false,
    isBadgeEnabled: false,
  });
});

test('changes are saved soon after they are made, also after a save that failed', () => {
  vi.useFakeTimers();
  // The persistor isn't stopped in this test, so a save can come from the timer alone.
  const { dispatch } = (() => {
    const store = createUserStore('anna');
    createPersistor(store);
    return store;
  })();
  const full = vi.spyOn(Storage.prototype, 'setItem').mockImplementation(() => {
    throw new DOMException('full', 'QuotaExceededError');
  });
  dispatch(updateRingtoneMuted(true));
  vi.runAllTimers();
  full.mockRestore();
  // The failed save left nothing behind, and the error didn't reach the caller.
  expect(readSaved('anna')).toEqual({});

  // A failed save isn't tried again by itself; the next change of a saved part starts one, which
  // must then carry the earlier ringtone change as well.
  dispatch(loadFavorites([favorite]));
  vi.runAllTimers();
  expect(JSON.parse(readSaved('anna').settings!)).toMatchObject({ isRingtoneMuted: true });
  vi.useRealTimers();
});

test('a change is saved before the desktop shell restarts the app, without waiting for the delay', () => {
  run('lena', ({ dispatch }) => {
    dispatch(updateRingtoneMuted(true));
    settingsEvents.emit('restarting');
    // Stands inside the callback because `run` saves on stopping, which would hide a missing save
    // at the restart.
    expect(readSaved('lena').settings).toContain('"isRingtoneMuted":true');
  });
});
