import type { IncomingMessage } from 'node:http';

const MAX_BODY_BYTES = 2 ** 20;

/** Thrown wherever a request can't go on; it becomes the answer. */
export class Refusal extends Error {
  constructor(
    readonly status: number,
    readonly body: unknown,
  ) {
    super(`Refused with ${status}`);
  }

  /** Any other error is a fault of the service. */
  static from(error: unknown, address: string): Refusal {
    if (error instanceof Refusal) return error;
    console.error(`${address} failed:`, error);
    return new Refusal(500, { message: 'Internal error' });
  }
}

export async function readBody(request: IncomingMessage, maxBytes = MAX_BODY_BYTES): Promise<Buffer> {
  const chunks: Buffer[] = [];
  let size = 0;
  try {
    for await (const chunk of request.iterator({ destroyOnReturn: false })) {
      size += chunk.length;
      if (size > maxBytes) break;
      chunks.push(chunk);
    }
  } catch {
    throw new Refusal(400, { message: 'The body broke off' });
  }
  if (size <= maxBytes) return Buffer.concat(chunks);
  request.resume(); // a sender that can't finish never reads the answer
  throw new Refusal(413, { message: `More than ${maxBytes} bytes` });
}

export const bearerOf = (request: IncomingMessage): string | undefined =>
  /^(?:Bearer|Firebase) (.+)$/.exec(request.headers.authorization ?? '')?.[1];
