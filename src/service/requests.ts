import type { IncomingMessage, ServerResponse } from 'node:http';
import { readBody, sendJson } from './http';

interface SeenRequest {
  method: string;
  /** With its query. */
  path: string;
  body: string;
}
interface Rule {
  isMeant(request: IncomingMessage): boolean;
  status?: number;
  body?: unknown;
  delayMs?: number;
}

/** `/api/v3` or `PUT /api/v3`: everything whose address begins like that. */
const toMatcher = (start: string) => {
  const [, method, path] = /^(?:([A-Z]+) )?(.+)$/.exec(start)!;
  return (request: IncomingMessage) =>
    (!method || request.method === method) && (request.url ?? '').startsWith(path!);
};

/** What reaches the service, and how tests make it answer badly or late. */
export class Requests {
  /** Calls of the REST interfaces, oldest first. */
  readonly seen: SeenRequest[] = [];
  private readonly rules = new Set<Rule>();

  /** Each returns the function that ends it. */
  refuse(start: string, status = 500, body: unknown = { error: 'Refused' }): () => void {
    return this.add({ isMeant: toMatcher(start), status, body });
  }

  delay(start: string, delayMs: number): () => void {
    return this.add({ isMeant: toMatcher(start), delayMs });
  }

  private add(rule: Rule) {
    this.rules.add(rule);
    return () => void this.rules.delete(rule);
  }

  async record(request: IncomingMessage) {
    const body = (await readBody(request)).toString();
    this.seen.push({ method: request.method ?? 'GET', path: request.url ?? '', body });
    if (this.seen.length > 1000) this.seen.shift();
  }

  /** True when a rule has answered in place of the service. */
  async intercept(request: IncomingMessage, response: ServerResponse): Promise<boolean> {
    const rules = [...this.rules].filter((rule) => rule.isMeant(request));
    const delayMs = Math.max(0, ...rules.map((rule) => rule.delayMs ?? 0));
    if (delayMs) await new Promise((resolve) => setTimeout(resolve, delayMs));
    const refusal = rules.find(({ status }) => status);
    return !!refusal && sendJson(response, refusal.body, refusal.status);
  }
}
