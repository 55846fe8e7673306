import { randomBytes } from 'node:crypto';
import {
  C,
  IncomingRequestMessage,
  IncomingResponseMessage,
  Levels,
  LoggerFactory,
  Parser,
  URI,
  UserAgentCore,
  type UserAgentCoreDelegate,
} from 'sip.js/lib/core/index.js';
import type { WebSocket } from 'ws';

/** The app is a web user's extension `e0`. */
export const toSipUser = (webUserId: string) => `${webUserId}e0`;

export const SIP_DOMAIN = 'zel.parlona.test';

const REQUIRED_HEADERS = ['from', 'to', 'call-id', 'cseq', 'via'];

/** A softphone whose network broke has this long to come back to its running call. */
const RETURN_TIMEOUT_MS = 30_000;

/** One softphone's socket. Each has its own core, as a shared one would answer on the wrong socket. */
export class SipConnection {
  readonly core: UserAgentCore;
  /** The web user who has proved to know the password on this socket. */
  user?: string;
  /** Called when the softphone hasn't come back. */
  readonly onLost = new Set<() => void>();
  #socket: WebSocket;
  /** The connection that this socket carries on. */
  #predecessor?: SipConnection;
  /** What the softphone has missed while it was away. */
  #missed: string[] = [];
  #returnTimer?: NodeJS.Timeout;

  constructor(socket: WebSocket, delegate: UserAgentCoreDelegate, log: (message: string) => void) {
    this.#socket = socket;
    const loggerFactory = new LoggerFactory();
    loggerFactory.builtinEnabled = false;
    loggerFactory.level = Levels.error;
    const uri = new URI('sip', 'pbx', SIP_DOMAIN, undefined, { transport: 'ws' });
    const transport = {
      protocol: 'WS',
      send: async (message: string) => {
        if (this.isOpen) this.#socket.send(message);
        else this.#missed.push(message);
      },
    };
    this.core = new UserAgentCore(
      {
        aor: uri,
        contact: { pubGruu: undefined, tempGruu: undefined, uri, toString: () => `<${uri}>` },
        displayName: '',
        loggerFactory,
        hackViaTcp: false,
        routeSet: [],
        sipjsId: randomBytes(3).toString('hex').slice(0, 5),
        supportedOptionTags: ['100rel'],
        supportedOptionTagsResponse: ['100rel'],
        userAgentHeaderFieldValue: 'Parlona zel PBX',
        viaForceRport: false,
        viaHost: SIP_DOMAIN,
        authenticationFactory: () => undefined,
        transportAccessor: () => transport,
      },
      delegate,
    );
    socket.on('message', (data) => {
      try {
        (this.#predecessor ?? this).#receive(data.toString());
      } catch (error) {
        log(`SIP message refused: ${error}`);
      }
    });
    socket.on('close', () => {
      const connection = this.#predecessor ?? this;
      if (connection.#socket === socket) connection.#waitForReturn();
    });
  }

  get socket(): WebSocket {
    return this.#socket;
  }

  get isOpen(): boolean {
    return this.#socket.readyState === this.#socket.OPEN;
  }

  /** The same softphone speaks on a new socket; its running calls know only this connection. */
  continueOn(successor: SipConnection): void {
    clearTimeout(this.#returnTimer);
    successor.#predecessor = this;
    // After a change of network it may still look open.
    this.#socket.terminate();
    this.#socket = successor.#socket;
    for (const message of this.#missed.splice(0)) this.#socket.send(message);
  }

  #waitForReturn(): void {
    this.#returnTimer = setTimeout(() => {
      for (const tell of this.onLost) tell();
      this.core.dispose();
    }, RETURN_TIMEOUT_MS).unref();
  }

  #receive(text: string): void {
    if (/^[\r\n\0]*$/.test(text)) {
      if (text === '\r\n\r\n') this.#socket.send('\r\n');
      return;
    }
    const message = Parser.parseMessage(text, this.core.loggerFactory.getLogger('parser'));
    if (!message || !REQUIRED_HEADERS.every((name) => message.hasHeader(name))) return;
    // The library fails over a body without a type while it opens the dialog, and again when it closes it.
    if (message.body && !message.hasHeader('content-type')) {
      if (message instanceof IncomingRequestMessage) this.core.replyStateless(message, { statusCode: 415 });
      return;
    }
    if (message instanceof IncomingResponseMessage) {
      this.core.receiveIncomingResponseFromTransport(message);
    } else if (message instanceof IncomingRequestMessage) {
      if (!(message.method in C)) {
        this.core.replyStateless(message, { statusCode: 405 });
        return;
      }
      // The core is made for a phone and refuses requests to other users than its own; this is a PBX.
      if (message.ruri) this.core.configuration.aor = message.ruri;
      this.core.receiveIncomingRequestFromTransport(message);
    }
  }
}
