import type { IncomingMessage } from 'node:http';
import { keepAccountsInStep } from './accounts/keepAccountsInStep';
import { createApi } from './api';
import { createAuth, createCustomToken } from './auth';
import { Tokens } from './auth/tokens';
import type { Person, ServiceContext } from './backEnd';
import { createContent } from './content';
import { PEOPLE } from './demo/people';
import { seedDocuments } from './demo/seedDocuments';
import { createDocuments, type DocumentBackEnd } from './documents';
import { RpcError } from './documents/rpcError';
import { createRules } from './documents/rules';
import { createFunctions } from './functions';
import { createGateway } from './gateway';
import { bearerOf } from './http';
import { createLogin } from './login';
import { ClassicPbx, ZelPbx } from './pbx';
import { createPendrel } from './pendrel';
import { createPush, type PushBackEnd } from './push';
import { createRemoteConfig } from './remoteConfig';
import type { SavedState, Secrets } from './state';
import { createStorage } from './storage';

export const PROJECT_ID = 'demo-parlona';

interface Options {
  url: string;
  port: number;
  saved: SavedState & { secrets: Secrets };
  log(message: string): void;
}

/** Every part of the service, joined where one needs another. They are asked in this order. */
export async function createBackEnds({ url, port, saved, log }: Options) {
  const tokens = new Tokens(saved.secrets.tokens, saved.endedSignIns);
  const findPerson = (uid: string | undefined) => PEOPLE.find((person) => person.uid === uid);
  const personOfToken = (token: string | undefined) => findPerson(tokens.read(token, 'id')?.sub);

  /** Nobody at all is fine, a token that is no longer good isn't. */
  const readUid = (authorization?: string) => {
    if (!authorization) return undefined;
    const person = personOfToken(authorization.replace('Bearer ', ''));
    if (!person) throw new RpcError('UNAUTHENTICATED', 'The token has ended');
    return person.uid;
  };
  const rules = createRules(PEOPLE, (uid) => documents.get(`users/${uid}`)?.assistantIds);
  const documents: DocumentBackEnd = createDocuments(PROJECT_ID, rules, readUid);
  if (saved.documents) documents.restore(saved.documents);
  else seedDocuments(documents);
  keepAccountsInStep(documents);

  const callers = new WeakMap<IncomingMessage, { person: Person; signIn: string }>();
  const push = createPush();
  const login = await createLogin({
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
  const zelPbx = new ZelPbx(context);
  const backEnds = {
    documents,
    auth: createAuth(tokens),
    login,
    remoteConfig: createRemoteConfig(),
    zelPbx,
    classicPbx: new ClassicPbx(context),
    gateway: createGateway({
      ...context,
      createCustomToken(request) {
        const { person, signIn } = callers.get(request)!;
        return createCustomToken(tokens, person.uid, signIn);
      },
      createSignInLink: login.createSignInLink,
    }),
    api: createApi({ ...context, credentialsFor: (webUserId) => zelPbx.credentialsFor(webUserId) }),
    storage: createStorage((token) => !!personOfToken(token)),
    functions: createFunctions(PROJECT_ID, personOfToken, log),
    pendrel: createPendrel(context),
    content: createContent(),
    push,
  };

  return {
    backEnds,
    /** The public API and the exchange for a cloud token take the login's access token, all else the cloud's. */
    async identify(request: IncomingMessage, path: string): Promise<boolean> {
      const token = bearerOf(request) ?? '';
      const takesAccessToken = path.startsWith('/api/') || path === '/gateway/auth/firebase-token';
      const caller = takesAccessToken ? await login.readAccessToken(token) : tokens.read(token, 'id');
      const person = findPerson(caller?.sub);
      if (!caller || !person) return false;
      callers.set(request, { person, signIn: caller.signIn });
      return true;
    },
    save: (withDocuments: boolean): SavedState => ({
      secrets: saved.secrets,
      signIns: login.save(),
      endedSignIns: tokens.endedSignIns(),
      documents: withDocuments ? documents.dump() : undefined,
    }),
  };
}

export type BackEnds = Awaited<ReturnType<typeof createBackEnds>>['backEnds'];
