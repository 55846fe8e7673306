import { appLogger } from '../logging';
import { requestTokens } from './loginServer';
import { SessionError, SessionErrorCode } from './sessionError';
import { handleSessionExpired } from './sessionExpiry';
import { findRenewal, keepRenewal, readTokens, storeTokens, type Tokens } from './tokenStore';

/** A token that ends while its request is on the way is of no use. */
const MARGIN_MS = 30_000;

let renewing: Promise<string> | undefined;

/** A token that was refused has ended, whatever this computer's clock says. */
const isGood = ({ accessToken, expiresAt }: Tokens, refusedToken?: string) =>
  accessToken !== refusedToken && expiresAt - MARGIN_MS > Date.now();

/**
 * The login's access token, renewed when it is about to end or is the one that a service has refused. The source only
 * names the caller in the log.
 */
export async function getAccessToken(source = 'unknown', refusedToken?: string): Promise<string> {
  const tokens = readTokens();
  if (!tokens) throw new SessionError(SessionErrorCode.SIGNED_OUT);
  if (isGood(tokens, refusedToken)) return tokens.accessToken;
  if (!renewing) appLogger.info(`Refreshing the access token for ${source}`);
  renewing ??= renew(tokens.accessToken).finally(() => {
    renewing = undefined;
  });
  return renewing;
}

/** The login server may replace the refresh token too, and take a second use of the old one for a theft. */
const renew = (endedToken: string): Promise<string> =>
  navigator.locks.request('login-token-refresh', async () => {
    const stored = readTokens();
    if (!stored) throw new SessionError(SessionErrorCode.SIGNED_OUT);
    // Windows share the login: the one that comes second finds the first one's new token.
    const found = await findRenewal(stored.refreshToken);
    if (found) storeTokens(found);
    const tokens = found ?? stored;
    if (isGood(tokens, endedToken)) return tokens.accessToken;
    try {
      const { tokens: renewed } = await requestTokens({
        grant_type: 'refresh_token',
        refresh_token: tokens.refreshToken,
      });
      await keepRenewal({ usedToken: tokens.refreshToken, tokens: renewed });
      // Someone may have signed out in the meantime.
      if (readTokens()?.refreshToken === tokens.refreshToken) storeTokens(renewed);
      return renewed.accessToken;
    } catch (error) {
      if (error instanceof SessionError) handleSessionExpired();
      throw error;
    }
  });
