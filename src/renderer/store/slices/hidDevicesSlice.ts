/*
 * Holds the HID devices, the name of the chosen one and whether HID is in use. The three change
 * independently: a new device list doesn't clear the chosen name, even if that device is no longer
 * in it.
 */
import { createSlice, type PayloadAction } from '@reduxjs/toolkit';

type HidDevicesState = {
  /**
   * Live WebHID objects, not plain data, so they can't be saved as JSON and restored.
   */
  hidDevices: HIDDevice[];
  /** Product name of the chosen headset. */
  selectedDeviceName: string | null;
  isHidEnabled: boolean;
};

const hidDevicesSlice = createSlice({
  name: 'hidDevices',
  initialState: { hidDevices: [], selectedDeviceName: null, isHidEnabled: true } as HidDevicesState,
  reducers: {
    // The returned object replaces the state; without the spread the choice and the switch would
    // be lost.
    updateHidDevices: (state, { payload }: PayloadAction<HIDDevice[]>) => ({ ...state, hidDevices: payload }),
    updateSelectedDevice(state, { payload }: PayloadAction<string>) {
      state.selectedDeviceName = payload;
    },
    clearSelectedDevice(state) {
      state.selectedDeviceName = null;
    },
    enableHid(state, { payload }: PayloadAction<boolean>) {
      state.isHidEnabled = payload;
    },
  },
});

export const hidDevicesReducer = hidDevicesSlice.reducer;
export const { updateHidDevices, updateSelectedDevice, clearSelectedDevice, enableHid } =
  hidDevicesSlice.actions;
