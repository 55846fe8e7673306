export interface MicrophoneConditions {
  /** An outgoing call from the start, an incoming one once the user accepted it. */
  isAnswered: boolean;
  /** By the user; lifting a hold doesn't lift it. */
  isMuted: boolean;
  isHeld: boolean;
}

/**
 * The one place that decides whether the far side may hear the microphone. Every change of a condition runs
 * through `update`, and every new track through `guard` before it is sent.
 */
export class MicrophoneGate {
  readonly #getTracks: () => Iterable<MediaStreamTrack | null>;
  #conditions: MicrophoneConditions;

  constructor(
    getTracks: () => Iterable<MediaStreamTrack | null>,
    { isAnswered }: Pick<MicrophoneConditions, 'isAnswered'>,
  ) {
    this.#getTracks = getTracks;
    this.#conditions = { isAnswered, isMuted: false, isHeld: false };
  }

  get conditions(): Readonly<MicrophoneConditions> {
    return this.#conditions;
  }

  get isOpen(): boolean {
    const { isAnswered, isMuted, isHeld } = this.#conditions;
    return isAnswered && !isMuted && !isHeld;
  }

  update(change: Partial<MicrophoneConditions>): void {
    this.#conditions = { ...this.#conditions, ...change };
    for (const track of this.#getTracks()) this.guard(track);
  }

  guard(track: MediaStreamTrack | null): void {
    if (track) track.enabled = this.isOpen;
  }
}
