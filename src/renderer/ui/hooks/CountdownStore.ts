export interface CountdownSnapshot {
  secondsLeft: number;
  duration: number;
  ended: boolean;
  paused: boolean;
}

/**
 * A countdown in whole seconds that components watch. It waits for its first `start`. A hidden page is woken once a
 * minute only, so the ticks just draw: what is left is read from the clock, and a timer of its own ends it.
 */
export class CountdownStore {
  readonly #onEnd: () => void;
  #running?: {
    endsAt: number;
    ending: ReturnType<typeof setTimeout>;
    drawing: ReturnType<typeof setInterval>;
  };
  readonly #listeners = new Set<() => void>();
  #snapshot: CountdownSnapshot;

  constructor(duration: number, onEnd: () => void) {
    this.#onEnd = onEnd;
    this.#snapshot = { secondsLeft: duration, duration, ended: false, paused: true };
  }

  /** At this moment; the snapshot has it as last drawn. */
  get secondsLeft(): number {
    if (!this.#running) return this.#snapshot.secondsLeft;
    return Math.max(0, Math.round((this.#running.endsAt - Date.now()) / 1000));
  }

  start = () => {
    if (this.#running || this.#snapshot.ended) return false;
    const leftMs = this.#snapshot.secondsLeft * 1000;
    this.#running = {
      endsAt: Date.now() + leftMs,
      ending: setTimeout(this.forceEnd, leftMs),
      drawing: setInterval(() => this.#update({ secondsLeft: this.secondsLeft }), 1000),
    };
    this.#update({ paused: false });
    return true;
  };

  pause = () => {
    if (!this.#running) return false;
    const { secondsLeft } = this;
    this.#stopTimers();
    this.#update({ secondsLeft, paused: true });
    return true;
  };

  forceEnd = () => {
    if (this.#snapshot.ended) return false;
    this.#stopTimers();
    this.#update({ secondsLeft: 0, ended: true });
    this.#onEnd();
    return true;
  };

  dispose = () => {
    this.#stopTimers();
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

  #stopTimers() {
    clearTimeout(this.#running?.ending);
    clearInterval(this.#running?.drawing);
    this.#running = undefined;
  }

  #update(changes: Partial<CountdownSnapshot>) {
    this.#snapshot = { ...this.#snapshot, ...changes };
    for (const listener of [...this.#listeners]) listener();
  }
}
