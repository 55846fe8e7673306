import { setTimeout as sleep } from 'node:timers/promises';
import { Refusal } from './http';

interface SeenRequest {
  method: string;
  /** With its query. */
  path: string;
  body: string;
}
interface Rule {
  start: string;
  refusal?: Refusal;
  wait?(): Promise<unknown>;
}

const MAX_SEEN = 2000;

const isMeant = (start: string, method: string, path: string) =>
  path.startsWith(start) || `${method} ${path}`.startsWith(start);

/**
 * What reaches the service, and how tests make it answer badly or late. `start` means everything whose address
 * begins like that: `/api/v3`, `PUT /api/v3`, or for the app's documents `WRITE users/` and `READ users/`. `NEWS` is
 * all that listeners are told, which for the real database may come well after a request's answer.
 * Each rule returns the function that ends it.
 */
export class Requests {
  /** Oldest first. */
  readonly seen: SeenRequest[] = [];
  readonly #rules = new Set<Rule>();
  readonly #isRecording: boolean;

  constructor(isRecording: boolean) {
    this.#isRecording = isRecording;
  }

  refuse(start: string, status = 500, body: unknown = { error: 'Refused' }): () => void {
    return this.#add({ start, refusal: new Refusal(status, body) });
  }

  delay(start: string, delayMs: number): () => void {
    return this.#add({ start, wait: () => sleep(delayMs) });
  }

  /** Lets them wait until the rule ends; a refusal that was added meanwhile then meets them. */
  hold(start: string): () => void {
    let release: () => void;
    const released = new Promise<void>((resolve) => {
      release = resolve;
    });
    const end = this.#add({ start, wait: () => released });
    return () => {
      end();
      release();
    };
  }

  /** What has arrived, also when it was held or refused; a JSON body comes parsed. */
  received(start: string): { method: string; path: string; body: unknown }[] {
    return this.seen
      .filter(({ method, path }) => isMeant(start, method, path))
      .map((seen) => ({ ...seen, body: /^[{[]/.test(seen.body) ? JSON.parse(seen.body) : seen.body }));
  }

  #add(rule: Rule) {
    this.#rules.add(rule);
    return () => void this.#rules.delete(rule);
  }

  /** Waits and throws as the rules say. Only what comes with a body, if an empty one, is recorded. */
  async admit(method: string, path: string, body?: Buffer | string): Promise<void> {
    if (this.#isRecording && body !== undefined) this.seen.push({ method, path, body: body.toString() });
    if (this.seen.length > MAX_SEEN) this.seen.shift();
    const findRules = () => [...this.#rules].filter(({ start }) => isMeant(start, method, path));
    const atArrival = findRules();
    await Promise.all(atArrival.map(({ wait }) => wait?.()));
    const refusal = [...atArrival, ...findRules()].find((rule) => rule.refusal)?.refusal;
    if (refusal) throw refusal;
  }
}
