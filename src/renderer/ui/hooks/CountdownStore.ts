export interface CountdownSnapshot {
  secondsLeft: number;
  duration: number;
  ended: boolean;
  paused: boolean;
}

/** A countdown in whole seconds that components watch. It waits for its first `start`. */
export class CountdownStore {
  readonly #onEnd: () => void;
  #timer?: ReturnType<typeof setInterval>;
  readonly #listeners = new Set<() => void>();
  #snapshot: CountdownSnapshot;

  constructor(duration: number, onEnd: () => void) {
    this.#onEnd = onEnd;
    this.#snapshot = { secondsLeft: duration, duration, ended: false, paused: true };
  }

  start = () => {
    if (this.#timer !== undefined || this.#snapshot.ended) return false;
    this.#timer = setInterval(this.#tick, 1000);
    this.#update({ paused: false });
    return true;
  };

  pause = () => {
    if (this.#timer === undefined) return false;
    this.#stopTimer();
    this.#update({ paused: true });
    return true;
  };

  forceEnd = () => {
    if (this.#snapshot.ended) return false;
    this.#stopTimer();
    this.#update({ secondsLeft: 0, ended: true });
    this.#onEnd();
    return true;
  };

  dispose = () => {
    this.#stopTimer();
    this.#listeners.clear();
  };

  subscribe = (listener: () => void) => {
    this.#listeners.add(listener);
    return () => {
      this.#listeners.delete(listener);
    };
  };

  /** The same object until something changes. */
  getSnapshot = () => this.#snapshot;

  #tick = () => {
    const secondsLeft = this.#snapshot.secondsLeft - 1;
    if (secondsLeft <= 0) this.forceEnd();
    else this.#update({ secondsLeft });
  };

  #stopTimer() {
    clearInterval(this.#timer);
    this.#timer = undefined;
  }

  #update(changes: Partial<CountdownSnapshot>) {
    this.#snapshot = { ...this.#snapshot, ...changes };
    for (const listener of [...this.#listeners]) listener();
  }
}
