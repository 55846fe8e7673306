import { createSlice, type PayloadAction } from '@reduxjs/toolkit';
import type { DeviceDocument } from '@/renderer/data';

type DevicesState = {
  devices: DeviceDocument[];
  /** Names this installation to the call service; saved, so it stays the same across restarts. */
  activeDeviceId: string;
};

const devicesSlice = createSlice({
  name: 'devices',
  initialState: { devices: [], activeDeviceId: crypto.randomUUID() } as DevicesState,
  reducers: {
    loadDevices(state, { payload }: PayloadAction<DeviceDocument[]>) {
      state.devices = payload;
    },
  },
});

export const devicesReducer = devicesSlice.reducer;
export const { loadDevices } = devicesSlice.actions;
