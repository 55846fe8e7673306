/*
 * Creates random secrets and an ES256 signing key, new with each call.
 */
import { randomBytes } from 'node:crypto';
import { exportJWK, generateKeyPair } from 'jose';
import type { JWK } from 'oidc-provider';

const createSecret = () => randomBytes(32).toString('hex');

export async function createSecrets() {
  // `exportJWK` fails on a private key that isn't extractable.
  const { privateKey } = await generateKeyPair('ES256', { extractable: true });
  const key = { ...(await exportJWK(privateKey)), use: 'sig', alg: 'ES256' } as JWK;
  return { tokens: createSecret(), cookies: createSecret(), sip: createSecret(), keys: [key] };
}
