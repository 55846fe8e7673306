import { appLogger } from '../logging';
import { requestTokens } from './loginServer';
import { SessionError, SessionErrorCode } from './sessionError';
import { handleSessionExpired } from './sessionExpiry';
import { readTokens, storeTokens, type Tokens } from './tokenStore';

/** A token that ends while its request is on the way is of no use. */
const MARGIN_MS = 30_000;

let refreshing: Promise<string> | undefined;

const isValid = ({ expiresAt }: Tokens) => expiresAt - MARGIN_MS > Date.now();

/** The login's access token; the source only names the caller in the log. */
export async function getAccessToken(source = 'unknown'): Promise<string> {
  const tokens = readTokens();
  if (!tokens) throw new SessionError(SessionErrorCode.SIGNED_OUT);
  return isValid(tokens) ? tokens.accessToken : refreshAccessToken(source);
}

/** One refresh at a time: whoever asks meanwhile gets the same result. */
export function refreshAccessToken(source: string): Promise<string> {
  if (!refreshing) appLogger.info(`Refreshing the access token for ${source}`);
  refreshing ??= refresh().finally(() => {
    refreshing = undefined;
  });
  return refreshing;
}

async function refresh(): Promise<string> {
  const before = readTokens();
  // Windows share the login: the one that comes second finds the first one's new token.
  return navigator.locks.request('login-token-refresh', async () => {
    const tokens = readTokens();
    if (!tokens) throw new SessionError(SessionErrorCode.SIGNED_OUT);
    if (tokens.accessToken !== before?.accessToken && isValid(tokens)) return tokens.accessToken;
    try {
      const { tokens: renewed } = await requestTokens({
        grant_type: 'refresh_token',
        refresh_token: tokens.refreshToken,
      });
      // Someone may have signed out in the meantime.
      if (readTokens()?.refreshToken === tokens.refreshToken) storeTokens(renewed);
      return renewed.accessToken;
    } catch (error) {
      if (error instanceof SessionError) handleSessionExpired();
      throw error;
    }
  });
}
