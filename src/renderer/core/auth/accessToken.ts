import { appLogger } from '../logging';
import { readOwnTokens } from './pageUser';
import { renewTokens } from './renewTokens';
import { SessionError, SessionErrorCode } from './sessionError';
import { handleSessionExpired } from './sessionExpiry';
import { readTokens, storeTokens, type Tokens } from './tokenStore';

/** A token that ends while its request is on the way is of no use. */
const MARGIN_MS = 30_000;

let renewing: Promise<void> | undefined;

/** A token that was refused has ended, whatever this computer's clock says. */
const isGood = ({ accessToken, expiresAt }: Tokens, refusedToken?: string) =>
  accessToken !== refusedToken && expiresAt - MARGIN_MS > Date.now();

/**
 * The login's access token, renewed when it is about to end or is the one that a service has refused. The source only
 * names the caller in the log.
 */
export async function getAccessToken(source = 'unknown', refusedToken?: string): Promise<string> {
  const tokens = readOwnTokens();
  if (!tokens) throw new SessionError(SessionErrorCode.SIGNED_OUT);
  if (isGood(tokens, refusedToken)) return tokens.accessToken;
  if (!renewing) appLogger.info(`Refreshing the access token for ${source}`);
  renewing ??= renew(tokens).finally(() => {
    renewing = undefined;
  });
  await renewing;
  // The user may have signed out by now.
  const renewed = readOwnTokens();
  if (!renewed) throw new SessionError(SessionErrorCode.SIGNED_OUT);
  return renewed.accessToken;
}

async function renew({ refreshToken, subject }: Tokens): Promise<void> {
  const isCurrent = () => readTokens()?.refreshToken === refreshToken;
  try {
    const renewed = await renewTokens(refreshToken);
    if (isCurrent()) storeTokens({ ...renewed, subject });
  } catch (error) {
    if (error instanceof SessionError && isCurrent()) handleSessionExpired();
    throw error;
  }
}
