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

export const SIP_DOMAIN = 'zel.parlona.test';

const REQUIRED_HEADERS = ['from', 'to', 'call-id', 'cseq', 'via'];

/** One softphone's socket. Each has its own core, as a shared one would answer on the wrong socket. */
export class SipConnection {
  readonly core: UserAgentCore;
  /** The SIP user who has proved to know the password on this socket. */
  user?: string;

  constructor(
    readonly socket: WebSocket,
    delegate: UserAgentCoreDelegate,
    log: (message: string) => void,
  ) {
    const loggerFactory = new LoggerFactory();
    loggerFactory.builtinEnabled = false;
    loggerFactory.level = Levels.error;
    const uri = new URI('sip', 'pbx', SIP_DOMAIN, undefined, { transport: 'ws' });
    const transport = {
      protocol: 'WS',
      send: async (message: string) => {
        if (socket.readyState !== socket.OPEN) throw new Error('The socket is closed');
        socket.send(message);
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
        this.#receive(data.toString());
      } catch (error) {
        log(`SIP message refused: ${error}`);
      }
    });
    socket.on('close', () => this.core.dispose());
  }

  #receive(text: string): void {
    if (/^[\r\n\0]*$/.test(text)) {
      if (text === '\r\n\r\n') this.socket.send('\r\n');
      return;
    }
    const message = Parser.parseMessage(text, this.core.loggerFactory.getLogger('parser'));
    if (!message || !REQUIRED_HEADERS.every((name) => message.hasHeader(name))) return;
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
