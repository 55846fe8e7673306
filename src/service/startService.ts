import { createServer, type IncomingMessage, type ServerResponse } from 'node:http';
import type { AddressInfo } from 'node:net';
import type { BackEnd } from './backEnd';
import { type BackEnds, createBackEnds } from './createBackEnds';
import { type DemoPerson, PEOPLE } from './demo/people';
import { serveFrontEnd } from './frontEnd';
import { allowOrigin, sendEmpty, sendJson } from './http';
import { Requests } from './requests';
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

const SAVE_EVERY_MS = 2000;
/** Their answers need somebody signed in. */
const PROTECTED = /^\/(api|gateway|pendrel)\/(?!health$)/;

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
  const requests = new Requests();
  const saved = await state.read();
  const { backEnds, identify, save } = await createBackEnds({ url, port, saved, log });
  const pages = typeof frontEnd === 'object' ? frontEnd : await serveFrontEnd(frontEnd, server);
  const all: BackEnd[] = [...Object.values(backEnds), pages];

  async function handle(request: IncomingMessage, response: ServerResponse) {
    const address = new URL(request.url ?? '/', url);
    const isProtected = PROTECTED.test(address.pathname);
    allowOrigin(request, response);
    if (request.method === 'OPTIONS') return sendEmpty(response);
    if (isProtected) await requests.record(request);
    if (await requests.intercept(request, response)) return true;
    if (isProtected && !(await identify(request, address.pathname))) {
      return sendJson(response, { message: 'Unauthorized' }, 401);
    }
    for (const backEnd of all) {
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
    if (all.some((backEnd) => backEnd.upgrade?.(request, socket, head, address))) return;
    log(`Nothing takes the socket ${address.pathname}`);
    socket.destroy();
  });

  const write = () => state.write(save(!!keepIn));
  write();
  const writing = setInterval(write, SAVE_EVERY_MS).unref();

  return {
    ...backEnds,
    url,
    port,
    people: PEOPLE,
    requests,
    dropConnections: () => server.closeAllConnections(),
    async close() {
      clearInterval(writing);
      write();
      // No new connections first, then the word to the clients: they come back as soon as somebody listens again.
      const closed = new Promise((resolve) => server.close(resolve));
      for (const backEnd of all) await backEnd.close?.();
      setTimeout(() => server.closeAllConnections(), 50);
      await closed;
    },
  };
}
