import OpusScript from 'opusscript';
import { FRAME_SAMPLES, type Frame, SAMPLE_RATE } from './frames';

/** The codec's windows into the library's memory, which its type declaration leaves out. */
interface Windows {
  inPCM: Uint16Array;
  inPCMPointer: number;
  outPCM: Uint16Array;
  outPCMPointer: number;
  inOpus: Uint8Array;
  inOpusPointer: number;
  outOpus: Uint8Array;
  outOpusPointer: number;
}

const PCM_CELLS = 2880;

/** One for all codecs. When it has to grow for a new one, it is replaced. */
let memory: ArrayBufferLike;

/** Opus for one direction each way of one call. Its memory is only freed by `close`. */
export class OpusCodec {
  readonly #opus = new OpusScript(SAMPLE_RATE, 1, OpusScript.Application.VOIP);
  readonly #windows = this.#opus as unknown as Windows;
  #memory?: ArrayBufferLike;

  constructor() {
    memory = this.#windows.outPCM.buffer;
  }

  encode(frame: Frame): Buffer {
    this.#openWindows();
    return this.#opus.encode(Buffer.from(frame.buffer, frame.byteOffset, frame.byteLength), FRAME_SAMPLES);
  }

  decode(packet: Buffer): Frame {
    this.#openWindows();
    const bytes = Uint8Array.from(this.#opus.decode(packet));
    return new Int16Array(bytes.buffer);
  }

  close(): void {
    this.#opus.delete();
  }

  /** The library takes byte addresses for cell numbers, and keeps to the memory in which the codec was made. */
  #openWindows(): void {
    if (this.#memory === memory) return;
    this.#memory = memory;
    const windows = this.#windows;
    windows.inPCM = new Uint16Array(memory, windows.inPCMPointer, PCM_CELLS);
    windows.outPCM = new Uint16Array(memory, windows.outPCMPointer, PCM_CELLS);
    windows.inOpus = new Uint8Array(memory, windows.inOpusPointer, OpusScript.MAX_PACKET_SIZE);
    windows.outOpus = new Uint8Array(memory, windows.outOpusPointer, OpusScript.MAX_PACKET_SIZE);
  }
}
