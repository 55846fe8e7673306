/*
 * Builds the parts of the service and hands each the ones it depends on, so the order of the
 * statements matters. Tokens and documents come first, then the shared context, then the parts
 * that take the context. Two kinds of token meet here: the login's access token and the cloud's id
 * token. Both lead to a person in PEOPLE and to a sign-in, and when a sign-in ends, the cloud
 * tokens tied to it stop working too.
 */
import type { IncomingMessage } from 'node:http';
import { Blocklist } from './accounts/Blocklist';
import { keepAccountsInStep } from './accounts/keepAccountsInStep';
import { Presence } from './accounts/Presence';
import { createAgentApi } from './agents';
import { createApi } from './api';
import { AudioFiles } from './audio/AudioFiles';
import type { ServiceContext } from './backEnd';
import { createCloudAuth, createCustomToken } from './cloudAuth';
import { Tokens } from './cloudAuth/tokens';
import { createConsents } from './consent';
import { createContent } from './content';
import { seedTranscripts } from './demo/assistants';
import { PEOPLE } from './demo/people';
import { seedDocuments } from './demo/seedDocuments';
import { createDocuments, type DocumentBackEnd } from './documents';
import { RpcError } from './documents/rpcError';
import { createRules } from './documents/rules';
import { createFunctions } from './functions';
import { createGateway } from './gateway';
import { bearerOf } from './http';
import { createLogin } from './login';
import { ClassicPbx, endLostWork, ZelPbx } from './pbx';
import { createPendrel } from './pendrel';
import { createPush } from './push';
import { createRemoteConfig } from './remoteConfig';
import type { Requests } from './requests';
import type { Caller } from './router';
import { createSecrets } from './secrets';
import type { State } from './state';
import { createStorage } from './storage';
import { Timers } from './Timers';
import { createTeams } from './teams';

const PROJECT_ID = 'demo-parlona';

interface Options {
  url: string;
  port: number;
  state: State;
  requests: Requests;
  log(message: string): void;
}

/** Every part of the service, joined where one needs another. They are asked in this order. */
export async function createBackEnds({ url, port, state, requests, log }: Options) {
  const { keep, keepWithSignIns } = state;
  const secrets = keepWithSignIns('secrets', await createSecrets());
  // The set of ended sign-ins is kept beside the secret: with the secret alone, tokens of an ended
  // sign-in would pass again after a restart.
  const tokens = new Tokens(secrets.tokens, keepWithSignIns('endedSignIns', new Set()));
  const findPerson = (uid: string | undefined) => PEOPLE.find((person) => person.uid === uid);
  // Reads id tokens only. A custom or refresh token gives undefined, just as one that is expired,
  // has a wrong signature or belongs to an ended sign-in.
  const personOfToken = (token: string | undefined) => findPerson(tokens.read(token, 'id')?.sub);

  /** Nobody at all is fine, a token that is no longer good isn't. */
  const readUid = (authorization?: string) => {
    if (!authorization) return undefined;
    // Cuts out the first "Bearer "; a header without it is taken as the token itself.
    const person = personOfToken(authorization.replace('Bearer ', ''));
    if (!person) throw new RpcError('UNAUTHENTICATED', 'The token has ended');
    return person.uid;
  };
  // Rules and documents need each other. The arrow looks at documents only when it is called, so
  // it must not be called before the next statement has finished.
  const rules = createRules(PEOPLE, (uid) => documents.get(`users/${uid}`)?.assistantIds);
  const documents: DocumentBackEnd = createDocuments({
    projectId: PROJECT_ID,
    rules,
    readUid,
    keep,
    requests,
  });
  // Having no users is the sign of a fresh start. Otherwise the documents come from an earlier
  // run, and endLostWork gets the time at which that was saved.
  if (documents.list('users').length === 0) seedDocuments(documents);
  else endLostWork(documents, state.savedAt);

  const push = createPush();
  keepAccountsInStep(documents, push);
  const timers = new Timers();
  const login = await createLogin({
    url,
    people: PEOPLE,
    keys: secrets.keys,
    cookieSecret: secrets.cookies,
    keep: keepWithSignIns,
    onSignInEnded: (signIn) => {
      // The sign-in is marked as ended before the streams are checked; the other way round, a
      // check would still find its token good.
      tokens.endSignIn(signIn);
      documents.checkStreams();
    },
  });
  // One object shared by the parts below, so they all work on the same push, presence, blocklist
  // and timers.
  const context: ServiceContext = {
    url,
    port,
    push,
    documents,
    audioFiles: new AudioFiles(documents, keep),
    people: PEOPLE,
    presence: new Presence(documents, PEOPLE),
    blocklist: new Blocklist(keep),
    keep,
    later: timers.later,
    log,
  };
  const zelPbx = new ZelPbx(context, secrets.sip);
  const consents = createConsents(context);
  const storage = createStorage(context, personOfToken);
  if (storage.files.size === 0) seedTranscripts(storage);
  const pendrel = createPendrel(context, consents);
  // Takes an event out of the three places that go by its path. The gateway and the API both get
  // this function, so a deletion through either reaches all three.
  function deleteEvent(eventPath: string) {
    pendrel.callLogs.delete(eventPath);
    context.audioFiles.forget(eventPath);
    documents.delete(eventPath);
  }
  // The order of these keys is the order in which the parts are asked, so moving one can change
  // which part answers.
  const backEnds = {
    documents,
    cloudAuth: createCloudAuth(tokens),
    login,
    remoteConfig: createRemoteConfig(),
    zelPbx,
    classicPbx: new ClassicPbx(context),
    gateway: createGateway({
      ...context,
      deleteEvent,
      // Ties the custom token to the caller's sign-in, so that it ends together with it.
      createCustomToken: ({ person, signIn }) => createCustomToken(tokens, person.uid, signIn),
      createSignInLink: login.createSignInLink,
    }),
    api: createApi({
      ...context,
      deleteEvent,
      // Wrapped in an arrow so that the method keeps zelPbx as its this.
      credentialsFor: (webUserId) => zelPbx.credentialsFor(webUserId),
    }),
    storage,
    agentApi: createAgentApi(context),
    functions: createFunctions(PROJECT_ID, context),
    consents,
    pendrel,
    teams: createTeams(context, consents, login, personOfToken),
    content: createContent(),
    push,
    timers,
  };

  return {
    backEnds,
    /** The public API and the exchange for a cloud token take the login's access token, all else the cloud's. */
    async identify(request: IncomingMessage, address: string): Promise<Caller | undefined> {
      const token = bearerOf(request) ?? '';
      // The address is the method, a space and the path. The space in ' /api/' ties the match to
      // the start of the path: "GET /api/x" matches, "GET /gateway/api/x" doesn't.
      const takesAccessToken = address.includes(' /api/') || address === 'POST /gateway/auth/firebase-token';
      const claims = takesAccessToken ? await login.readAccessToken(token) : tokens.read(token, 'id');
      const person = findPerson(claims?.sub);
      // A caller needs both good claims and a known person; without either the result is
      // undefined, not an error.
      return claims && person && { person, signIn: claims.signIn };
    },
  };
}

/**
 * Derived from the function, so a part added to backEnds shows up here by itself.
 */
export type BackEnds = Awaited<ReturnType<typeof createBackEnds>>['backEnds'];
