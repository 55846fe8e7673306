/*
 * Trades each refresh token that a page posts to its port and posts one answer back.
 */
import { tradeRefreshToken } from './loginServer';
import { SessionError } from './sessionError';
import type { Tokens } from './tokenStore';

/** To a refresh token. */
export type RenewalAnswer = { tokens: Tokens } | { error: string; isRefusal: boolean };

addEventListener('connect', (event) => {
  const [port] = (event as MessageEvent).ports;
  port!.onmessage = async ({ data }: MessageEvent<string>) => {
    // A failure is answered too, with a flag because a posted error loses its class.
    const answer: RenewalAnswer = await tradeRefreshToken(data).then(
      (tokens) => ({ tokens }),
      (error) => ({ error: String(error), isRefusal: error instanceof SessionError }),
    );
    port!.postMessage(answer);
  };
});
