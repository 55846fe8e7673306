/*
 * Lets tests talk to the service over plain HTTP, with no browser between. `Client.signIn` goes
 * through the whole login: the login page gives a code, the code gives tokens, and the access
 * token gives a custom token that is exchanged for the ID token. From then on requests pass
 * through `ask`, which picks the token for the path and keeps the cookies. Writing documents,
 * uploading and listening build on it, and `queryOf` makes targets for `listen`.
 */
import { createHash } from 'node:crypto';
import { onTestFinished } from 'vitest';
import { type Service, type ServiceOptions, startService } from '@/service';
import { toFields } from '@/service/documents/plain';
import { LOGIN_CLIENT_ID } from '@/service/login';

export const DOCUMENTS = 'projects/demo-parlona/databases/(default)/documents';
export const LISTEN = '/google.firestore.v1.Firestore/Listen/channel';
/**
 * The login address carries only the SHA-256 hash of this, and the token request carries the text
 * itself, so both have to use the same constant. PKCE asks for at least 43 characters.
 */
const VERIFIER = 'v'.repeat(43);

/** Without pages, and without a word about what it refuses. */
export const startBareService = (options?: ServiceOptions) =>
  startService({ port: 0, frontEnd: {}, log: () => {}, ...options });

/**
 * `redirect_uri` has to be the one named again when the code is exchanged; `signIn` uses the
 * service's root for both.
 */
export const loginAddress = (redirect_uri: string) =>
  `/login/auth?${new URLSearchParams({
    client_id: LOGIN_CLIENT_ID,
    response_type: 'code',
    scope: 'openid',
    redirect_uri,
    code_challenge: createHash('sha256').update(VERIFIER).digest('base64url'),
    code_challenge_method: 'S256',
  })}`;

/** Somebody who speaks to the service without the app, and so can say anything. */
export class Client {
  /**
   * Empty until `signIn` has filled them in; with an empty token `ask` leaves the authorization
   * header out.
   */
  #accessToken = '';
  #refreshToken = '';
  #idToken = '';
  readonly #cookies = new Map<string, string>();

  constructor(readonly url: string) {}

  /**
   * A constructor can't wait for requests, so a client that is signed in comes from here.
   */
  static async signIn({ url }: Service, uid: string): Promise<Client> {
    const client = new Client(url);
    const answer = await client.passLoginPage(loginAddress(`${url}/`), uid);
    const form = new URLSearchParams({
      client_id: LOGIN_CLIENT_ID,
      grant_type: 'authorization_code',
      code: answer.searchParams.get('code')!,
      code_verifier: VERIFIER,
      redirect_uri: `${url}/`,
    });
    const tokens = await client.read('POST /login/token', form);
    client.#accessToken = tokens.access_token;
    client.#refreshToken = tokens.refresh_token;
    // Needs the access token set above. The answer is passed on unchanged as the body of the next
    // request, whose ID token serves most other paths.
    const token = await client.read('POST /gateway/auth/firebase-token');
    const signIn = 'POST /identitytoolkit.googleapis.com/v1/accounts:signInWithCustomToken';
    client.#idToken = (await client.read(signIn, token)).idToken;
    return client;
  }

  /** Where the login server leads back to, after somebody was chosen on its page. */
  async passLoginPage(address: string, uid: string): Promise<URL> {
    // Three redirects in a row: the address leads to the login page, posting the `uid` there leads
    // to a further path, and that one leads back to the app. The last address is returned without
    // being visited, as its query holds the code.
    const page = await this.#follow(`GET ${address}`);
    const { pathname } = await this.#follow(`POST ${page.pathname}`, new URLSearchParams({ uid }));
    return this.#follow(`GET ${pathname}`);
  }

  async #follow(address: string, form?: URLSearchParams): Promise<URL> {
    return new URL((await this.ask(address, form)).headers.get('location')!, this.url);
  }

  signOut(): Promise<Response> {
    const form = new URLSearchParams({ client_id: LOGIN_CLIENT_ID, refresh_token: this.#refreshToken });
    return this.ask('POST /login/session/end', form);
  }

  /**
   * The tokens stay, so later requests still carry them.
   */
  loseCookies() {
    this.#cookies.clear();
  }

  /** Texts and forms are sent as they are, anything else as JSON. */
  async ask(address: string, body?: unknown, headers: Record<string, string> = {}): Promise<Response> {
    // The address is a method and a path with one space between, as in "GET /login/auth"; the path
    // itself mustn't contain a space.
    const [method, path] = address.split(' ') as [string, string];
    // "/api/…" and the request for the custom token go with the access token, paths under
    // "/login/" with none, and others, such as "/v1/…", with the ID token.
    const apiToken = /^\/api\/|firebase-token$/.test(path) ? this.#accessToken : this.#idToken;
    const token = path.startsWith('/login/') ? '' : apiToken;
    const cookie = [...this.#cookies].map((pair) => pair.join('=')).join('; ');
    // The caller's headers come last and so win over the ones set here. Redirects aren't followed,
    // because `#follow` needs their `location`, and the cookies they set have to be stored.
    const response = await fetch(this.url + path, {
      method,
      // A kept-alive connection wouldn't outlive a restart of the service.
      headers: {
        connection: 'close',
        cookie,
        ...(token && { authorization: `Bearer ${token}` }),
        ...headers,
      },
      body: typeof body === 'string' || body instanceof URLSearchParams ? body : JSON.stringify(body),
      redirect: 'manual',
    });
    // Keeps the name and value and drops the attributes: "a=b; Path=/" is stored as `a` with `b`.
    // A cookie set to nothing stays, with an empty value.
    for (const each of response.headers.getSetCookie()) {
      const [, name, value] = /^([^=]+)=([^;]*)/.exec(each)!;
      this.#cookies.set(name!, value!);
    }
    return response;
  }

  async read(address: string, body?: unknown) {
    return (await this.ask(address, body)).json();
  }

  commit(write: object): Promise<Response> {
    return this.ask(`POST /v1/${DOCUMENTS}:commit`, { writes: [write] });
  }

  /**
   * The mask names just the given fields, so the document's other fields keep their values.
   */
  update(path: string, fields: object): Promise<Response> {
    const update = { name: `${DOCUMENTS}/${path}`, fields: toFields(fields) };
    return this.commit({ update, updateMask: { fieldPaths: Object.keys(fields) } });
  }

  upload(name: string, content: string, contentType = 'text/plain'): Promise<Response> {
    // The first part describes the file, the second is its content. The boundary "cut" has to be
    // the same here and in the header, and the content mustn't contain it as a delimiter line.
    const body = `--cut\r\n\r\n${JSON.stringify({ contentType })}\r\n--cut\r\n\r\n${content}\r\n--cut--`;
    return this.ask(`POST /v0/b/files/o?name=${name}`, body, {
      'content-type': 'multipart/related; boundary=cut',
    });
  }

  /** Listens to these targets, numbered from 1, until the test ends; gives all that has arrived, as text. */
  async listen(...targets: object[]): Promise<() => string> {
    const form = new URLSearchParams({
      headers: `Authorization:Bearer ${this.#idToken}`,
      count: `${targets.length}`,
    });
    for (const [i, target] of targets.entries()) {
      // Requests count from 0 and targets from 1: the first target is sent as `req0___data__` with
      // the id 1.
      form.set(`req${i}___data__`, JSON.stringify({ addTarget: { targetId: i + 1, ...target } }));
    }
    // The first answer names the session after "c"; the second request uses that id to open the
    // stream on which changes arrive.
    const [, id] = /"c","([^"]+)"/.exec(await (await this.ask(`POST ${LISTEN}`, form)).text())!;
    const { body } = await this.ask(`GET ${LISTEN}?SID=${id}&TYPE=xmlhttp`);
    let text = '';
    const stop = new AbortController();
    onTestFinished(() => stop.abort());
    const collect = new WritableStream({
      write(chunk) {
        text += Buffer.from(chunk);
      },
    });
    // Not awaited, because the stream stays open until the test ends. The abort then rejects this
    // promise, which is why the rejection is swallowed.
    body!.pipeTo(collect, { signal: stop.signal }).catch(() => {});
    // Gives the text as it stands at the moment of the call, so it has to be called again to see
    // what came later.
    return () => text;
  }
}

/**
 * The last name is the collection and the rest its parent: "users/u1/favorites" asks for
 * `favorites` below `users/u1`, and plain "users" has `DOCUMENTS` itself as its parent. `more`
 * adds further parts of the query, such as a filter.
 */
export function queryOf(collection: string, more: object = {}) {
  const names = collection.split('/');
  const from = [{ collectionId: names.pop() }];
  return { query: { parent: [DOCUMENTS, ...names].join('/'), structuredQuery: { from, ...more } } };
}
