/** Resolves after the delay; rejects with the signal's reason as soon as that aborts. */
export function wait(delayMs: number, signal?: AbortSignal): Promise<void> {
  return new Promise((resolve, reject) => {
    signal?.throwIfAborted();
    const abort = () => {
      clearTimeout(timer);
      reject(signal?.reason);
    };
    const timer = setTimeout(() => {
      signal?.removeEventListener('abort', abort);
      resolve();
    }, delayMs);
    signal?.addEventListener('abort', abort, { once: true });
  });
}

/**
 * Settles as the work does, unless the limit passes first: then with what `onTimeout` returns or throws,
 * by default a `TimeoutError`. The work itself is not cancelled.
 */
export async function within<Result, Fallback = never>(
  limitMs: number,
  work: PromiseLike<Result>,
  onTimeout: () => Fallback = () => {
    throw new DOMException(`Timed out after ${limitMs} ms`, 'TimeoutError');
  },
): Promise<Result | Fallback> {
  let timer: ReturnType<typeof setTimeout> | undefined;
  const timeout = new Promise((resolve) => {
    timer = setTimeout(resolve, limitMs);
  });
  try {
    return await Promise.race([work, timeout.then(onTimeout)]);
  } finally {
    clearTimeout(timer);
  }
}

const IDLE_GUESS_MS = 200;

/** Runs the work once the page has nothing better to do, at the latest after the limit. Returns the cancel function. */
export function whenIdle(work: () => void, limitMs?: number): () => void {
  const { requestIdleCallback, cancelIdleCallback } = globalThis as Partial<typeof globalThis>;
  if (requestIdleCallback && cancelIdleCallback) {
    const request = requestIdleCallback(work, { timeout: limitMs });
    return () => cancelIdleCallback(request);
  }
  // Safari doesn't tell.
  const timer = setTimeout(work, IDLE_GUESS_MS);
  return () => clearTimeout(timer);
}

const LONGEST_RETRY_MS = 30_000;

/**
 * The database ends a listener for good once it refuses it. This one starts again, after growing waits, until the
 * returned function stops it. `listen` calls `succeed` with its news and `fail` when it has ended.
 */
export function keepListening(listen: (succeed: () => void, fail: () => void) => () => void): () => void {
  let failures = 0;
  let stop = () => {};
  const start = () => {
    stop = listen(
      () => {
        failures = 0;
      },
      () => {
        stop();
        const timer = setTimeout(start, Math.min(1000 * 2 ** failures++, LONGEST_RETRY_MS));
        stop = () => clearTimeout(timer);
      },
    );
  };
  start();
  return () => stop();
}
