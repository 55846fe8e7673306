/*
 * Holds the account, its channels and web users, plus two lookup tables: settings by channel id
 * and labels by phone number. The loaders for account, channels and web users replace what was
 * there, while the channel setters and the labels merge into their tables. The channel setters
 * share one helper, so that a change to one setting leaves the channel's others alone.
 */
import { createSlice, type PayloadAction } from '@reduxjs/toolkit';
import { normalizeStoredPhoneNumber } from '@/renderer/core/numbers/phoneNumbers';
import type { AccountDocument, ChannelDocument, WebuserDocument } from '@/renderer/data';
import { type Channel, channelComparator, decorateChannel } from '../records/channels';

type Account = AccountDocument & { id: string };
export type Webuser = WebuserDocument & { id: string };

/** The user's choices for one channel, kept across restarts. */
export type ChannelSettings = {
  selectedPhoneId?: string;
  selectedPhoneNumber?: string;
  dialedIn?: boolean;
  isAppExtensionActive?: boolean;
};

export type AccountState = {
  channels: Channel[];
  account: Account | null;
  webusers: Webuser[];
  /**
   * Epoch milliseconds of the last `loadChannels`; null until the first one.
   */
  lastFetchedChannel: number | null;
  /**
   * By channel id. A channel has no entry until one of its settings is first set.
   */
  channelSettings: Record<string, ChannelSettings>;
  customSenderNumber: null;
  /** The name that the account gave to each of its numbers. */
  phoneNumberLabels: Record<string, string>;
};

const initialState: AccountState = {
  channels: [],
  account: null,
  webusers: [],
  lastFetchedChannel: null,
  channelSettings: {},
  customSenderNumber: null,
  phoneNumberLabels: {},
};

const withChannelSettings = (
  state: AccountState,
  { channelId, ...settings }: { channelId: string } & ChannelSettings,
) => {
  // Spreading a missing entry adds nothing, so a channel's first setting needs no special case.
  // With `{ dialedIn: true }` stored, setting `selectedPhoneId` to 'p1' gives `{ dialedIn: true,
  // selectedPhoneId: 'p1' }`. A key passed as undefined would still overwrite the stored value,
  // which is why callers name just the keys they change.
  state.channelSettings[channelId] = { ...state.channelSettings[channelId], ...settings };
};

const accountSlice = createSlice({
  name: 'account',
  initialState,
  reducers: {
    loadAccount(state, { payload }: PayloadAction<Account | null>) {
      state.account = payload;
    },
    loadChannels(
      state,
      {
        payload,
      }: PayloadAction<{
        channels: (ChannelDocument & { id: string })[];
        hasContactCenterAnalytics: boolean;
      }>,
    ) {
      // `sort` works in place, but on the array that `map` has just made, so the payload keeps its
      // order. The analytics flag matters for the order alone and isn't stored.
      state.channels = payload.channels
        .map(decorateChannel)
        .sort(channelComparator(payload.hasContactCenterAnalytics));
      state.lastFetchedChannel = Date.now();
    },
    loadWebusers(state, { payload }: PayloadAction<Webuser[]>) {
      state.webusers = payload;
    },
    setPhoneNumberLabels(state, { payload }: PayloadAction<{ number: string; endpointAlias: string }[]>) {
      for (const { number, endpointAlias } of payload) {
        // Lookups must normalize the number the same way to find its label. Labels add up over
        // several payloads: a number absent from a later one keeps its label, and of two entries
        // for one number the last wins.
        state.phoneNumberLabels[normalizeStoredPhoneNumber(number)] = endpointAlias;
      }
    },
    setChannelSettingsPhoneId(state, { payload }: PayloadAction<{ channelId: string; phoneId: string }>) {
      withChannelSettings(state, { channelId: payload.channelId, selectedPhoneId: payload.phoneId });
    },
    setChannelSettingsDialedIn(state, { payload }: PayloadAction<{ channelId: string; dialedIn: boolean }>) {
      withChannelSettings(state, { channelId: payload.channelId, dialedIn: payload.dialedIn });
    },
    setAppExtensionActive(
      state,
      { payload }: PayloadAction<{ channelId: string; isAppExtensionActive: boolean }>,
    ) {
      withChannelSettings(state, {
        channelId: payload.channelId,
        isAppExtensionActive: payload.isAppExtensionActive,
      });
    },
    // Forgets the settings of all channels at once, not of a single one.
    clearChannelSettings(state) {
      state.channelSettings = {};
    },
  },
});

export const accountReducer = accountSlice.reducer;
export const {
  loadAccount,
  loadChannels,
  loadWebusers,
  setPhoneNumberLabels,
  setChannelSettingsPhoneId,
  setChannelSettingsDialedIn,
  setAppExtensionActive,
  clearChannelSettings,
} = accountSlice.actions;
