/**
 * Writes a 44-byte RIFF header and then the samples into one buffer. The small writers share an
 * offset that each moves on, so the order of the calls is the layout of the file.
 */
const HEADER_SIZE = 44;
const BYTES_PER_SAMPLE = 2;

/** Mono, 16 bits a sample, little endian. */
export function encodeWav(samples: Float32Array, sampleRate: number): ArrayBuffer {
  const dataSize = samples.length * BYTES_PER_SAMPLE;
  const view = new DataView(new ArrayBuffer(HEADER_SIZE + dataSize));
  let offset = 0;
  const text = (value: string) => {
    for (const character of value) view.setUint8(offset++, character.charCodeAt(0));
  };
  const uint32 = (value: number) => {
    view.setUint32(offset, value, true);
    offset += 4;
  };
  const uint16 = (value: number) => {
    view.setUint16(offset, value, true);
    offset += 2;
  };

  text('RIFF');
  // Leaves out the first 8 bytes, the tag and this field: four samples give 44 - 8 + 8 = 44.
  uint32(HEADER_SIZE - 8 + dataSize);
  text('WAVE');
  text('fmt ');
  uint32(16);
  uint16(1); // uncompressed
  uint16(1); // channels
  uint32(sampleRate);
  uint32(sampleRate * BYTES_PER_SAMPLE);
  uint16(BYTES_PER_SAMPLE);
  uint16(BYTES_PER_SAMPLE * 8);
  text('data');
  uint32(dataSize);
  for (const sample of samples) {
    const clamped = Math.max(-1, Math.min(1, sample));
    // The negative side has one step more: -1 becomes -32768, but 1 becomes 32767, since 32768
    // would wrap round to a negative value.
    view.setInt16(offset, clamped * (clamped < 0 ? 32768 : 32767), true);
    offset += BYTES_PER_SAMPLE;
  }
  return view.buffer;
}
