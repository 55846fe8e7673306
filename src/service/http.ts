import type { IncomingMessage, ServerResponse } from 'node:http';

const bodies = new WeakMap<IncomingMessage, Promise<Buffer>>();

/** May be called more than once for a request. */
export function readBody(request: IncomingMessage): Promise<Buffer> {
  const known = bodies.get(request);
  if (known) return known;
  const body = (async () => {
    const chunks: Buffer[] = [];
    for await (const chunk of request) chunks.push(chunk as Buffer);
    return Buffer.concat(chunks);
  })();
  bodies.set(request, body);
  return body;
}

export async function readJson<T = Record<string, unknown>>(request: IncomingMessage): Promise<T> {
  const body = await readBody(request);
  return (body.length ? JSON.parse(body.toString()) : {}) as T;
}

export const readForm = async (request: IncomingMessage) =>
  new URLSearchParams((await readBody(request)).toString());

export function sendJson(response: ServerResponse, body: unknown, status = 200): true {
  response.writeHead(status, { 'content-type': 'application/json' }).end(JSON.stringify(body));
  return true;
}

export function sendEmpty(response: ServerResponse, status = 204): true {
  response.writeHead(status).end();
  return true;
}

export const bearerOf = (request: IncomingMessage): string | undefined =>
  /^(?:Bearer|Firebase) (.+)$/.exec(request.headers.authorization ?? '')?.[1];

export const isOnThisMachine = (origin: string) =>
  /^https?:\/\/([\w-]+\.)?(localhost|127\.0\.0\.1)(:\d+)?$/.test(origin);

/** The cloud's client sends credentials on some calls, so neither the origin nor the headers may be a wildcard. */
export function allowOrigin(request: IncomingMessage, response: ServerResponse) {
  const { origin } = request.headers;
  if (!origin || !isOnThisMachine(origin)) return;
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
