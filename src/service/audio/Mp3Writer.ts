import { Mp3Encoder } from '@breezystack/lamejs';

export const MP3_SAMPLE_RATE = 16_000;
const KBPS = 32;
/** At this rate and quality every frame has the same size, so files can be cut and joined between frames. */
export const MP3_FRAME = { samples: 576, bytes: 144 };

/** Encodes mono samples as they come. */
export class Mp3Writer {
  #encoder = new Mp3Encoder(1, MP3_SAMPLE_RATE, KBPS);
  #chunks: Buffer[] = [];

  write(samples: Int16Array): void {
    const bytes = this.#encoder.encodeBuffer(samples);
    if (bytes.length > 0) this.#chunks.push(Buffer.from(bytes));
  }

  finish(): Buffer {
    return Buffer.concat([...this.#chunks, Buffer.from(this.#encoder.flush())]);
  }
}
