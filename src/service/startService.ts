import { createServer, type IncomingMessage, type ServerResponse } from 'node:http';
import type { AddressInfo } from 'node:net';
import type { Duplex } from 'node:stream';
import { setImmediate as nextTurn } from 'node:timers/promises';
import { allowOrigin, checkSocketOrigin, readAddress } from './access';
import type { BackEnd } from './backEnd';
import { type BackEnds, createBackEnds } from './createBackEnds';
import { type DemoPerson, PEOPLE } from './demo/people';
import { readFramePolicy, serveFrontEnd } from './frontEnd';
import { Refusal } from './http';
import { Requests } from './requests';
import { createRouter } from './router';
import { State } from './state';

export interface ServiceOptions {
  /** 0 takes a free one. */
  port?: number;
  /** A test may serve pages of its own. */
  frontEnd?: 'built' | 'live' | BackEnd;
  /** Folder in which everything is kept over a restart. */
  keepIn?: string;
  /** Folder in which only sign-ins are kept; the data starts afresh. */
  keepSignInsIn?: string;
  /** Whether `requests` remembers what arrives; only tests need that. */
  recordsRequests?: boolean;
  log?: (message: string) => void;
}

/** The running service. Its parts tell what happened and can be steered. */
export interface Service extends BackEnds {
  url: string;
  port: number;
  /** Who can sign in. */
  people: readonly DemoPerson[];
  requests: Requests;
  /** Cuts every connection without a word, as a broken network would. */
  dropConnections(): void;
  close(): Promise<void>;
}

export async function startService(options: ServiceOptions = {}): Promise<Service> {
  const { port: wantedPort = 4300, frontEnd = 'built', keepIn, keepSignInsIn, log = console.warn } = options;
  const state = new State({ folder: keepIn ?? keepSignInsIn, keepsData: !!keepIn, log });
  const server = createServer();
  await new Promise<void>((resolve, reject) => {
    server.once('error', reject);
    server.listen(wantedPort, '127.0.0.1', resolve);
  });
  const { port } = server.address() as AddressInfo;
  const url = `http://localhost:${port}`;

  const requests = new Requests(options.recordsRequests ?? true);
  const framePolicy = readFramePolicy(url);

  /** The parts need the port, so the server listens before they are there; early requests wait for them. */
  const starting = (async () => {
    const { backEnds, identify } = await createBackEnds({ url, port, state, requests, log });
    const pages = typeof frontEnd === 'object' ? frontEnd : await serveFrontEnd(frontEnd, server);
    const all: BackEnd[] = [...Object.values(backEnds), pages];
    const router = createRouter(
      all.flatMap(({ routes = [] }) => routes),
      { requests, identify },
    );
    return { backEnds, all, router };
  })();

  async function handle(request: IncomingMessage, response: ServerResponse) {
    const address = readAddress(request, url);
    allowOrigin(request, response, url);
    response.setHeader('content-security-policy', framePolicy);
    if (request.method === 'OPTIONS') return void response.writeHead(204).end();
    const { all, router } = await starting;
    if (await router.handle?.(request, response, address)) {
      if (request.method !== 'GET') state.saveSoon();
      return;
    }
    await requests.admit(request.method!, request.url!);
    for (const backEnd of all) {
      if (await backEnd.handle?.(request, response, address)) return;
    }
    log(`Nothing answers ${request.method} ${address.pathname}`);
    throw new Refusal(404, { message: 'Not found' });
  }

  async function upgrade(request: IncomingMessage, socket: Duplex, head: Buffer) {
    const address = readAddress(request, url);
    checkSocketOrigin(request, url);
    const { all } = await starting;
    if (all.some((backEnd) => backEnd.upgrade?.(request, socket, head, address))) return;
    log(`Nothing takes the socket ${address.pathname}`);
    throw new Refusal(404, { message: 'Not found' });
  }

  server.on('request', (request, response) => {
    handle(request, response).catch((error) => {
      const { status, body } = Refusal.from(error, `${request.method} ${request.url?.split('?')[0]}`);
      if (response.headersSent) response.destroy();
      else response.writeHead(status, { 'content-type': 'application/json' }).end(JSON.stringify(body));
    });
  });
  server.on('upgrade', (request, socket, head) => {
    socket.on('error', () => socket.destroy());
    upgrade(request, socket, head).catch((error) => {
      const { status } = Refusal.from(error, 'A WebSocket');
      socket.end(`HTTP/1.1 ${status} Refused\r\nconnection: close\r\n\r\n`, () => socket.destroy());
    });
  });

  const { backEnds, all } = await starting.catch((error) => {
    server.close();
    throw error;
  });
  state.open();
  backEnds.documents.onChange(state.saveSoon);

  return {
    ...backEnds,
    url,
    port,
    people: PEOPLE,
    requests,
    dropConnections: () => server.closeAllConnections(),
    async close() {
      // No new connections first, then the word to the clients: they come back as soon as somebody listens again.
      const closed = new Promise((resolve) => server.close(resolve));
      try {
        for (const backEnd of all) await backEnd.close?.();
        await nextTurn(); // what follows from the last changes is kept too
      } finally {
        state.close();
      }
      setTimeout(() => server.closeAllConnections(), 50);
      await closed;
    },
  };
}
