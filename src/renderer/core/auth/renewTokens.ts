import { within } from '../waiting';
import { tradeRefreshToken } from './loginServer';
import type { RenewalAnswer } from './renewalWorker';
import { SessionError, SessionErrorCode } from './sessionError';
import type { Tokens } from './tokenStore';

/** Whoever asks again later gets what the worker has brought meanwhile. */
const PATIENCE_MS = 40_000;

/**
 * Renews the login in a worker that outlives the page, where the browser has such: a page that is reloaded meanwhile would
 * never get the answer, and a strict server takes the old token only once.
 */
export function renewTokens(refreshToken: string): Promise<Tokens> {
  const worker = startWorker();
  const renewal = worker ? askWorker(worker, refreshToken) : tradeRefreshToken(refreshToken);
  return within(PATIENCE_MS, renewal).finally(() => worker?.port.close());
}

function startWorker(): SharedWorker | undefined {
  try {
    return new SharedWorker(new URL('./renewalWorker.ts', import.meta.url), {
      type: 'module',
      extendedLifetime: true,
    } as WorkerOptions);
  } catch {
    // Some browsers have none, others deny it to a frame.
    return undefined;
  }
}

const askWorker = (worker: SharedWorker, refreshToken: string) =>
  new Promise<Tokens>((resolve, reject) => {
    worker.onerror = () => tradeRefreshToken(refreshToken).then(resolve, reject);
    worker.port.onmessage = ({ data }: MessageEvent<RenewalAnswer>) => {
      if ('tokens' in data) resolve(data.tokens);
      else if (data.isRefusal) reject(new SessionError(SessionErrorCode.SESSION_EXPIRED, data.error));
      else reject(new Error(data.error));
    };
    worker.port.postMessage(refreshToken);
  });
