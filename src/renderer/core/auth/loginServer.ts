import { z } from 'zod';
import { getBuildSettings, lazyObject } from '@/renderer/data';
import { SessionError, SessionErrorCode } from './sessionError';
import { findRenewal, keepRenewal, openRenewals, type Tokens } from './tokenStore';

export const CLIENT_ID = 'parlona-app';

const DiscoverySchema = lazyObject(() => ({
  issuer: z.string(),
  authorization_endpoint: z.url(),
  token_endpoint: z.url(),
  revocation_endpoint: z.url().optional(),
  end_session_endpoint: z.url().optional(),
}));
const TokenAnswerSchema = lazyObject(() => ({
  access_token: z.string(),
  refresh_token: z.string().optional(),
  id_token: z.string().optional(),
  expires_in: z.number().default(300),
}));

const ANSWER_LIMIT_MS = 15_000;
/** Codes and refresh tokens work once: an answer that is given up takes the login with it. */
const TOKENS_LIMIT_MS = 60_000;

const ask = (
  address: string,
  fields?: Record<string, string>,
  signal = AbortSignal.timeout(ANSWER_LIMIT_MS),
) =>
  fetch(address, {
    ...(fields && { method: 'POST', body: new URLSearchParams({ client_id: CLIENT_ID, ...fields }) }),
    signal,
  });

let discovery: Promise<z.output<typeof DiscoverySchema>> | undefined;

/** What the login server tells about itself, asked once. */
export function discover() {
  discovery ??= ask(`${getBuildSettings().VITE_LOGIN_BASE_URL}/.well-known/openid-configuration`)
    .then((response) => response.json())
    .then((answer) => DiscoverySchema.parse(answer))
    .catch((error) => {
      discovery = undefined;
      throw error;
    });
  return discovery;
}

/** Trades a code or a refresh token for new tokens. */
export async function requestTokens(
  fields: Record<string, string>,
): Promise<{ tokens: Tokens; idToken?: string }> {
  const { token_endpoint } = await discover();
  const response = await ask(token_endpoint, fields, AbortSignal.timeout(TOKENS_LIMIT_MS));
  // Only the login server's own refusal ends a login; a gateway that is down doesn't.
  if (response.status === 400 || response.status === 401) {
    throw new SessionError(SessionErrorCode.SESSION_EXPIRED, 'The login server refused to give tokens');
  }
  if (!response.ok) throw new Error(`The login server answered with status ${response.status}`);
  const answer = TokenAnswerSchema.parse(await response.json());
  const refreshToken = answer.refresh_token ?? fields.refresh_token;
  if (!refreshToken) {
    throw new SessionError(
      SessionErrorCode.INVALID_ANSWER,
      `The login server gave no refresh token: it must allow the client ${CLIENT_ID} the scope offline_access without a consent page`,
    );
  }
  return {
    idToken: answer.id_token,
    tokens: {
      accessToken: answer.access_token,
      refreshToken,
      expiresAt: Date.now() + answer.expires_in * 1000,
    },
  };
}

/**
 * Renews the login. A server that replaces the refresh token too may take a second use of the old one for a theft: the
 * window that comes second gets what the first one got.
 */
export async function tradeRefreshToken(refreshToken: string): Promise<Tokens> {
  const renewals = await openRenewals();
  return navigator.locks.request('login-token-refresh', async () => {
    const found = await findRenewal(renewals, refreshToken);
    // After a page that closed before its answer, the next may only come when the new access token has ended too.
    if (found && found.expiresAt > Date.now()) return found;
    const { tokens } = await requestTokens({
      grant_type: 'refresh_token',
      refresh_token: found?.refreshToken ?? refreshToken,
    });
    if (tokens.refreshToken !== refreshToken) {
      await keepRenewal(renewals, { usedToken: refreshToken, tokens });
    }
    return tokens;
  });
}

/**
 * Ends the login on the server without the user's browser. Not every server ends its own session by a refresh token,
 * and one that has may no longer know the token, so one of the two is enough. Where tokens can't be revoked, the user
 * can at least sign out here.
 */
export async function endLogin(refreshToken: string): Promise<void> {
  const { end_session_endpoint, revocation_endpoint } = await discover();
  // One limit for both: the user waits for them.
  const limit = AbortSignal.timeout(ANSWER_LIMIT_MS);
  const tell = async (address: string | undefined, fields: Record<string, string>) =>
    !!address && (await ask(address, fields, limit).catch(() => undefined))?.ok;
  const hasEndedSession = await tell(end_session_endpoint, { refresh_token: refreshToken });
  const hasRevoked = await tell(revocation_endpoint, {
    token: refreshToken,
    token_type_hint: 'refresh_token',
  });
  if (revocation_endpoint && !hasEndedSession && !hasRevoked)
    throw new Error('The login server did not end the login');
}
