/*
 * Turns what a tapped leg says and hears into one MP3 beside its inbox event. setRecording puts a
 * tape on the call or takes it off; the tape gathers downsampled frames in memory, and the end of
 * the leg starts encoding and storing. `finish` waits for the work that is pending when it is
 * called.
 */
import type { AudioPart } from '../../audio/AudioFiles';
import { encodeMp3, MP3_SAMPLE_RATE } from '../../audio/encodeMp3';
import type { ServiceContext } from '../../backEnd';
import { type Frame, type Listener, SAMPLE_RATE } from '../audio/frames';
import type { Call } from './Call';
import type { Leg } from './Leg';

/**
 * The loops below count on this being a whole number.
 */
const DECIMATION = SAMPLE_RATE / MP3_SAMPLE_RATE;

/**
 * Averages each group of neighbouring samples. At a ratio of 2, the samples 100 and 200 become
 * 150.
 */
function downsample(frame: Frame): Int16Array {
  const samples = new Int16Array(frame.length / DECIMATION);
  for (let index = 0; index < samples.length; index++) {
    let sum = 0;
    for (let step = 0; step < DECIMATION; step++) sum += frame[index * DECIMATION + step]!;
    samples[index] = sum / DECIMATION;
  }
  return samples;
}

/** Records what a user says and hears. All stretches of one call go into one file, ready when the call is over. */
export class Recorder {
  readonly #context: ServiceContext;
  readonly #part: AudioPart;
  /**
   * Switching on again finds the same tape, so a later stretch joins the earlier frames without a
   * second storing. Weak keys let ended legs go.
   */
  readonly #tapes = new WeakMap<Leg, Listener>();
  readonly #unfinished = new Set<Promise<void>>();

  constructor(context: ServiceContext, part: AudioPart) {
    this.#context = context;
    this.#part = part;
  }

  setRecording(call: Call, leg: Leg, isRecording: boolean): void {
    if (!leg.eventPath) return;
    call.setTap(
      leg,
      isRecording ? (this.#tapes.get(leg) ?? this.#insertTape(leg, leg.eventPath)) : undefined,
    );
  }

  /** Once all calls have ended: waits until their recordings are stored. */
  async finish(): Promise<void> {
    await Promise.all(this.#unfinished);
  }

  #insertTape(leg: Leg, eventPath: string): Listener {
    const { documents, audioFiles } = this.#context;
    const report = (status: string) =>
      documents.update(eventPath, { [`documentation.${this.#part}`]: { status } });
    const frames: Int16Array[] = [];
    const tape: Listener = { write: (frame) => void frames.push(downsample(frame)) };
    this.#tapes.set(leg, tape);
    if (documents.get(eventPath)) report('loading');
    const storing = leg.ended.then(async () => {
      const mp3 = await encodeMp3(frames);
      this.#unfinished.delete(storing);
      // The event may have been deleted during the call or the encoding; then the sound is
      // dropped.
      if (!documents.get(eventPath)) return;
      audioFiles.put(eventPath, this.#part, mp3);
      report('success');
    });
    this.#unfinished.add(storing);
    return tape;
  }
}
