/** Work that the cloud does after a while. What is still open at the end is done at once, so nothing is kept half done. */
export class Timers {
  readonly #open = new Map<NodeJS.Timeout, () => void>();

  readonly later = (delayMs: number, work: () => void): void => {
    const timer = setTimeout(() => this.#run(timer), delayMs).unref();
    this.#open.set(timer, work);
  };

  #run(timer: NodeJS.Timeout) {
    const work = this.#open.get(timer);
    this.#open.delete(timer);
    clearTimeout(timer);
    try {
      work?.();
    } catch (error) {
      console.error('Delayed work failed:', error);
    }
  }

  close() {
    for (const timer of [...this.#open.keys()]) this.#run(timer);
  }
}
