import { randomUUID } from 'node:crypto';
import { type IncomingMessage, ServerResponse } from 'node:http';
import type { JWK } from 'oidc-provider';
import { z } from 'zod';
import { ownOriginsOf } from '../access';
import type { BackEnd } from '../backEnd';
import type { DemoPerson } from '../demo/people';
import { Refusal, readBody } from '../http';
import { openRoute, sendFile } from '../router';
import type { Keep } from '../state';
import { loadProvider } from './loadProvider';
import { renderLoginPage, STYLE_FILES } from './loginPage';
import { SignInStore } from './signInStore';

export const LOGIN_CLIENT_ID = 'parlona-app';
/** The one page of the web site that asks for a login. */
export const TEAMS_PAGE = '/web-app/external-presence/microsoft/redirect';

export interface LoginBackEnd extends BackEnd {
  /** While true, no access token is renewed. */
  refusesRefresh: boolean;
  /** True as with strict servers: a refresh token works once. */
  replacesRefreshTokens: boolean;
  /** Whether the app gets a refresh token though it doesn't have the user asked for consent. */
  allowsOfflineAccess: boolean;
  /** Ends somebody's sign-ins from the server's side; their tokens stop working at once. */
  endSessions(uid: string): void;
  /** An address that signs this person in once, without the login page; used to hand a sign-in over. */
  createSignInLink(uid: string): string;
  /** Who is signed in at the login server in the browser that asks. */
  readSession(request: IncomingMessage): Promise<string | undefined>;
  /** Goes on to this page once somebody is signed in; with `prompt`, the login page asks in any case. */
  createLoginAddress(page: string, prompt?: 'login'): string;
  /** Who an access token belongs to, and the sign-in it comes from. */
  readAccessToken(token: string): Promise<{ sub: string; signIn: string } | undefined>;
}

interface Options {
  url: string;
  people: readonly DemoPerson[];
  keys: JWK[];
  cookieSecret: string;
  keep: Keep;
  onSignInEnded(signIn: string): void;
}

const DAY_SECONDS = 24 * 3600;
const LINK_LIFETIME_MS = 60_000;

/**
 * A standard OpenID Connect server below `/login`, for a public client with PKCE, and as strict as they come. Revoking
 * a refresh token ends its sign-in, but leaves the browser's session, which only `/login/session/end` ends.
 */
export async function createLogin(options: Options): Promise<LoginBackEnd> {
  const { url, people, keys, cookieSecret, keep, onSignInEnded } = options;
  const Provider = await loadProvider();
  const store = new SignInStore(keep('signIns', new Map()));
  const provider = new Provider(`${url}/login`, {
    adapter: store.createAdapter,
    jwks: { keys },
    cookies: { keys: [cookieSecret] },
    clients: [
      {
        client_id: LOGIN_CLIENT_ID,
        token_endpoint_auth_method: 'none',
        grant_types: ['authorization_code', 'refresh_token'],
        response_types: ['code', 'none'],
        redirect_uris: [`${url}/`],
        id_token_signed_response_alg: 'ES256',
      },
    ],
    scopes: ['openid', 'profile', 'email', 'offline_access'],
    extraParams: ['login_token'],
    claims: { openid: ['sub'], profile: ['name', 'given_name', 'family_name'], email: ['email'] },
    features: {
      devInteractions: { enabled: false },
      revocation: {
        enabled: true,
        allowedPolicy: (_ctx, client, token) => token.clientId === client.clientId,
      },
    },
    interactions: { url: (_ctx, { uid }) => `/login/interaction/${uid}` },
    clientBasedCORS: (_ctx, origin) => ownOriginsOf(url).includes(origin),
    issueRefreshToken: (_ctx, _client, code) =>
      backEnd.allowsOfflineAccess || code.scopes.has('offline_access'),
    // When a replaced one comes back, the library takes it for stolen and ends the login.
    rotateRefreshToken: () => backEnd.replacesRefreshTokens,
    ttl: {
      AccessToken: 3600,
      IdToken: 3600,
      Interaction: 3600,
      Grant: 30 * DAY_SECONDS,
      RefreshToken: 30 * DAY_SECONDS,
      Session: 30 * DAY_SECONDS,
    },
    findAccount: (_ctx, uid, token) => {
      if (token?.kind === 'RefreshToken' && backEnd.refusesRefresh) return undefined;
      const person = people.find((each) => each.uid === uid);
      return (
        person && {
          accountId: uid,
          claims: () => ({
            sub: uid,
            email: person.email,
            name: `${person.firstName} ${person.lastName}`,
            given_name: person.firstName,
            family_name: person.lastName,
          }),
        }
      );
    },
    // It is the product's own app, so nobody is asked for consent.
    loadExistingGrant: async (ctx) => {
      const { client, session, result } = ctx.oidc;
      const known = result?.consent?.grantId ?? session?.grantIdFor(client!.clientId);
      const existing = known && (await ctx.oidc.provider.Grant.find(known));
      if (existing) return existing;
      const grant = new ctx.oidc.provider.Grant({
        clientId: client!.clientId,
        accountId: session!.accountId,
      });
      grant.addOIDCScope('openid profile email offline_access');
      await grant.save();
      return grant;
    },
  });
  const ownOrigins = ownOriginsOf(url);
  const ownPages = ownOrigins.flatMap((origin) => [`${origin}/`, `${origin}/index.html`]);
  provider.Client.prototype.redirectUriAllowed = (address) =>
    [...ownPages, 'parlona://login-redirect'].includes(address) ||
    ownOrigins.some((origin) => address.startsWith(`${origin}${TEAMS_PAGE}?`));
  provider.on('grant.revoked', (_ctx, grantId) => onSignInEnded(grantId));
  provider.on('server_error', (_ctx, error) => console.error(error));
  const handleProtocol = provider.callback();

  const links = new Map<string, { uid: string; endsAt: number }>();
  const takeLink = (token: unknown) => {
    const link = links.get(String(token));
    links.delete(String(token));
    return link && link.endsAt > Date.now() ? link.uid : undefined;
  };
  const finish = (request: IncomingMessage, response: ServerResponse, accountId: string) =>
    provider.interactionFinished(request, response, { login: { accountId }, consent: {} });

  async function handleInteraction(request: IncomingMessage, response: ServerResponse) {
    if (request.method !== 'POST') {
      const { params } = await provider.interactionDetails(request, response);
      const linkedUid = takeLink(params.login_token);
      if (linkedUid) return finish(request, response, linkedUid);
      response.setHeader('content-type', 'text/html; charset=utf-8');
      response.end(renderLoginPage(request.url!, people));
      return;
    }
    const uid = new URLSearchParams((await readBody(request)).toString()).get('uid');
    const person = people.find((each) => each.uid === uid);
    if (person) await finish(request, response, person.uid);
    else await provider.interactionFinished(request, response, { error: 'access_denied' });
  }

  const findSession = async (request: IncomingMessage) => {
    const { cookies } = provider.createContext(request, new ServerResponse(request));
    const id = cookies.get(provider.cookieName('session'));
    return id ? provider.Session.find(id) : undefined;
  };

  const backEnd: LoginBackEnd = {
    refusesRefresh: false,
    replacesRefreshTokens: true,
    allowsOfflineAccess: true,
    routes: [
      ...Object.entries(STYLE_FILES).map(([name, { type, read }]) =>
        openRoute(`GET /login/${name}`, () => sendFile(type, read())),
      ),
      openRoute(
        'POST /login/session/end',
        { body: z.object({ client_id: z.literal(LOGIN_CLIENT_ID), refresh_token: z.string() }) },
        async ({ body, request }) => {
          const token = await provider.RefreshToken.find(body.refresh_token);
          if (!token?.grantId) throw new Refusal(400, { error: 'invalid_grant' });
          store.endSignIn(token.grantId);
          onSignInEnded(token.grantId);
          // The browser may have lost the session of that sign-in, and signed in anew for a page of the web site.
          await (await findSession(request))?.destroy();
        },
      ),
    ],
    async handle(request, response, { pathname }) {
      if (!pathname.startsWith('/login/')) return false;
      if (pathname.startsWith('/login/interaction/')) {
        await handleInteraction(request, response).catch(() => {
          response.writeHead(302, { location: '/' }).end(); // an old login page: the app starts a new one
        });
        return true;
      }
      // The library reads from the difference of the two addresses that it lives below a path.
      Object.assign(request, { originalUrl: request.url, url: request.url!.slice('/login'.length) });
      await handleProtocol(request, response);
      return true;
    },
    endSessions(uid) {
      for (const grantId of store.endSessionsOf(uid)) onSignInEnded(grantId);
    },
    createSignInLink(uid) {
      const token = randomUUID();
      links.set(token, { uid, endsAt: Date.now() + LINK_LIFETIME_MS });
      return `${url}/login/auth?prompt=login&login_token=${token}`;
    },
    async readSession(request) {
      return (await findSession(request))?.accountId;
    },
    createLoginAddress(page, prompt) {
      const query = {
        client_id: LOGIN_CLIENT_ID,
        response_type: 'none',
        scope: 'openid',
        redirect_uri: page,
      };
      return `/login/auth?${new URLSearchParams({ ...query, ...(prompt && { prompt }) })}`;
    },
    async readAccessToken(token) {
      const found = await provider.AccessToken.find(token);
      return found?.grantId ? { sub: found.accountId, signIn: found.grantId } : undefined;
    },
  };
  return backEnd;
}
