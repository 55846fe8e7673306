import { createServer, type IncomingMessage, type ServerResponse } from 'node:http';
import type { AddressInfo } from 'node:net';
import { createApi } from './api';
import { type AuthBackEnd, createAuth, createCustomToken } from './auth';
import { Tokens } from './auth/tokens';
import type { BackEnd, Person, ServiceContext } from './backEnd';
import { PEOPLE } from './demo/people';
import { seedDocuments } from './demo/seedDocuments';
import { createDocuments, type DocumentBackEnd } from './documents';
import { RpcError } from './documents/rpcError';
import { createRules } from './documents/rules';
import { serveBuilt, serveLive } from './frontEnd';
import { createGateway, type GatewayBackEnd } from './gateway';
import { allowOrigin, bearerOf, sendEmpty, sendJson } from './http';
import { createLogin, type LoginBackEnd } from './login';
import { ZelPbx } from './pbx';
import { createPush, type PushBackEnd } from './push';
import { createRemoteConfig, type RemoteConfigBackEnd } from './remoteConfig';
import { Requests } from './requests';
import { State } from './state';

export interface ServiceOptions {
  /** 0 takes a free one. */
  port?: number;
  frontEnd?: 'built' | 'live';
  /** Folder in which everything is kept over a restart. */
  keepIn?: string;
  /** Folder in which only sign-ins are kept; the data starts afresh. */
  keepSignInsIn?: string;
  log?: (message: string) => void;
}

export interface Service {
  url: string;
  port: number;
  documents: DocumentBackEnd;
  auth: AuthBackEnd;
  login: LoginBackEnd;
  push: PushBackEnd;
  gateway: GatewayBackEnd;
  remoteConfig: RemoteConfigBackEnd;
  zelPbx: ZelPbx;
  requests: Requests;
  /** Cuts every connection without a word, as a broken network would. */
  dropConnections(): void;
  close(): Promise<void>;
}

export const PROJECT_ID = 'demo-parlona';
const SAVE_EVERY_MS = 2000;
/** Their answers need somebody signed in. */
const PROTECTED = /^\/(api|gateway|pendrel)\//;

export async function startService(options: ServiceOptions = {}): Promise<Service> {
  const { port: wantedPort = 4300, frontEnd = 'built', keepIn, keepSignInsIn, log = console.warn } = options;
  const server = createServer();
  await new Promise<void>((resolve, reject) => {
    server.once('error', reject);
    server.listen(wantedPort, '127.0.0.1', resolve);
  });
  const { port } = server.address() as AddressInfo;
  const url = `http://localhost:${port}`;

  const state = new State(keepIn ?? keepSignInsIn);
  const saved = await state.read();
  const tokens = new Tokens(saved.secrets.tokens, saved.endedSignIns);
  const requests = new Requests();

  /** Nobody at all is fine, a token that is no longer good isn't. */
  const readUid = (authorization?: string) => {
    const token = authorization?.replace(/^Bearer /, '');
    if (!token) return undefined;
    const claims = tokens.read(token, 'id');
    if (!claims) throw new RpcError('UNAUTHENTICATED', 'The token has ended');
    return claims.sub;
  };
  const documents = createDocuments(PROJECT_ID, createRules(PEOPLE), readUid);
  if (keepIn && saved.documents) documents.restore(saved.documents);
  else seedDocuments(documents);

  const callers = new WeakMap<IncomingMessage, { person: Person; signIn: string }>();
  const push = createPush();
  const auth = createAuth(tokens);
  const login = createLogin({
    url,
    people: PEOPLE,
    keys: saved.secrets.keys,
    cookieSecret: saved.secrets.cookies,
    saved: saved.signIns,
    onSignInEnded: (signIn) => tokens.endSignIn(signIn),
  });
  const context: ServiceContext & { push: PushBackEnd } = {
    url,
    port,
    push,
    documents,
    people: PEOPLE,
    personOf: (request) => callers.get(request)?.person,
    log,
  };
  const gateway = createGateway({
    ...context,
    createCustomToken: (request) => {
      const { person, signIn } = callers.get(request)!;
      return createCustomToken(tokens, person.uid, signIn);
    },
  });
  const remoteConfig = createRemoteConfig();
  const zelPbx = new ZelPbx(context);
  const backEnds: BackEnd[] = [
    documents,
    auth,
    login,
    remoteConfig,
    gateway,
    zelPbx,
    createApi(context),
    push,
    frontEnd === 'live' ? await serveLive(server) : serveBuilt(),
  ];

  /** The public API and the exchange for a cloud token take the login's access token, all else the cloud's. */
  async function identify(request: IncomingMessage, path: string) {
    const token = bearerOf(request) ?? '';
    const takesAccessToken = path.startsWith('/api/') || path === '/gateway/auth/firebase-token';
    const claims = tokens.read(token, 'id');
    const caller = takesAccessToken
      ? await login.readAccessToken(token)
      : claims && { uid: claims.sub, signIn: claims.signIn };
    const person = PEOPLE.find(({ uid }) => uid === caller?.uid);
    if (caller && person) callers.set(request, { person, signIn: caller.signIn });
    return !!person;
  }

  async function handle(request: IncomingMessage, response: ServerResponse) {
    const address = new URL(request.url ?? '/', url);
    allowOrigin(request, response);
    if (request.method === 'OPTIONS') return sendEmpty(response);
    const isProtected = PROTECTED.test(address.pathname) && address.pathname !== '/gateway/health';
    if (isProtected) await requests.record(request);
    if (await requests.intercept(request, response)) return true;
    if (isProtected && !(await identify(request, address.pathname))) {
      return sendJson(response, { message: 'Unauthorized' }, 401);
    }
    for (const backEnd of backEnds) {
      if (await backEnd.handle?.(request, response, address)) return true;
    }
    log(`Nothing answers ${request.method} ${address.pathname}`);
    return sendJson(response, { message: 'Not found' }, 404);
  }

  server.on('request', (request, response) => {
    handle(request, response).catch((error) => {
      console.error(`${request.method} ${request.url?.split('?')[0]} failed:`, error);
      if (response.headersSent) response.destroy();
      else sendJson(response, { message: 'Internal error' }, 500);
    });
  });
  server.on('upgrade', (request, socket, head) => {
    const address = new URL(request.url ?? '/', url);
    if (backEnds.some((backEnd) => backEnd.upgrade?.(request, socket, head, address))) return;
    log(`Nothing takes the socket ${address.pathname}`);
    socket.destroy();
  });

  const save = () =>
    state.write({
      secrets: saved.secrets,
      signIns: login.save(),
      endedSignIns: tokens.endedSignIns(),
      documents: keepIn ? documents.dump() : undefined,
    });
  save();
  const saving = setInterval(save, SAVE_EVERY_MS).unref();

  return {
    url,
    port,
    documents,
    auth,
    login,
    push,
    gateway,
    remoteConfig,
    zelPbx,
    requests,
    dropConnections: () => server.closeAllConnections(),
    async close() {
      clearInterval(saving);
      save();
      // No new connections first, then the word to the clients: they come back as soon as somebody listens again.
      const closed = new Promise((resolve) => server.close(resolve));
      for (const backEnd of backEnds) await backEnd.close?.();
      setTimeout(() => server.closeAllConnections(), 50);
      await closed;
    },
  };
}
