/** Keys are debounced: those within this time of each other leave as one sequence. */
const DEBOUNCE_MS = 550;

interface Batch {
  keys: string;
  sent: Promise<void>;
  settle(result: Promise<void> | undefined): void;
}

export class DtmfQueue {
  readonly #send: (keys: string) => Promise<void>;
  #batch: Batch | undefined;
  #timer: ReturnType<typeof setTimeout> | undefined;

  constructor(send: (keys: string) => Promise<void>) {
    this.#send = send;
  }

  /** Resolves once the keys were sent; fails when they were refused. */
  press(keys: string): Promise<void> {
    this.#batch ??= createBatch();
    this.#batch.keys += keys;
    clearTimeout(this.#timer);
    this.#timer = setTimeout(() => this.#flush(), DEBOUNCE_MS);
    return this.#batch.sent;
  }

  /** Drops what has not left yet. */
  clear(): void {
    clearTimeout(this.#timer);
    this.#batch?.settle(undefined);
    this.#batch = undefined;
  }

  #flush(): void {
    const batch = this.#batch;
    this.#batch = undefined;
    batch?.settle(this.#send(batch.keys));
  }
}

function createBatch(): Batch {
  let settle: Batch['settle'] = () => {};
  const sent = new Promise<void>((resolve) => {
    settle = resolve;
  });
  return { keys: '', sent, settle };
}
