/*
 * Holds the user's settings for audio, ringtone, views, call windows and shortcuts, together with
 * the audio devices now present and those seen before. Most reducers store their payload as it
 * comes. The exceptions are the view states, which keep one entry per channel, and the known
 * devices, which are matched by name and type because ids don't last.
 */
import { createSlice, type PayloadAction } from '@reduxjs/toolkit';
import { DEFAULT_RINGTONE_URL } from '@/renderer/assets/ringtones';
import type { AudioDevice } from '@/renderer/core/calls/AudioDevice';
import type { KeyCombination } from '@/renderer/core/shortcuts';

export type InboxViewState = 'all' | 'unresolved';
export type ChannelViewState = 'inbox' | 'favorites' | 'availability';
/**
 * The setters replace the whole object, so a caller that changes one choice must pass the other
 * two along.
 */
export type CallWindowBehavior = {
  openContactHistory: boolean;
  openCallLogging: boolean;
  focusWindow: boolean;
};
type CallDetailSlideOverBehavior = 'open-after-call' | 'suppress-opening-after-call';
/** The sender of every Click2Dial call: a number on the zel PBX, a phone on the classic one. */
export type Click2DialSettings =
  { channelId: string; phoneNumber: string } | { channelId: string; phoneId: string };

type ChannelValue<T> = { channelId: string; value: T };

type SettingsState = {
  isBadgeEnabled: boolean;
  /**
   * The whole device is kept, not just its id, so that it can be found again by name and type.
   * Null until the user has chosen one.
   */
  preferredInputDevice: AudioDevice | null;
  preferredOutputDevice: AudioDevice | null;
  preferredAdditionalOutputDevice: AudioDevice | null;
  devices: AudioDevice[];
  /** Every device seen before; one that is missing here counts as new. */
  knownDevices: AudioDevice[];
  currentRingtone: string;
  isRingtoneMuted: boolean;
  /**
   * Independent of `isNoiseSuppressionEnabled`: neither setter touches the other flag, so both can
   * be on.
   */
  isAiNoiseSuppressionEnabled: boolean;
  isNoiseSuppressionEnabled: boolean;
  isEchoCancellationEnabled: boolean;
  isAutoGainControlEnabled: boolean;
  /**
   * A channel without an entry has no stored view, so readers need a default of their own.
   */
  inboxViewState: ChannelValue<InboxViewState>[];
  channelViewState: ChannelValue<ChannelViewState>[];
  /**
   * By default an incoming call focuses the window and an outgoing one doesn't; the other two
   * choices start out the same.
   */
  callWindowBehaviorIncoming: CallWindowBehavior;
  callWindowBehaviorOutgoing: CallWindowBehavior;
  callDetailSlideOverBehavior: CallDetailSlideOverBehavior;
  shortcutsEnabled: boolean;
  simpleCallShortcutsEnabled: boolean;
  /** An empty combination means that the user took the shortcut away. */
  customShortcuts: Record<string, KeyCombination>;
  click2DialSettings: Click2DialSettings | null;
};

const initialState: SettingsState = {
  isBadgeEnabled: true,
  preferredInputDevice: null,
  preferredOutputDevice: null,
  preferredAdditionalOutputDevice: null,
  devices: [],
  knownDevices: [],
  currentRingtone: DEFAULT_RINGTONE_URL,
  isRingtoneMuted: false,
  isAiNoiseSuppressionEnabled: false,
  isNoiseSuppressionEnabled: true,
  isEchoCancellationEnabled: true,
  isAutoGainControlEnabled: true,
  inboxViewState: [],
  channelViewState: [],
  callWindowBehaviorIncoming: { openContactHistory: true, openCallLogging: false, focusWindow: true },
  callWindowBehaviorOutgoing: { openContactHistory: true, openCallLogging: false, focusWindow: false },
  callDetailSlideOverBehavior: 'suppress-opening-after-call',
  shortcutsEnabled: true,
  simpleCallShortcutsEnabled: true,
  customShortcuts: {},
  click2DialSettings: null,
};

/** Device ids change between runs, names don't. */
const isSameDevice = (a: AudioDevice, b: AudioDevice) => a.name === b.name && a.type === b.type;

/**
 * Drops the channel's old entry and appends the new one, so a channel has at most one and the last
 * changed stands last. Setting A to 'all' in `[A: 'unresolved', B: 'all']` gives `[B: 'all', A:
 * 'all']`. It builds a new list and leaves the one passed in as it was.
 */
const withChannelValue = <T>(list: ChannelValue<T>[], entry: ChannelValue<T>): ChannelValue<T>[] => [
  ...list.filter(({ channelId }) => channelId !== entry.channelId),
  entry,
];

const settingsSlice = createSlice({
  name: 'settings',
  initialState,
  reducers: {
    updateDevices(state, { payload }: PayloadAction<AudioDevice[]>) {
      state.devices = payload;
      // The first devices found count as known, or each of them would be new on the first run. An
      // empty first list leaves this open for the next one. Later lists don't add to the known
      // devices; `addKnownDevices` does that.
      if (state.knownDevices.length === 0) state.knownDevices = payload;
    },
    addKnownDevices(state, { payload }: PayloadAction<AudioDevice[]>) {
      // A device seen again is replaced by its new copy, which brings the current id. With a known
      // 'Headset' input of id 1, adding the same input with id 2 leaves one entry, id 2. An output
      // of that name is a different device and stays. Duplicates within the payload itself aren't
      // removed.
      state.knownDevices = [
        ...state.knownDevices.filter((known) => !payload.some((device) => isSameDevice(known, device))),
        ...payload,
      ];
    },
    setPreferredInputDevice(state, { payload }: PayloadAction<AudioDevice>) {
      state.preferredInputDevice = payload;
    },
    setPreferredOutputDevice(state, { payload }: PayloadAction<AudioDevice>) {
      state.preferredOutputDevice = payload;
    },
    updateAdditionalOutput(state, { payload }: PayloadAction<AudioDevice>) {
      state.preferredAdditionalOutputDevice = payload;
    },
    // A second output is optional, so it can be given up again, which the two preferred devices
    // have no action for.
    clearAdditionalOutput(state) {
      state.preferredAdditionalOutputDevice = null;
    },
    updateCurrentRingtone(state, { payload }: PayloadAction<string>) {
      state.currentRingtone = payload;
    },
    updateRingtoneMuted(state, { payload }: PayloadAction<boolean>) {
      state.isRingtoneMuted = payload;
    },
    updateAiNoiseSuppression(state, { payload }: PayloadAction<boolean>) {
      state.isAiNoiseSuppressionEnabled = payload;
    },
    updateNoiseSuppression(state, { payload }: PayloadAction<boolean>) {
      state.isNoiseSuppressionEnabled = payload;
    },
    updateEchoCancellationEnabled(state, { payload }: PayloadAction<boolean>) {
      state.isEchoCancellationEnabled = payload;
    },
    updateAutoGainControlEnabled(state, { payload }: PayloadAction<boolean>) {
      state.isAutoGainControlEnabled = payload;
    },
    setInboxViewState(state, { payload }: PayloadAction<ChannelValue<InboxViewState>>) {
      state.inboxViewState = withChannelValue(state.inboxViewState, payload);
    },
    setChannelViewState(state, { payload }: PayloadAction<ChannelValue<ChannelViewState>>) {
      state.channelViewState = withChannelValue(state.channelViewState, payload);
    },
    setCallWindowBehaviorIncoming(state, { payload }: PayloadAction<CallWindowBehavior>) {
      state.callWindowBehaviorIncoming = payload;
    },
    setCallWindowBehaviorOutgoing(state, { payload }: PayloadAction<CallWindowBehavior>) {
      state.callWindowBehaviorOutgoing = payload;
    },
    setCallDetailSlideOverBehavior(state, { payload }: PayloadAction<CallDetailSlideOverBehavior>) {
      state.callDetailSlideOverBehavior = payload;
    },
    // Custom shortcuts stay stored while shortcuts are off, and apply again unchanged afterwards.
    updateShortcuts(state, { payload }: PayloadAction<boolean>) {
      state.shortcutsEnabled = payload;
    },
    updateSimpleCallShortcuts(state, { payload }: PayloadAction<boolean>) {
      state.simpleCallShortcutsEnabled = payload;
    },
    setCustomShortcut(state, { payload }: PayloadAction<{ id: string; combination: KeyCombination }>) {
      // Removing a shortcut stores an empty combination and keeps the key. Deleting the key would
      // mean no custom choice at all.
      state.customShortcuts[payload.id] = payload.combination;
    },
    // Null takes the chosen sender away.
    setClick2DialSettings(state, { payload }: PayloadAction<Click2DialSettings | null>) {
      state.click2DialSettings = payload;
    },
    setBadgeEnabled(state, { payload }: PayloadAction<boolean>) {
      state.isBadgeEnabled = payload;
    },
  },
});

export const settingsReducer = settingsSlice.reducer;
export const {
  updateDevices,
  addKnownDevices,
  setPreferredInputDevice,
  setPreferredOutputDevice,
  updateAdditionalOutput,
  clearAdditionalOutput,
  updateCurrentRingtone,
  updateRingtoneMuted,
  updateAiNoiseSuppression,
  updateNoiseSuppression,
  updateEchoCancellationEnabled,
  updateAutoGainControlEnabled,
  setInboxViewState,
  setChannelViewState,
  setCallWindowBehaviorIncoming,
  setCallWindowBehaviorOutgoing,
  setCallDetailSlideOverBehavior,
  updateShortcuts,
  updateSimpleCallShortcuts,
  setCustomShortcut,
  setClick2DialSettings,
  setBadgeEnabled,
} = settingsSlice.actions;
