/*
 * Answers the sign-in calls that a cloud client sends, under paths that begin with the cloud's
 * host names. A custom token is exchanged for an ID token and a refresh token, and the refresh
 * token later yields a new pair. The lookup turns an ID token back into a user ID. Tokens carry
 * the state; besides them only the two settings on the back end matter, and they are read at each
 * request, so changing them takes effect at once.
 */
import type { IncomingMessage, ServerResponse } from 'node:http';
import type { BackEnd } from '../backEnd';
import { readBody, sendJson } from '../http';
import type { Tokens } from './tokens';

export interface AuthBackEnd extends BackEnd {
  /** How long an ID token lasts from now on. */
  tokenSeconds: number;
  /** While true, no ID token is renewed. */
  refusesRenewal: boolean;
}

const CUSTOM_TOKEN_SECONDS = 3600;

/**
 * `signIn` is copied from token to token, so it survives each renewal.
 */
export const createCustomToken = (tokens: Tokens, uid: string, signIn: string) =>
  tokens.issue({ sub: uid, signIn, use: 'custom' }, CUSTOM_TOKEN_SECONDS);

/** The cloud's sign-in as its client calls it: a custom token becomes an ID token, which is renewed from then on. */
export function createAuth(tokens: Tokens): AuthBackEnd {
  // The code appears both in the body and as the HTTP status.
  const refuse = (response: ServerResponse, message: string, code = 400) =>
    sendJson(response, { error: { code, message } }, code);

  // Refers to `backEnd`, which is defined further down; that works because it is only called once
  // requests arrive. The refresh token is issued without a lifetime, and the seconds are sent as a
  // string.
  const issue = ({ sub, signIn }: { sub: string; signIn: string }) => ({
    idToken: tokens.issue({ sub, signIn, use: 'id' }, backEnd.tokenSeconds),
    refreshToken: tokens.issue({ sub, signIn, use: 'refresh' }),
    expiresIn: String(backEnd.tokenSeconds),
  });

  async function renew(request: IncomingMessage, response: ServerResponse) {
    // This endpoint receives a form, unlike the others, which parse JSON.
    const form = new URLSearchParams((await readBody(request)).toString());
    const claims = tokens.read(form.get('refresh_token') ?? '', 'refresh');
    // A switched-off renewal looks to the client just like an expired token.
    if (!claims || backEnd.refusesRenewal) return refuse(response, 'TOKEN_EXPIRED');
    const { idToken, refreshToken, expiresIn } = issue(claims);
    return sendJson(response, {
      access_token: idToken,
      id_token: idToken,
      refresh_token: refreshToken,
      expires_in: expiresIn,
      token_type: 'Bearer',
      user_id: claims.sub,
    });
  }

  const backEnd: AuthBackEnd = {
    tokenSeconds: 3600,
    refusesRenewal: false,
    async handle(request, response, url) {
      if (url.pathname === '/securetoken.googleapis.com/v1/token') return renew(request, response);
      // False leaves the request to the next back end. From here on the path is ours, and each
      // branch has to answer.
      if (!url.pathname.startsWith('/identitytoolkit.googleapis.com/')) return false;
      const body: { token?: string; idToken?: string } = JSON.parse((await readBody(request)).toString());
      if (url.pathname.endsWith('/accounts:signInWithCustomToken')) {
        const claims = tokens.read(body.token, 'custom');
        return claims ? sendJson(response, issue(claims)) : refuse(response, 'INVALID_CUSTOM_TOKEN');
      }
      if (url.pathname.endsWith('/accounts:lookup')) {
        // Asks for the `id` use, as each step names the one kind of token it accepts.
        const claims = tokens.read(body.idToken, 'id');
        if (!claims) return refuse(response, 'INVALID_ID_TOKEN');
        return sendJson(response, { users: [{ localId: claims.sub }] });
      }
      // Other calls under this host get a clear 501 and don't fall through to another back end.
      return refuse(response, 'OPERATION_NOT_ALLOWED', 501);
    },
  };
  return backEnd;
}
