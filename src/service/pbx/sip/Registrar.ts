import { createHash, randomBytes } from 'node:crypto';
import type {
  IncomingRegisterRequest,
  IncomingRequest,
  IncomingRequestMessage,
  URI,
} from 'sip.js/lib/core/index.js';
import { SIP_DOMAIN, type SipConnection, toSipUser } from './SipConnection';

export interface Registration {
  contact: URI;
  connection: SipConnection;
  expiresAt: number;
}

const DEFAULT_EXPIRY_SECONDS = 600;

const CHALLENGES = {
  401: { question: 'WWW-Authenticate', answer: 'authorization' },
  407: { question: 'Proxy-Authenticate', answer: 'proxy-authorization' },
};

type Digest = Record<string, string | undefined>;

const md5 = (text: string) => createHash('md5').update(text).digest('hex');

/** Knows where each SIP user can be reached: each of their windows has a socket of its own. */
export class Registrar {
  #registrations = new Map<string, Registration[]>();
  /** A phone repeats its old digest to refresh, so the nonce stays good as long as the service runs. */
  readonly #nonce = randomBytes(16).toString('hex');
  /** By contact address, which a softphone keeps when it comes back on a new socket. */
  #connections = new Map<string, SipConnection>();
  readonly #passwordOf: (user: string) => string | undefined;

  constructor(passwordOf: (user: string) => string | undefined) {
    this.#passwordOf = passwordOf;
  }

  /** The user who has proved to know the password; any other request is answered with a challenge. */
  authenticate(request: IncomingRequest, statusCode: 401 | 407): string | undefined {
    const { question, answer } = CHALLENGES[statusCode];
    const digest = readDigest(request.message.getHeader(answer) ?? '');
    if (digest.nonce === this.#nonce) {
      const user = this.#verify(request.message, digest);
      // A refused password is answered 403, or the phone would ask for ever.
      if (!user) request.reject({ statusCode: 403 });
      return user;
    }
    request.reject({
      statusCode,
      extraHeaders: [
        `${question}: Digest realm="${SIP_DOMAIN}", nonce="${this.#nonce}", algorithm=MD5, qop="auth"`,
      ],
    });
    return undefined;
  }

  register(request: IncomingRegisterRequest, connection: SipConnection): void {
    const { message } = request;
    const user = this.authenticate(request, 401);
    if (!user) return;
    connection.user = user;
    const contact = message.parseHeader('contact');
    const expires = Number(
      contact?.getParam('expires') ?? message.getHeader('expires') ?? DEFAULT_EXPIRY_SECONDS,
    );
    if (contact && expires > 0) {
      // The phone drops an answer that doesn't repeat its own contact with the expiry.
      request.accept({ statusCode: 200, extraHeaders: [`Contact: <${contact.uri}>;expires=${expires}`] });
      const registration = {
        contact: contact.uri,
        connection: this.#welcomeBack(String(contact.uri), user, connection),
        expiresAt: Date.now() + expires * 1000,
      };
      const others = this.findAll(user).filter((other) => other.connection !== registration.connection);
      this.#registrations.set(user, [registration, ...others]);
      return;
    }
    this.forget(connection);
    request.accept({ statusCode: 200 });
  }

  #welcomeBack(contact: string, user: string, connection: SipConnection): SipConnection {
    const earlier = this.#connections.get(contact);
    if (earlier && earlier !== connection && earlier.user === user) {
      earlier.continueOn(connection);
      return earlier;
    }
    this.#connections.set(contact, connection);
    connection.onLost.add(() => this.#connections.delete(contact));
    return connection;
  }

  findAll(user: string): Registration[] {
    const registrations = this.#registrations.get(user) ?? [];
    return registrations.filter(({ connection, expiresAt }) => connection.isOpen && expiresAt >= Date.now());
  }

  /** Ends what this socket registered, but not what the same user registered from another one. */
  forget(connection: SipConnection): void {
    for (const [user, registrations] of this.#registrations) {
      this.#registrations.set(
        user,
        registrations.filter((each) => each.connection !== connection),
      );
    }
  }

  #verify(message: IncomingRequestMessage, digest: Digest): string | undefined {
    const user = /^w\d+/.exec(digest.username ?? '')?.[0];
    const password = user && this.#passwordOf(user);
    if (!password || toSipUser(user) !== message.from.uri.user) return undefined;
    const secret = md5(`${digest.username}:${SIP_DOMAIN}:${password}`);
    const target = md5(`${message.method}:${digest.uri}`);
    const { nonce, nc, cnonce, qop } = digest;
    return md5(`${secret}:${nonce}:${nc}:${cnonce}:${qop}:${target}`) === digest.response ? user : undefined;
  }
}

function readDigest(header: string): Digest {
  const fields = header.replace(/^Digest /, '').matchAll(/\b(\w+)=(?:"([^"]*)"|([^,\s]+))/g);
  return Object.fromEntries([...fields].map(([, name, quoted, bare]) => [name!, quoted ?? bare!]));
}
