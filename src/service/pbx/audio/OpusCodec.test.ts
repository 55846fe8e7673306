/*
 * Creates 300 further codecs between two uses of the first, which must still decode and encode
 * once the library has replaced the memory that all of them share.
 */
import { expect, test } from 'vitest';
import { FRAME_SAMPLES } from './frames';
import { OpusCodec } from './OpusCodec';

test('a codec goes on when the memory has had to grow for many others', () => {
  const frame = new Int16Array(FRAME_SAMPLES).fill(1000);
  const codec = new OpusCodec();
  const before = codec.encode(frame);
  const others = Array.from({ length: 300 }, () => new OpusCodec());
  expect(codec.decode(before)).toHaveLength(FRAME_SAMPLES);
  expect(codec.encode(frame).length).toBeGreaterThan(0);
  for (const each of [codec, ...others]) each.close();
});
