import { createHmac, randomUUID, timingSafeEqual } from 'node:crypto';

export interface Claims {
  sub: string;
  /** The sign-in at the login server that this token goes back to; it ends with it. */
  signIn: string;
  use: 'custom' | 'id' | 'refresh';
  exp?: number;
}

const encode = (value: unknown) => Buffer.from(JSON.stringify(value)).toString('base64url');

/** Signed tokens that carry all there is to know: they outlive a restart as long as the secret is kept. */
export class Tokens {
  readonly #secret: string;
  readonly #ended: Set<string>;

  constructor(secret: string, ended: Set<string>) {
    this.#secret = secret;
    this.#ended = ended;
  }

  #sign(text: string) {
    return createHmac('sha256', this.#secret).update(text).digest('base64url');
  }

  issue(claims: Claims, lifetimeSeconds?: number): string {
    const iat = Math.floor(Date.now() / 1000);
    const body = `${encode({ alg: 'HS256', typ: 'JWT' })}.${encode({
      ...claims,
      user_id: claims.sub,
      iat,
      auth_time: iat,
      exp: lifetimeSeconds && iat + lifetimeSeconds,
      jti: randomUUID(),
      firebase: { sign_in_provider: 'custom', identities: {} },
    })}`;
    return `${body}.${this.#sign(body)}`;
  }

  /** The claims of a token of ours that is still good for this use. */
  read(token: string | undefined, use: Claims['use']): Claims | undefined {
    const [, body, payload, signature] = /^([\w-]+\.([\w-]+))\.([\w-]+)$/.exec(token ?? '') ?? [];
    if (!body || !payload || !signature) return undefined;
    const expected = Buffer.from(this.#sign(body));
    const given = Buffer.from(signature);
    if (expected.length !== given.length || !timingSafeEqual(expected, given)) return undefined;
    const claims: Claims = JSON.parse(Buffer.from(payload, 'base64url').toString());
    const isExpired = claims.exp !== undefined && claims.exp * 1000 <= Date.now();
    return claims.use === use && !isExpired && !this.#ended.has(claims.signIn) ? claims : undefined;
  }

  endSignIn(signIn: string) {
    this.#ended.add(signIn);
  }
}
