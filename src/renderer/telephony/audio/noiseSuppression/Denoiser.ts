/** The model works on 10 ms at 48 kHz. */
const FRAME_SIZE = 480;
/** It expects samples on the scale of 16-bit audio. */
const SAMPLE_SCALE = 32_768;

/** The compiled module has one-letter names, so its version is pinned in `package.json`. */
interface RnnoiseExports {
  c: WebAssembly.Memory;
  d: () => void;
  f: (model: number) => number;
  g: (byteCount: number) => number;
  j: (state: number, output: number, input: number) => number;
}

/**
 * Takes the noise out of one stream of speech. Works on blocks of any length and gives the sound back one frame
 * later. It runs on the audio thread, so nothing is allocated per block.
 */
export class Denoiser {
  readonly #rnnoise: RnnoiseExports;
  readonly #state: number;
  readonly #inputAddress: number;
  readonly #outputAddress: number;
  #input!: Float32Array;
  #output!: Float32Array;
  #position = 0;

  constructor(module: WebAssembly.Module) {
    const resizeHeap = (byteCount: number) => {
      const { c: memory } = this.#rnnoise;
      memory.grow(Math.ceil((byteCount - memory.buffer.byteLength) / 65_536));
      return 1;
    };
    const copy = (target: number, source: number, byteCount: number) => {
      new Uint8Array(this.#rnnoise.c.buffer).copyWithin(target, source, source + byteCount);
    };
    const instance = new WebAssembly.Instance(module, { a: { a: resizeHeap, b: copy } });
    this.#rnnoise = instance.exports as unknown as RnnoiseExports;
    this.#rnnoise.d();
    this.#state = this.#rnnoise.f(0);
    this.#inputAddress = this.#rnnoise.g(FRAME_SIZE * Float32Array.BYTES_PER_ELEMENT);
    this.#outputAddress = this.#rnnoise.g(FRAME_SIZE * Float32Array.BYTES_PER_ELEMENT);
    this.#viewMemory();
    this.#output.fill(0);
  }

  /** A missing source counts as silence. */
  process(source: Float32Array | undefined, target: Float32Array): void {
    for (let index = 0; index < target.length; index++) {
      target[index] = this.#output[this.#position]! / SAMPLE_SCALE;
      this.#input[this.#position] = (source?.[index] ?? 0) * SAMPLE_SCALE;
      if (++this.#position === FRAME_SIZE) this.#processFrame();
    }
  }

  #processFrame(): void {
    this.#position = 0;
    this.#rnnoise.j(this.#state, this.#outputAddress, this.#inputAddress);
    // Memory that has grown leaves the old views empty.
    if (this.#input.buffer !== this.#rnnoise.c.buffer) this.#viewMemory();
  }

  #viewMemory(): void {
    const { buffer } = this.#rnnoise.c;
    this.#input = new Float32Array(buffer, this.#inputAddress, FRAME_SIZE);
    this.#output = new Float32Array(buffer, this.#outputAddress, FRAME_SIZE);
  }
}
