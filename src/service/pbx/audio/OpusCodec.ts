import OpusScript from 'opusscript';
import { FRAME_SAMPLES, type Frame, SAMPLE_RATE } from './frames';

/** The encoder's buffers, which its type declaration leaves out. */
interface Buffers {
  inPCM: Uint16Array;
  inPCMPointer: number;
  outPCM: Uint16Array;
  outPCMPointer: number;
}

const BUFFER_CELLS = 2880;

/** Opus for one direction each way of one call. Its memory is only freed by `close`. */
export class OpusCodec {
  #opus = new OpusScript(SAMPLE_RATE, 1, OpusScript.Application.VOIP);

  constructor() {
    // The library takes byte addresses for cell numbers, so that encoders write into each other's memory.
    const buffers = this.#opus as unknown as Buffers;
    const { buffer } = buffers.inPCM;
    buffers.inPCM = new Uint16Array(buffer, buffers.inPCMPointer, BUFFER_CELLS);
    buffers.outPCM = new Uint16Array(buffer, buffers.outPCMPointer, BUFFER_CELLS);
  }

  encode(frame: Frame): Buffer {
    return this.#opus.encode(Buffer.from(frame.buffer, frame.byteOffset, frame.byteLength), FRAME_SAMPLES);
  }

  decode(packet: Buffer): Frame {
    const bytes = Uint8Array.from(this.#opus.decode(packet));
    return new Int16Array(bytes.buffer);
  }

  close(): void {
    this.#opus.delete();
  }
}
