/*
 * Holds a single flag about the switch to the personal channel. It keeps its last value until it
 * is set again, so false has to be dispatched as well.
 */
import { createSlice, type PayloadAction } from '@reduxjs/toolkit';

const personalChannelSwitchSlice = createSlice({
  name: 'personalChannelSwitch',
  /** Whether the last dial moved to the personal channel. */
  initialState: { autoSwitchedToPersonalChannel: false },
  reducers: {
    setAutoSwitchedToPersonalChannel(state, { payload }: PayloadAction<boolean>) {
      state.autoSwitchedToPersonalChannel = payload;
    },
  },
});

export const personalChannelSwitchReducer = personalChannelSwitchSlice.reducer;
export const { setAutoSwitchedToPersonalChannel } = personalChannelSwitchSlice.actions;
