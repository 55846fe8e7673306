import type { AudioEnd } from '../audio/frames';
import type { JournalEntry } from './CallJournal';

export type EndCause =
  'hungUp' | 'busy' | 'declined' | 'cancelled' | 'noAnswer' | 'unknownNumber' | 'unavailable';

/** One party's way into a call: a softphone, or a person whom the service plays. */
export abstract class Leg {
  isAnswered = false;
  hasEnded = false;
  /** Whose call this is, and what their inbox says about it; nobody's for a party whom the service plays. */
  entry?: JournalEntry;
  /** The inbox event of this party's call, when it has one. */
  eventPath?: string;
  isTranscribed = true;
  /** The number that this party handed the call over to. */
  transferredTo?: string;
  readonly answered: Promise<void>;
  readonly ended: Promise<EndCause>;
  /** Set by the call that this leg is part of. */
  onAnswer?: () => void;
  onEnd?: (cause: EndCause) => void;

  #resolveAnswered = () => {};
  #resolveEnded: (cause: EndCause) => void = () => {};

  constructor() {
    this.answered = new Promise((resolve) => {
      this.#resolveAnswered = resolve;
    });
    this.ended = new Promise((resolve) => {
      this.#resolveEnded = resolve;
    });
  }

  /** The number that the others see. */
  abstract readonly number: string;
  abstract readonly audio: AudioEnd;

  /** Ends this party's part, whatever state it is in. */
  hangUp(cause: EndCause = this.isAnswered ? 'hungUp' : 'cancelled'): void {
    if (this.hasEnded) return;
    this.release(cause);
    this.markEnded(cause);
  }

  /** Tells the far side that it is over. */
  protected abstract release(cause: EndCause): void;

  protected markAnswered(): void {
    if (this.isAnswered || this.hasEnded) return;
    this.isAnswered = true;
    this.#resolveAnswered();
    this.onAnswer?.();
  }

  protected markEnded(cause: EndCause): void {
    if (this.hasEnded) return;
    this.hasEnded = true;
    this.#resolveEnded(cause);
    this.onEnd?.(cause);
  }
}

/** A leg that placed the call and waits for the other side. */
export interface CallingLeg extends Leg {
  showRinging(): void;
  /** The other side has picked up. */
  connect(): void;
}
