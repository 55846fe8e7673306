import { z } from 'zod';
import { lazyObject } from '@/renderer/data';
import { localStore } from '@/shared/localStore';
import { CLIENT_ID, discover, requestTokens } from './loginServer';
import { SessionError, SessionErrorCode } from './sessionError';
import { isFramed, markForFrame, signInFromFrame } from './signInWindow';
import { forgetLoginUser, storeTokens } from './tokenStore';

const SCOPE = 'openid profile email offline_access';

const RequestSchema = lazyObject(() => ({ nonce: z.string(), verifier: z.string(), returnTo: z.string() }));
const ClaimsSchema = lazyObject(() => ({
  iss: z.string(),
  sub: z.string(),
  aud: z.union([z.string(), z.array(z.string())]),
  exp: z.number(),
  nonce: z.string(),
}));

/** Leaves the page for the login server, which comes back with an answer for `completeSignIn`. */
export async function startSignIn(): Promise<void> {
  if (isFramed()) return signInFromFrame(createPageAddress);
  window.location.assign(await createPageAddress());
}

/** By this, a desktop app that has signed out tells the browser that takes over its sign-in. */
export const PASSWORD_MARK = '&prompt=login';

/**
 * The login server may still know the last user. After a sign-out the next one may be somebody else, and after a sign-in
 * that has failed it would only lead back to the same account.
 */
export function setAsksForPassword(asks: boolean): void {
  if (asks) localStore.setItem('asksForPassword', 'true');
  else localStore.removeItem('asksForPassword');
}

export const asksForPassword = () =>
  localStore.getItem('asksForPassword') !== null || window.location.hash.endsWith(PASSWORD_MARK);

async function createPageAddress(): Promise<URL> {
  const address = await createSignInAddress();
  if (asksForPassword()) address.searchParams.set('prompt', 'login');
  return address;
}

/** The login server's page, with a request that only this app can complete. */
export async function createSignInAddress(): Promise<URL> {
  const { authorization_endpoint } = await discover();
  const [id, nonce, verifier] = [createRandomText(), createRandomText(), createRandomText()];
  const state = isFramed() ? markForFrame(id) : id;
  const returnTo = window.location.hash.replace(PASSWORD_MARK, '');
  sessionStorage.setItem(requestKey(state), JSON.stringify({ nonce, verifier, returnTo }));
  const address = new URL(authorization_endpoint);
  address.search = new URLSearchParams({
    client_id: CLIENT_ID,
    response_type: 'code',
    scope: SCOPE,
    redirect_uri: getRedirectUri(),
    state,
    nonce,
    code_challenge: toBase64Url(await crypto.subtle.digest('SHA-256', new TextEncoder().encode(verifier))),
    code_challenge_method: 'S256',
  }).toString();
  return address;
}

/** Takes the login server's answer, stores the tokens it stands for and gives the route where the user wanted to go. */
export async function completeSignIn(answer: URLSearchParams): Promise<string> {
  const state = answer.get('state') ?? '';
  const stored = sessionStorage.getItem(requestKey(state));
  sessionStorage.removeItem(requestKey(state));
  const request = RequestSchema.safeParse(JSON.parse(stored ?? 'null'));
  if (!request.success)
    throw new SessionError(SessionErrorCode.INVALID_ANSWER, 'No sign-in was started here');
  const code = answer.get('code');
  if (!code) throw new SessionError(SessionErrorCode.LOGIN_REFUSED, `Login refused: ${answer.get('error')}`);
  const { nonce, verifier, returnTo } = request.data;
  const { tokens, idToken } = await requestTokens({
    grant_type: 'authorization_code',
    code,
    code_verifier: verifier,
    redirect_uri: getRedirectUri(),
  });
  const subject = await checkIdToken(idToken, nonce);
  forgetLoginUser();
  storeTokens({ ...tokens, subject });
  return returnTo;
}

const getRedirectUri = () => window.location.origin + window.location.pathname;

/**
 * Gives the login server's id of the user. The token came straight from there, so its claims are checked and its signature
 * needn't be.
 */
async function checkIdToken(idToken: string | undefined, nonce: string): Promise<string> {
  const { issuer } = await discover();
  const claims = ClaimsSchema.safeParse(readClaims(idToken));
  const isOurs =
    claims.success &&
    claims.data.iss === issuer &&
    [claims.data.aud].flat().includes(CLIENT_ID) &&
    claims.data.nonce === nonce;
  if (!isOurs)
    throw new SessionError(SessionErrorCode.INVALID_ANSWER, 'The ID token belongs to another sign-in');
  return claims.data.sub;
}

function readClaims(token = ''): unknown {
  try {
    const payload = token.split('.')[1]!.replaceAll('-', '+').replaceAll('_', '/');
    return JSON.parse(new TextDecoder().decode(Uint8Array.from(atob(payload), (char) => char.charCodeAt(0))));
  } catch {
    return undefined;
  }
}

const requestKey = (state: string) => `signIn.${state}`;
const createRandomText = () => toBase64Url(crypto.getRandomValues(new Uint8Array(32)).buffer);
const toBase64Url = (bytes: ArrayBuffer) =>
  btoa(String.fromCharCode(...new Uint8Array(bytes)))
    .replaceAll('+', '-')
    .replaceAll('/', '_')
    .replaceAll('=', '');
