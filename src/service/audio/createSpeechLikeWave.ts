/**
 * Builds a mono WAV file with 16-bit samples in memory. The buffer is allocated at its final size,
 * the header derives its lengths from that, and the samples are then computed one by one from
 * their time alone, so the same length gives the same file.
 */
const SAMPLE_RATE = 8000;
const HEADER_BYTES = 44;

function writeHeader(wave: Buffer) {
  const dataBytes = wave.length - HEADER_BYTES;
  wave.write('RIFF', 0);
  // RIFF counts what follows this field, hence without the first 8 bytes.
  wave.writeUInt32LE(wave.length - 8, 4);
  wave.write('WAVEfmt ', 8);
  wave.writeUInt32LE(16, 16);
  wave.writeUInt16LE(1, 20); // plain samples
  wave.writeUInt16LE(1, 22); // one channel
  wave.writeUInt32LE(SAMPLE_RATE, 24);
  wave.writeUInt32LE(SAMPLE_RATE * 2, 28);
  wave.writeUInt16LE(2, 32);
  wave.writeUInt16LE(16, 34);
  wave.write('data', 36);
  wave.writeUInt32LE(dataBytes, 40);
}

/** A recording in which two hummed voices take turns: enough to see a waveform, seek in it and hear something. */
export function createSpeechLikeWave(seconds: number): Buffer {
  const samples = Math.round(seconds * SAMPLE_RATE);
  const wave = Buffer.alloc(HEADER_BYTES + samples * 2);
  writeHeader(wave);
  for (let i = 0; i < samples; i++) {
    const time = i / SAMPLE_RATE;
    // Voices change every 3.5 seconds: at second 4 the turn is 1, the lower voice.
    const turn = Math.floor(time / 3.5) % 2;
    const pitch = (turn ? 118 : 196) + 14 * Math.sin(time * 2.3);
    // Cutting off the negative half leaves silence between syllables.
    const syllable = Math.max(0, Math.sin(time * 13 + Math.sin(time * 1.7) * 2));
    const pause = Math.sin(time * 0.9) > -0.8 ? 1 : 0;
    const voice = Math.sin(2 * Math.PI * pitch * time) + 0.5 * Math.sin(4 * Math.PI * pitch * time);
    // The two sines reach at most 1.5, so samples stay within 7500 and can't overflow 16 bits.
    wave.writeInt16LE(Math.round(voice * syllable * pause * 5000), HEADER_BYTES + i * 2);
  }
  return wave;
}
