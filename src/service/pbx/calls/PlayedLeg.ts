import type { AudioEnd, Frame } from '../audio/frames';
import { type Sound, SoundMeter } from '../audio/SoundMeter';
import { createEcho, createVoice } from '../audio/voices';
import { type CallingLeg, type EndCause, Leg } from './Leg';

export interface Behaviour {
  /** How long it rings; for ever when absent. */
  respondsAfterMs?: number;
  /** Responds by refusing, not by answering. */
  refuses?: EndCause;
  hangsUpAfterMs?: number;
  callsBackAfterMs?: number;
  /** As a caller: how long it lets the phone ring. */
  leavesVoicemailAfterMs?: number;
  repeatsWhatItHears?: boolean;
}

/** A party who exists only in the service: it rings, answers, speaks with its own voice and listens. */
export class PlayedLeg extends Leg implements CallingLeg {
  readonly audio: AudioEnd;
  #meter = new SoundMeter();
  #timers: NodeJS.Timeout[] = [];

  constructor(
    readonly number: string,
    readonly behaviour: Behaviour,
  ) {
    super();
    const speaker = behaviour.repeatsWhatItHears ? createEcho() : createVoice(number);
    this.audio = {
      read: () => speaker.read(),
      write: (frame: Frame) => {
        this.#meter.write(frame);
        speaker.write?.(frame);
      },
    };
  }

  /** What this party hears at the moment. */
  get hears(): Sound {
    return this.#meter.measure();
  }

  /** The call has reached this party. */
  ring(): void {
    const { respondsAfterMs, refuses } = this.behaviour;
    if (respondsAfterMs === undefined) return;
    this.#after(respondsAfterMs, () => (refuses ? this.markEnded(refuses) : this.answer()));
  }

  answer(): void {
    this.markAnswered();
    const { hangsUpAfterMs } = this.behaviour;
    if (hangsUpAfterMs !== undefined) this.#after(hangsUpAfterMs, () => this.hangUp());
  }

  showRinging(): void {}

  connect(): void {
    this.answer();
  }

  protected release(): void {}

  protected override markEnded(cause: EndCause): void {
    this.#timers.forEach(clearTimeout);
    super.markEnded(cause);
  }

  #after(delayMs: number, action: () => void): void {
    this.#timers.push(setTimeout(action, delayMs));
  }
}

/** Somebody who was called may want to call back once the call is over. */
export function prepareCallBack(callee: Leg, callBack: () => void): void {
  const delayMs = callee instanceof PlayedLeg ? callee.behaviour.callsBackAfterMs : undefined;
  if (delayMs) void callee.ended.then(() => setTimeout(callBack, delayMs).unref());
}
