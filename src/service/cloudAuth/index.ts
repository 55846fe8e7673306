/*
 * Offers the cloud's sign-in as three open routes. None of the handlers takes a person: the token
 * in the body tells who is calling. Signing in and renewing both end in `issue`, which makes a
 * fresh pair of ID and refresh token, while the lookup only reads. Handlers return plain objects
 * and refuse by throwing. The two settings on the back end are shared by all requests and read
 * anew each time.
 */
import { z } from 'zod';
import type { BackEnd } from '../backEnd';
import { Refusal } from '../http';
import { openRoute } from '../router';
import type { Tokens } from './tokens';

export interface CloudAuthBackEnd extends BackEnd {
  /** How long an ID token lasts from now on. */
  tokenSeconds: number;
  /** While true, no ID token is renewed. */
  refusesRenewal: boolean;
}

const CUSTOM_TOKEN_SECONDS = 3600;

/**
 * Starts the chain: `uid` becomes the subject that the later tokens carry on, together with
 * `signIn`.
 */
export const createCustomToken = (tokens: Tokens, uid: string, signIn: string) =>
  tokens.issue({ sub: uid, signIn, use: 'custom' }, CUSTOM_TOKEN_SECONDS);

/** The cloud's sign-in as its client calls it: a custom token becomes an ID token, which is renewed from then on. */
export function createCloudAuth(tokens: Tokens): CloudAuthBackEnd {
  // Returns the refusal and leaves the throwing to the caller, so TypeScript knows after each
  // check that the claims exist.
  const refuse = (message: string) => new Refusal(400, { error: { code: 400, message } });

  // Uses `backEnd` before its definition, which is fine as long as it is only called from
  // handlers. A changed `tokenSeconds` applies to the next ID token; those already issued keep
  // their lifetime.
  const issue = ({ sub, signIn }: { sub: string; signIn: string }) => ({
    idToken: tokens.issue({ sub, signIn, use: 'id' }, backEnd.tokenSeconds),
    refreshToken: tokens.issue({ sub, signIn, use: 'refresh' }),
    expiresIn: String(backEnd.tokenSeconds),
  });

  const backEnd: CloudAuthBackEnd = {
    tokenSeconds: 3600,
    refusesRenewal: false,
    routes: [
      openRoute(
        'POST /identitytoolkit.googleapis.com/v1/accounts:signInWithCustomToken',
        { body: z.object({ token: z.string() }) },
        ({ body }) => {
          // The second argument names the use a token was issued for: `custom` here, `id` for the
          // lookup and `refresh` for renewal.
          const claims = tokens.read(body.token, 'custom');
          if (!claims) throw refuse('INVALID_CUSTOM_TOKEN');
          return issue(claims);
        },
      ),
      openRoute(
        'POST /identitytoolkit.googleapis.com/v1/accounts:lookup',
        { body: z.object({ idToken: z.string() }) },
        ({ body }) => {
          const claims = tokens.read(body.idToken, 'id');
          if (!claims) throw refuse('INVALID_ID_TOKEN');
          return { users: [{ localId: claims.sub }] };
        },
      ),
      openRoute(
        'POST /securetoken.googleapis.com/v1/token',
        { body: z.object({ refresh_token: z.string() }) },
        ({ body }) => {
          const claims = tokens.read(body.refresh_token, 'refresh');
          // Both cases give the same message, so the client can't tell a refused renewal from a
          // bad token.
          if (!claims || backEnd.refusesRenewal) throw refuse('TOKEN_EXPIRED');
          // Renewal answers in snake case, unlike signing in, so the fields are renamed. The one
          // ID token fills both token fields, and the client gets a new refresh token as well.
          const { idToken, refreshToken, expiresIn } = issue(claims);
          return {
            access_token: idToken,
            id_token: idToken,
            refresh_token: refreshToken,
            expires_in: expiresIn,
            token_type: 'Bearer',
            user_id: claims.sub,
          };
        },
      ),
    ],
  };
  return backEnd;
}
