import type { IncomingMessage, ServerResponse } from 'node:http';

export async function readBody(request: IncomingMessage): Promise<Buffer> {
  const chunks: Buffer[] = [];
  for await (const chunk of request) chunks.push(chunk as Buffer);
  return Buffer.concat(chunks);
}

export async function readJson<T = Record<string, unknown>>(request: IncomingMessage): Promise<T> {
  const body = await readBody(request);
  return (body.length ? JSON.parse(body.toString()) : {}) as T;
}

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
