import { FRAME_MS, FRAME_SAMPLES, type Frame, type Listener, type Speaker } from './frames';

/** After a longer stall the missed frames are skipped: playing them all would only add delay. */
const MAX_CATCH_UP_FRAMES = 10;

/** Says who hears whom, and carries the audio: with several speakers a listener hears their mix. */
export class Switchboard {
  #lines = new Map<Listener, readonly Speaker[]>();
  #timer: NodeJS.Timeout | undefined;

  /** From now on the listener hears exactly these speakers. */
  connect(listener: Listener, speakers: readonly Speaker[]): void {
    this.#lines.set(listener, speakers);
    this.#timer ??= this.#start();
  }

  disconnect(listener: Listener): void {
    this.#lines.delete(listener);
    if (this.#lines.size === 0) this.close();
  }

  close(): void {
    clearInterval(this.#timer);
    this.#timer = undefined;
    this.#lines.clear();
  }

  #start(): NodeJS.Timeout {
    let next = performance.now();
    // Paced against the clock: the ticks of an interval drift.
    return setInterval(() => {
      const now = performance.now();
      if (now - next > MAX_CATCH_UP_FRAMES * FRAME_MS) next = now;
      for (; next <= now; next += FRAME_MS) this.#carryFrame();
    }, FRAME_MS / 2);
  }

  #carryFrame(): void {
    const heard = new Map<Speaker, Frame | undefined>();
    for (const speaker of new Set([...this.#lines.values()].flat())) heard.set(speaker, speaker.read());
    for (const [listener, speakers] of this.#lines) {
      listener.write(mix(speakers.flatMap((speaker) => heard.get(speaker) ?? [])));
    }
  }
}

const silence: Frame = new Int16Array(FRAME_SAMPLES);

function mix(frames: readonly Frame[]): Frame {
  if (frames.length <= 1) return frames[0] ?? silence;
  return Int16Array.from(silence, (_, i) => {
    const sum = frames.reduce((total, frame) => total + frame[i]!, 0);
    return Math.max(-32_768, Math.min(32_767, sum));
  });
}
