/*
 * Signs a user in with HTTP requests alone, following the OAuth code flow with PKCE. A sign-in
 * link made by the service leads to a redirect that carries a code, and the code is then exchanged
 * for tokens together with the verifier whose hash was sent before.
 */
import { createHash, randomBytes } from 'node:crypto';
import type { BrowserContext } from 'playwright-core';
import type { Tokens } from '@/renderer/core/auth/tokenStore';
import type { Service } from '@/service';
import { LOGIN_CLIENT_ID } from '@/service/login';

/** What the app gets by a sign-in, without the two pages that the user sees for it. */
export async function requestLogin(
  { request }: BrowserContext,
  { login, people, url }: Service,
  user: string,
): Promise<Tokens> {
  // People are found by their full name, first name first. An unknown name fails right here, since
  // there is nothing to take the uid from.
  const { uid } = people.find(({ firstName, lastName }) => `${firstName} ${lastName}` === user)!;
  // 32 random bytes become 43 characters, the shortest verifier that PKCE allows. It stays here
  // until the exchange.
  const verifier = randomBytes(32).toString('base64url');
  // Sent in both steps, because a code is bound to the client and the redirect address it was
  // issued for.
  const client = { client_id: LOGIN_CLIENT_ID, redirect_uri: `${url}/` };
  // The request follows redirects, so the address of the final answer is the one with the code in
  // its query.
  const answer = await request.get(login.createSignInLink(uid), {
    params: {
      ...client,
      response_type: 'code',
      scope: 'openid profile email offline_access',
      code_challenge: createHash('sha256').update(verifier).digest('base64url'),
      code_challenge_method: 'S256',
    },
  });
  const code = new URL(answer.url()).searchParams.get('code')!;
  const form = { ...client, grant_type: 'authorization_code', code, code_verifier: verifier };
  const tokens = await (await request.post(`${url}/login/token`, { form })).json();
  // The lifetime arrives in seconds and is kept as a point in time in milliseconds: 3600 becomes
  // now plus 3,600,000.
  return {
    accessToken: tokens.access_token,
    refreshToken: tokens.refresh_token,
    expiresAt: Date.now() + tokens.expires_in * 1000,
    subject: uid,
  };
}
