import { within } from '../waiting';
import { tradeRefreshToken } from './loginServer';
import type { RenewalAnswer } from './renewalWorker';
import { SessionError, SessionErrorCode } from './sessionError';
import type { Tokens } from './tokenStore';

/** Longer than the login server may take. */
const WORKER_LIMIT_MS = 40_000;

/**
 * Renews the login in a worker that outlives the page, where the browser has such: a page that is reloaded meanwhile would
 * never get the answer, and a strict server takes the old token only once.
 */
export function renewTokens(refreshToken: string): Promise<Tokens> {
  if (!globalThis.SharedWorker) return tradeRefreshToken(refreshToken);
  const worker = new SharedWorker(new URL('./renewalWorker.ts', import.meta.url), {
    type: 'module',
    extendedLifetime: true,
  } as WorkerOptions);
  const answer = new Promise<Tokens>((resolve, reject) => {
    worker.onerror = () => tradeRefreshToken(refreshToken).then(resolve, reject);
    worker.port.onmessage = ({ data }: MessageEvent<RenewalAnswer>) => {
      if ('tokens' in data) resolve(data.tokens);
      else if (data.isRefusal) reject(new SessionError(SessionErrorCode.SESSION_EXPIRED, data.error));
      else reject(new Error(data.error));
    };
  });
  worker.port.postMessage(refreshToken);
  return within(WORKER_LIMIT_MS, answer).finally(() => worker.port.close());
}
