/** What an earlier version saved: nothing in it can be relied on. */
export type SavedState = Record<string, unknown>;

export const isRecord = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

/** Changes one root key; a saved state that lacks it stays as it is. */
const inSlice =
  (key: string, change: (slice: SavedState) => SavedState) =>
  (state: SavedState): SavedState => {
    // A slice that is missing, null or an array fails the check, and the very same state object
    // comes back.
    const slice = state[key];
    // The result of `change` is laid over the old slice, so a step returns just the fields it
    // sets. It can't remove a field this way: version 7 sets `inputDevice` to null, and the old
    // `devices` stays beside `knownDevices`.
    return isRecord(slice) ? { ...state, [key]: { ...slice, ...change(slice) } } : state;
  };

const withoutDevices = inSlice('settings', () => ({ devices: [] }));

const withRegistrars = (providers: unknown): unknown =>
  Array.isArray(providers)
    ? providers.map((provider) => ({ ...provider, registrars: { options: [], prefilled: true } }))
    : providers;

/** Brings a state saved by version n - 1 to the form of version n. */
export const persistMigrations: Record<number, (state: SavedState) => SavedState> = {
  1: inSlice('settings', ({ currentRingtone }) =>
    currentRingtone === './audio/ringtones/ringtone.mp3'
      ? { currentRingtone: './audio/ringtones/ringtone-new.mp3' }
      : {},
  ),
  // A bare list `[f]` becomes `{ favorites: [f] }`; a value that already is a record passes
  // through.
  2: (state) =>
    Array.isArray(state.favorites) ? { ...state, favorites: { favorites: state.favorites } } : state,
  3: withoutDevices,
  // `withoutDevices` runs first, and its result is the state whose providers are then changed.
  4: (state) =>
    inSlice('providers', ({ providers }) => ({ providers: withRegistrars(providers) }))(
      withoutDevices(state),
    ),
  // Built without `inSlice` so that the other fields go: `{ activePhoneId: 'p1', phones: [...],
  // lastSynced: 5 }` becomes `{ activePhoneId: 'p1', phones: [] }`.
  5: (state) =>
    isRecord(state.phones)
      ? { ...state, phones: { activePhoneId: state.phones.activePhoneId, phones: [] } }
      : state,
  6: inSlice('settings', () => ({ recordRemote: true })),
  7: inSlice('settings', ({ inputDevice, outputDevice, additionalOutputDevice, devices }) => ({
    preferredInputDevice: inputDevice ?? null,
    preferredOutputDevice: outputDevice ?? null,
    preferredAdditionalOutputDevice: additionalOutputDevice ?? null,
    knownDevices: devices ?? [],
    recordRemote: true,
    inputDevice: null,
    outputDevice: null,
    additionalOutputDevice: null,
  })),
  8: ({ phoneNumbersToPreferredPhone, ...state }) => ({
    ...state,
    preferredPhones: phoneNumbersToPreferredPhone,
  }),
  9: inSlice('account', ({ customSenderNumber }) =>
    typeof customSenderNumber === 'string' && /^.{1,5}$/s.test(customSenderNumber)
      ? { customSenderNumber: null }
      : {},
  ),
  10: inSlice(
    'settings',
    ({ callWindowBehaviorIncoming: incoming, callWindowBehaviorOutgoing: outgoing }) => ({
      callWindowBehaviorIncoming: { ...(isRecord(incoming) && incoming), focusWindow: true },
      callWindowBehaviorOutgoing: { ...(isRecord(outgoing) && outgoing), focusWindow: false },
    }),
  ),
  // Reads `preferredOutputDevice`, which version 7 writes, so it must run after that step. An
  // output with `hidDevice: 'Headset'` gives `selectedDeviceName: 'Headset'`, one without gives
  // null, and a saved `isHeadsetManagerEnabled: false` stays false because `??` replaces just null
  // and undefined.
  11: (state) => {
    const settings = isRecord(state.settings) ? state.settings : {};
    const output = isRecord(settings.preferredOutputDevice) ? settings.preferredOutputDevice : {};
    return {
      ...state,
      hidDevices: {
        selectedDeviceName: output.hidDevice || null,
        isHidEnabled: settings.isHeadsetManagerEnabled ?? true,
      },
    };
  },
  // Touches two slices, each by itself: if one is missing, the other is still changed.
  12: (state) =>
    inSlice('phones', () => ({ phones: [] }))(
      inSlice('account', () => ({ customSenderNumber: null }))(state),
    ),
};
