import { act, render, waitFor } from '@testing-library/react';
import { Provider } from 'react-redux';
import { expect, test, vi } from 'vitest';
import { PlatformBridge } from '@/renderer/core/platform';
import { createUserStore, setPreferredInputDevice } from '@/renderer/store';
import { SnackbarProvider } from '@/renderer/ui';
import { MediaDevicesProvider } from './MediaDevicesProvider';

const device = (kind: string, deviceId: string, label: string) => ({
  kind,
  deviceId,
  groupId: deviceId,
  label,
});
const desk = device('audioinput', 'default', 'Default - Desk');
const headset = device('audioinput', 'usb', 'Headset');
const speaker = device('audiooutput', 'default', 'Default - Speaker');
const screen = device('audiooutput', 'default', 'Default - Screen');

const changedTo = (type: string, name: string) =>
  `Your ${type} device has been automatically changed to ${name}.`;

test('tells what the computer itself has changed, and in front of that what it lacks', async () => {
  let plugged: object[] = [desk, headset, speaker];
  const mediaDevices = Object.assign(new EventTarget(), { enumerateDevices: async () => plugged });
  Object.defineProperty(navigator, 'mediaDevices', { configurable: true, value: mediaDevices });
  HTMLMediaElement.prototype.setSinkId ??= async () => {};
  vi.spyOn(PlatformBridge, 'checkMicrophonePermission').mockImplementation((report) => {
    report('granted');
    return () => {};
  });
  localStorage.clear();
  const store = createUserStore('lena');
  render(
    <Provider store={store}>
      <SnackbarProvider>
        <MediaDevicesProvider>{null}</MediaDevicesProvider>
      </SnackbarProvider>
    </Provider>,
  );
  const getNames = () => store.getState().settings.devices.map(({ name }) => name);
  const plug = async (...devices: { label: string }[]) => {
    plugged = devices;
    mediaDevices.dispatchEvent(new Event('devicechange'));
    await waitFor(() => expect(getNames()).toEqual(devices.map(({ label }) => label)));
  };
  const getNotices = () =>
    [...document.querySelectorAll('[role=alert], [role=status]')].map(({ textContent }) => textContent);

  await waitFor(() => expect(getNames()).toHaveLength(3));
  act(() => void store.dispatch(setPreferredInputDevice(store.getState().settings.devices[1]!)));
  await plug(desk, headset, speaker, device('audioinput', 'web', 'Webcam'));
  expect(getNotices()).toEqual([]);

  for (const [devices, ...notices] of [
    [[speaker], 'Please connect a microphone to the computer'],
    [[desk, headset, speaker], changedTo('input', 'Headset')],
    [[desk, speaker], changedTo('input', 'Default - Desk')],
    [[desk, screen], changedTo('output', 'Default - Screen')],
  ] as const) {
    await plug(...devices);
    await waitFor(() => expect(getNotices().slice(0, notices.length)).toEqual(notices));
  }
});
