/*
 * Pins the header sizes and the sample scaling by reading the encoded bytes back through a
 * DataView.
 */
import { expect, test } from 'vitest';
import { encodeWav } from './encodeWav';

test('writes a mono file with clamped 16-bit samples', () => {
  const view = new DataView(encodeWav(Float32Array.of(1, -1, 1.5, 0.5), 48_000));
  expect(view.byteLength).toBe(44 + 8);
  expect([view.getUint32(4, true), view.getUint32(24, true), view.getUint32(40, true)]).toEqual([
    44, 48_000, 8,
  ]);
  // 0.5 * 32767 is 16383.5, and setInt16 drops the fraction.
  expect([44, 46, 48, 50].map((offset) => view.getInt16(offset, true))).toEqual([
    32767, -32768, 32767, 16383,
  ]);
});
