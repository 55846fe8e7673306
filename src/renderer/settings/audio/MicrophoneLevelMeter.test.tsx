/*
 * Checks that a microphone stream arriving after the unmount is stopped.
 */
import { act, render } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { MediaDevicesContext } from '@/renderer/telephony/react';
import { MicrophoneLevelMeter } from './MicrophoneLevelMeter';

test('a microphone that opens only after the meter has gone is closed at once', async () => {
  const track = { stop: vi.fn() };
  let deliver = (_stream: unknown) => {};
  // The promise stays open until `deliver` is called, which the mounted meter's request has
  // replaced with its `resolve`.
  const media = { getMicrophoneStream: () => new Promise((resolve) => (deliver = resolve)) };
  const { unmount } = render(
    <MediaDevicesContext value={media as never}>
      <MicrophoneLevelMeter inputDevice={null} />
    </MediaDevicesContext>,
  );
  unmount();
  await act(async () => deliver({ getTracks: () => [track] }));
  expect(track.stop).toHaveBeenCalled();
});
