import { expect, onTestFinished, test } from 'vitest';
import { listAudioDevicesWithMobileFallback } from './devices';

const MICROPHONE = { kind: 'audioinput', deviceId: 'usb', groupId: 'usb', label: 'Headset' };

function setUp(target: object, name: string, value: unknown) {
  Object.defineProperty(target, name, { configurable: true, value });
  onTestFinished(() => void Reflect.deleteProperty(target, name));
}

test.each([
  ['lists what is there where the output can be chosen', true, ['Headset']],
  [
    "adds the system's output where it can't, without which nobody could call",
    false,
    ['Headset', 'System default'],
  ],
])('%s', async (_, canChooseOutput, names) => {
  setUp(navigator, 'mediaDevices', { enumerateDevices: async () => [MICROPHONE] });
  if (canChooseOutput) setUp(HTMLMediaElement.prototype, 'setSinkId', async () => {});
  const devices = await listAudioDevicesWithMobileFallback(new AbortController());
  expect(devices?.map(({ name }) => name)).toEqual(names);
});
