/*
 * Turns a table of addresses into one function that runs the first route whose method and path
 * fit. The route gets the decoded parameters and the query, and its return value becomes the
 * answer. A thrown `Refusal` is answered with its own status and body, while other errors go on to
 * the caller.
 */
import type { IncomingMessage, ServerResponse } from 'node:http';
import type { Person } from './backEnd';
import { readJson, sendEmpty, sendJson } from './http';

export interface Call {
  person: Person;
  params: Record<string, string>;
  query: URLSearchParams;
  /** The JSON body; forms are read from `request`. */
  body<T = Record<string, unknown>>(): Promise<T>;
  request: IncomingMessage;
  response: ServerResponse;
}

/** What it returns is answered as JSON; nothing gives an empty answer. */
export type Route = (call: Call) => unknown;

export class Refusal extends Error {
  constructor(
    readonly status: number,
    readonly body: unknown,
  ) {
    super(`Refused with ${status}`);
  }
}

/**
 * A parameter becomes a named group that stops at a slash: `/v3/things/:id` gives
 * `^/v3/things/(?<id>[^/]+)$`. Dots are escaped, so they match only themselves.
 */
const toPattern = (path: string) =>
  new RegExp(`^${path.replace(/\./g, '\\.').replace(/:(\w+)/g, '(?<$1>[^/]+)')}$`);

/** `{ 'GET /v3/things/:id': route }`; says whether one of them has answered. */
export function createRouter(table: Record<string, Route>) {
  const routes = Object.entries(table).map(([key, route]) => {
    const [method, path] = key.split(' ');
    return { method, pattern: toPattern(path!), route };
  });
  return async (
    request: IncomingMessage,
    response: ServerResponse,
    url: URL,
    path: string,
    person: Person,
  ) => {
    for (const { method, pattern, route } of routes) {
      const match = method === request.method && pattern.exec(path);
      if (!match) continue;
      const params = Object.fromEntries(
        Object.entries(match.groups ?? {}).map(([name, value]) => [name, decodeURIComponent(value)]),
      );
      // Read only when the route asks for it, so a route for forms can still read `request`
      // itself.
      const body = <T>() => readJson<T>(request);
      try {
        const answer = await route({ person, params, query: url.searchParams, body, request, response });
        // A route may have written to `response` itself; a second answer would then fail.
        if (!response.headersSent) answer === undefined ? sendEmpty(response) : sendJson(response, answer);
      } catch (error) {
        if (!(error instanceof Refusal)) throw error;
        sendJson(response, error.body, error.status);
      }
      return true;
    }
    return false;
  };
}
