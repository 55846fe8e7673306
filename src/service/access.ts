import type { IncomingMessage, ServerResponse } from 'node:http';
import { Refusal } from './http';

/** The two names under which a browser reaches the service. */
export const ownOriginsOf = (url: string) => [url, url.replace('localhost', '127.0.0.1')];

/**
 * A foreign name that points to this machine (DNS rebinding) would make a foreign page one of the service's own.
 * Names below .localhost always mean this machine, and each database client calls at one of its own.
 */
export function readAddress({ headers, url: path = '' }: IncomingMessage, url: string): URL {
  if (!/^(([\w-]+\.)?localhost|127\.0\.0\.1)(:\d+)?$/.test(headers.host ?? ''))
    throw new Refusal(403, { message: 'Unknown host' });
  if (!path.startsWith('/')) throw new Refusal(400, { message: 'Not a path' });
  return new URL(url + path);
}

/** Browsers let any page open a WebSocket, but always say which one it is. */
export function checkSocketOrigin({ headers: { origin } }: IncomingMessage, url: string) {
  if (origin && !ownOriginsOf(url).includes(origin)) throw new Refusal(403, { message: 'Foreign origin' });
}

/** The cloud's client sends credentials on some calls, so neither the origin nor the headers may be a wildcard. */
export function allowOrigin(request: IncomingMessage, response: ServerResponse, url: string) {
  const { origin } = request.headers;
  if (!origin || !ownOriginsOf(url).includes(origin)) return;
  response.setHeader('access-control-allow-origin', origin);
  response.setHeader('access-control-allow-credentials', 'true');
  response.setHeader('access-control-allow-methods', 'GET,POST,PUT,PATCH,DELETE');
  response.setHeader('access-control-allow-headers', request.headers['access-control-request-headers'] ?? '');
  response.setHeader('access-control-max-age', '600');
  response.setHeader(
    'access-control-expose-headers',
    'etag,x-goog-upload-status,x-goog-upload-url,x-goog-upload-size-received',
  );
  response.setHeader('vary', 'origin');
}
