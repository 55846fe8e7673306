import { setImmediate } from 'node:timers/promises';
import { Mp3Encoder } from '@breezystack/lamejs';

export const MP3_SAMPLE_RATE = 16_000;
const KBPS = 32;
/** At this rate and quality every frame has the same size, so files can be cut and joined between frames. */
export const MP3_FRAME = { samples: 576, bytes: 144 };

/** Encodes mono samples frame by frame: the audio of running calls goes through this thread too. */
export async function encodeMp3(pieces: readonly Int16Array[]): Promise<Buffer> {
  const encoder = new Mp3Encoder(1, MP3_SAMPLE_RATE, KBPS);
  const chunks: Buffer[] = [];
  for (const samples of pieces) {
    for (let start = 0; start < samples.length; start += MP3_FRAME.samples) {
      chunks.push(Buffer.from(encoder.encodeBuffer(samples.subarray(start, start + MP3_FRAME.samples))));
      await setImmediate();
    }
  }
  return Buffer.concat([...chunks, Buffer.from(encoder.flush())]);
}
