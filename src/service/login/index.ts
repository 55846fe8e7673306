import { randomUUID } from 'node:crypto';
import { type IncomingMessage, ServerResponse } from 'node:http';
import type { JWK } from 'oidc-provider';
import { ownOriginsOf } from '../access';
import type { BackEnd } from '../backEnd';
import type { DemoPerson } from '../demo/people';
import { readBody } from '../http';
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
 * A standard OpenID Connect server below `/login`, for a public client with PKCE. Revoking the refresh token ends
 * the whole sign-in without the user's browser; `/login/session/end` does the same with it.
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
        post_logout_redirect_uris: [`${url}/`],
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
      rpInitiatedLogout: {
        enabled: true,
        logoutSource: (ctx, form) => {
          // The app has asked already: no second question.
          const confirmed = form.replace('</form>', '<input type="hidden" name="logout" value="yes"></form>');
          ctx.body = `<!doctype html><title>Signing out</title>${confirmed}<script>document.forms[0].submit()</script>`;
        },
      },
    },
    interactions: { url: (_ctx, { uid }) => `/login/interaction/${uid}` },
    clientBasedCORS: (_ctx, origin) => ownOriginsOf(url).includes(origin),
    issueRefreshToken: () => true,
    // A refresh token works once; when it comes back, the library takes it for stolen and ends the login.
    rotateRefreshToken: true,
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
  provider.Client.prototype.postLogoutRedirectUriAllowed = (address) => ownPages.includes(address);
  provider.on('grant.revoked', (ctx, grantId) => {
    store.endSessionsWithGrant(grantId);
    onSignInEnded(grantId);
    // The browser may have lost the session of that sign-in, and signed in anew for a page of the web site.
    void provider.Session.get(ctx).then((session) => session.destroy());
  });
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

  const backEnd: LoginBackEnd = {
    refusesRefresh: false,
    routes: Object.entries(STYLE_FILES).map(([name, { type, read }]) =>
      openRoute(`GET /login/${name}`, () => sendFile(type, read())),
    ),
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
      const { cookies } = provider.createContext(request, new ServerResponse(request));
      const id = cookies.get(provider.cookieName('session'));
      return id ? (await provider.Session.find(id))?.accountId : undefined;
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
