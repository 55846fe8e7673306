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
