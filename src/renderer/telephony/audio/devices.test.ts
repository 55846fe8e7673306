/*
 * Checks when the device list gets an extra entry for the system's output. Each case fakes the
 * browser features that the decision rests on, then compares the listed names and the default.
 */
import { expect, onTestFinished, test } from 'vitest';
import { listAudioDevicesWithMobileFallback } from './devices';

const MICROPHONE = { kind: 'audioinput', deviceId: 'usb', groupId: 'usb', label: 'Headset' };
const EARPHONES = { kind: 'audiooutput', deviceId: 'usb-out', groupId: 'usb', label: 'Earphones' };

function setUp(target: object, name: string, value: unknown) {
  // Only a configurable property can be deleted again after the test; otherwise the fake would
  // still be there in the next case.
  Object.defineProperty(target, name, { configurable: true, value });
  onTestFinished(() => void Reflect.deleteProperty(target, name));
}

const nothing = async () => {};
test.each([
  [
    'lists what is there where all outputs are known',
    { setSinkId: nothing },
    [MICROPHONE, EARPHONES],
    undefined,
  ],
  ["adds the system's output where none can be chosen", {}, [MICROPHONE], 'System default'],
  [
    'adds it too where the page sees only the outputs that belong to a microphone',
    { setSinkId: nothing, selectAudioOutput: nothing },
    [MICROPHONE, EARPHONES],
    'System default',
  ],
])('%s', async (_, { setSinkId, selectAudioOutput }: Record<string, unknown>, present, added) => {
  const enumerateDevices = async () => present;
  // The key is left out rather than set to undefined, because the code asks with `in`, which
  // counts a key without a value too.
  setUp(navigator, 'mediaDevices', {
    enumerateDevices,
    ...(selectAudioOutput ? { selectAudioOutput } : {}),
  });
  if (setSinkId) setUp(HTMLMediaElement.prototype, 'setSinkId', setSinkId);
  const devices = await listAudioDevicesWithMobileFallback(new AbortController());
  expect(devices?.map(({ name }) => name)).toEqual(
    [...present.map(({ label }) => label), added].filter(Boolean),
  );
  // Neither fake device has the id `default`, so only the added entry can be the default. In the
  // first case both sides are undefined.
  expect(devices?.find((device) => device.default)?.name).toBe(added);
});
