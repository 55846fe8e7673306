import { randomUUID } from 'node:crypto';
import type { IncomingMessage, ServerResponse } from 'node:http';
import { z } from 'zod';
import { Refusal, readBody } from '../http';
import { parseJson } from '../router';
import { RpcError } from './rpcError';

interface Rpc {
  message(message: unknown): Promise<void>;
  close?(): void;
}
export type OpenRpc = (send: (response: object) => void, uid: string | undefined) => Rpc;

/** Reads who asks from an `Authorization` header; throws when the token is no longer good. */
export type ReadUid = (authorization: string | undefined) => string | undefined;

const MAX_BODY_BYTES = 4 * 2 ** 20; // a document of 1 MB, URL-encoded
const MAX_MESSAGES = 1000; // as many as the client puts into one POST
const KEEPALIVE_MS = 25_000; // the client gives up on a silent answer after 45 s
const ORPHAN_MS = 60_000; // a session whose client has nothing open for this long is gone

/** Every chunk is `<length>\n<json>`; the length counts UTF-16 units because the client counts decoded characters. */
const frame = (json: unknown) => {
  const text = JSON.stringify(json);
  return `${text.length}\n${text}`;
};

function readHeaders(form: URLSearchParams): Map<string, string> {
  const lines = (form.get('headers') ?? '').split('\r\n').filter(Boolean);
  return new Map(
    lines.map((line) => {
      const colon = line.indexOf(':');
      return [line.slice(0, colon).toLowerCase(), line.slice(colon + 1)];
    }),
  );
}

function readMessages(form: URLSearchParams): [first: number, messages: string[]] {
  const first = Number(form.get('ofs') ?? 0);
  const count = Number(form.get('count') ?? 0);
  if (
    ![first, count].every((number) => Number.isSafeInteger(number) && number >= 0) ||
    count > MAX_MESSAGES
  ) {
    throw new Refusal(400, { message: 'Not a count of messages' });
  }
  const fields = new Map(form);
  return [first, Array.from({ length: count }, (_, i) => fields.get(`req${i}___data__`) ?? '')];
}

function readJson(text: string): unknown {
  try {
    return parseJson(z.unknown(), text);
  } catch {
    throw new RpcError('INVALID_ARGUMENT', 'Not a message');
  }
}

/** Many small POSTs up and one long GET down, tied together by an id. */
class Session {
  readonly id = randomUUID();
  readonly #unacknowledged: [id: number, payload: unknown[]][] = [];
  #lastId = 0;
  #sentId = 0;
  #nextMessage = 0;
  #back?: ServerResponse;
  #isLongPoll = false;
  #orphaned?: NodeJS.Timeout;
  readonly #keepalive = setInterval(() => this.push('noop'), KEEPALIVE_MS).unref();
  #queue = Promise.resolve();
  /** Gone once the stream has failed. */
  #rpc?: Rpc;
  readonly #readUid: () => string | undefined;
  readonly #onClose: (id: string) => void;

  constructor(openRpc: OpenRpc, readUid: () => string | undefined, onClose: (id: string) => void) {
    this.#readUid = readUid;
    this.#onClose = onClose;
    this.#waitForClient();
    try {
      this.#rpc = openRpc((response) => this.push(response), readUid());
    } catch (error) {
      this.#fail(error);
    }
  }

  checkLogin() {
    try {
      if (this.#rpc) this.#readUid();
    } catch (error) {
      this.#fail(error);
    }
  }

  #waitForClient() {
    this.#back = undefined;
    this.#orphaned = setTimeout(() => this.close(), ORPHAN_MS).unref();
  }

  push(payload: unknown) {
    this.#unacknowledged.push([++this.#lastId, [payload]]);
    this.#flush();
  }

  acknowledge(id: number) {
    while (this.#unacknowledged.length && this.#unacknowledged[0]![0] <= id) this.#unacknowledged.shift();
  }

  /** `ofs` counts over the whole session, so a repeated POST is recognised; the keys count from 0 in each POST. */
  receive(first: number, messages: string[]) {
    for (const [i, text] of messages.entries()) {
      if (first + i < this.#nextMessage) continue;
      this.#nextMessage = first + i + 1;
      this.#queue = this.#queue
        .then(() => this.#rpc?.message(readJson(text)))
        .catch((error) => this.#fail(error));
    }
  }

  /** An error ends the stream: the client sends all that was behind it again, on a new one. */
  #fail(error: unknown) {
    this.#rpc?.close?.();
    this.#rpc = undefined;
    this.push({ error: RpcError.from(error) });
  }

  /** Whether something is open for answers, the last id, and the bytes not yet sent. */
  status() {
    return [this.#back ? 1 : 0, this.#lastId, 0];
  }

  attach(response: ServerResponse, acknowledgedId: number, isLongPoll: boolean) {
    clearTimeout(this.#orphaned);
    this.#back?.end();
    this.acknowledge(acknowledgedId);
    this.#sentId = acknowledgedId;
    this.#back = response;
    this.#isLongPoll = isLongPoll;
    response.flushHeaders();
    response.on('close', () => {
      if (this.#back === response) this.#waitForClient();
    });
    this.#flush();
  }

  #flush() {
    const batch = this.#unacknowledged.filter(([id]) => id > this.#sentId);
    if (!this.#back || !batch.length) return;
    this.#sentId = this.#lastId;
    this.#back.write(frame(batch));
    if (!this.#isLongPoll) return;
    this.#back.end();
    this.#waitForClient();
  }

  close() {
    clearInterval(this.#keepalive);
    clearTimeout(this.#orphaned);
    this.#back?.end();
    this.#rpc?.close?.();
    this.#onClose(this.id);
  }
}

export class WebChannels {
  readonly #sessions = new Map<string, Session>();
  #isStopped = false;
  readonly #readUid: ReadUid;

  constructor(readUid: ReadUid) {
    this.#readUid = readUid;
  }

  checkLogins() {
    for (const session of this.#sessions.values()) session.checkLogin();
  }

  /** Tells every client to connect anew at once; one that merely loses the server waits for 5 to 15 s. */
  stop() {
    this.#isStopped = true;
    for (const session of [...this.#sessions.values()]) {
      session.push('stop');
      session.close();
    }
  }

  async handle(request: IncomingMessage, response: ServerResponse, query: URLSearchParams, openRpc: OpenRpc) {
    if (this.#isStopped) {
      response.destroy(); // kept-alive connections still get through
      return;
    }
    const form = new URLSearchParams((await readBody(request, MAX_BODY_BYTES)).toString());
    const messages = readMessages(form);
    response.setHeader('content-type', 'text/plain; charset=utf-8');
    const id = query.get('SID');
    if (!id) {
      const authorization = readHeaders(form).get('authorization');
      const session = new Session(
        openRpc,
        () => this.#readUid(authorization),
        (closed) => this.#sessions.delete(closed),
      );
      this.#sessions.set(session.id, session);
      response.end(frame([[0, ['c', session.id, '', 8, 14, 30_000]]]));
      session.receive(...messages);
      return;
    }
    const session = this.#sessions.get(id);
    if (!session) {
      response.writeHead(400).end('Unknown SID'); // these very words make the client open a new session
      return;
    }
    if (query.get('TYPE') === 'terminate') {
      session.close();
      response.end();
      return;
    }
    const acknowledgedId = Number(query.get('AID') ?? 0);
    if (query.get('TYPE') === 'xmlhttp') {
      session.attach(response, acknowledgedId, query.get('CI') === '1');
      return;
    }
    session.acknowledge(acknowledgedId);
    session.receive(...messages);
    response.end(frame(session.status()));
  }
}
