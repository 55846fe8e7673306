/*
 * Carries commands to the browser and brings back answers and events over a pair of pipes.
 * DevToolsPipe numbers each command and keeps it waiting until the answer with the same number
 * arrives, while messages without a number are emitted as events on the session they name. Browser
 * and pages share the pipes and the numbering and differ only in their session id. When a session
 * or the pipe ends, its open commands are rejected, so no caller waits forever.
 */
import { EventEmitter } from 'node:events';
import type { Readable, Writable } from 'node:stream';
import type { ProtocolMapping } from 'devtools-protocol/types/protocol-mapping';

type Commands = ProtocolMapping.Commands;
type Events = { [Name in keyof ProtocolMapping.Events]: ProtocolMapping.Events[Name] };
type Incoming = {
  id?: number;
  sessionId?: string;
  method: keyof Events;
  params: never;
  result: unknown;
  error?: { message: string };
};
type Waiting = {
  method: string;
  sessionId?: string;
  resolve(value: unknown): void;
  reject(error: Error): void;
};

/** The browser itself, or one of its pages. */
export class DevToolsSession extends EventEmitter<Events> {
  readonly #post: (method: string, params: unknown) => Promise<unknown>;

  constructor(post: (method: string, params: unknown) => Promise<unknown>) {
    super();
    this.#post = post;
  }

  send<Method extends keyof Commands>(method: Method, ...[params]: Commands[Method]['paramsType']) {
    return this.#post(method, params) as Promise<Commands[Method]['returnType']>;
  }
}

/** The DevTools protocol over two inherited pipes, so that no port is open. A NUL byte ends each message. */
export class DevToolsPipe {
  readonly browser = new DevToolsSession((method, params) => this.#post(method, params));
  readonly #output: Writable;
  /**
   * The browser's own session stands under undefined, because its messages carry no `sessionId`.
   */
  readonly #sessions = new Map<string | undefined, DevToolsSession>([[undefined, this.browser]]);
  readonly #waiting = new Map<number, Waiting>();
  #lastId = 0;

  constructor(output: Writable, input: Readable) {
    this.#output = output;
    let rest = '';
    // With an encoding set, the stream joins characters whose bytes were split between two chunks.
    input.setEncoding('utf8').on('data', (chunk: string) => {
      const texts = chunk.split('\0');
      texts[0] = rest + texts[0];
      // A chunk can end anywhere, so the last piece waits for the next one. `A\0B` followed by
      // `C\0` gives the messages `A` and `BC`, with an empty rest.
      rest = texts.pop()!;
      for (const text of texts) this.#receive(JSON.parse(text));
    });
    const endAll = () => {
      // Deleting entries while walking over a map's keys is allowed, and each session is still
      // reached.
      for (const sessionId of this.#sessions.keys()) this.#end(sessionId);
    };
    input.on('close', endAll).on('error', endAll);
    output.on('error', endAll);
    this.browser.on('Target.detachedFromTarget', ({ sessionId }) => this.#end(sessionId));
  }

  /**
   * Has to be called before events of the session arrive, as those of an unknown id are dropped.
   */
  openSession(sessionId: string): DevToolsSession {
    const session = new DevToolsSession((method, params) => this.#post(method, params, sessionId));
    this.#sessions.set(sessionId, session);
    return session;
  }

  #post(method: string, params: unknown, sessionId?: string) {
    return new Promise((resolve, reject) => {
      // Thrown inside the promise's executor, so the caller gets a rejection and not an exception.
      if (!this.#sessions.has(sessionId)) throw new GoneError(method);
      const id = ++this.#lastId;
      this.#waiting.set(id, { method, sessionId, resolve, reject });
      // `JSON.stringify` leaves out an undefined `sessionId`, which addresses the browser itself.
      this.#output.write(`${JSON.stringify({ id, method, params, sessionId })}\0`);
    });
  }

  #receive({ id, sessionId, method, params, result, error }: Incoming) {
    if (id === undefined) {
      this.#sessions.get(sessionId)?.emit(method, params);
      return;
    }
    const waiting = this.#waiting.get(id);
    this.#waiting.delete(id);
    // An answer may come after its session has ended and its command was rejected; then nothing is
    // waiting and it is ignored.
    if (error) waiting?.reject(new Error(`${waiting.method}: ${error.message}`));
    else waiting?.resolve(result);
  }

  #end(sessionId: string | undefined) {
    // Removed first, so that a command sent in response to the rejections below is refused too.
    this.#sessions.delete(sessionId);
    for (const [id, waiting] of this.#waiting) {
      if (waiting.sessionId !== sessionId) continue;
      this.#waiting.delete(id);
      waiting.reject(new GoneError(waiting.method));
    }
  }
}

class GoneError extends Error {
  constructor(method: string) {
    super(`${method}: the page or the browser has ended`);
  }
}
