import EventEmitter from 'eventemitter3';
import { z } from 'zod';
import { localStore } from '@/shared/localStore';
import { appLogger } from '../logging';

const TokensSchema = z.object({
  accessToken: z.string(),
  refreshToken: z.string(),
  /** Time in milliseconds. */
  expiresAt: z.number(),
  /** The login server's id of whoever has signed in. */
  subject: z.string().optional(),
});
export type Tokens = z.output<typeof TokensSchema>;
const RenewalSchema = z.object({ usedToken: z.string(), tokens: TokensSchema });
const RENEWALS = 'login-renewals';
const LAST_RENEWAL = '/last';

const loginEvents = new EventEmitter<{ dropped: (isCleared: boolean) => void }>();

/** All windows of the app share one login. */
export function readTokens(): Tokens | undefined {
  try {
    return TokensSchema.parse(JSON.parse(localStore.getItem('loginTokens') ?? 'null'));
  } catch {
    return undefined;
  }
}

export const storeTokens = (tokens: Tokens) => localStore.setItem('loginTokens', JSON.stringify(tokens));

/**
 * Keeps what the last refresh token was traded for. A window learns of another one's change to the local storage a moment
 * late, and would use the old token again; the cache is the same for all at any time. A sign-out deletes it, with all that
 * is put into it afterwards by whoever has opened it before.
 */
export async function openRenewals(): Promise<Cache | undefined> {
  try {
    return await caches.open(RENEWALS);
  } catch (error) {
    // Some private windows have no cache.
    appLogger.warn('Could not keep the renewed login for other windows', error);
  }
}

export async function findRenewal(
  renewals: Cache | undefined,
  refreshToken: string,
): Promise<Tokens | undefined> {
  try {
    const last = await renewals?.match(LAST_RENEWAL);
    const { usedToken, tokens } = RenewalSchema.parse(await last?.json());
    return usedToken === refreshToken ? tokens : undefined;
  } catch {
    return undefined;
  }
}

export const keepRenewal = (renewals: Cache | undefined, renewal: z.output<typeof RenewalSchema>) =>
  renewals
    ?.put(LAST_RENEWAL, Response.json(renewal))
    .catch((error) => appLogger.warn('Could not keep the renewed login for other windows', error));

/** Whose login it is, once the cloud has said so. A start takes it without asking again first. */
export const readLoginUserId = (): string | undefined =>
  (readTokens() && localStore.getItem('loginUserId')) ?? undefined;

export function storeLoginUserId(userId: string): void {
  if (readTokens()) localStore.setItem('loginUserId', userId);
}

/** With the tokens goes all that lets a start show their user. */
export function dropTokens(): void {
  localStore.removeItem('loginTokens');
  forgetLoginUser();
  loginEvents.emit('dropped', false);
}

/**
 * Calls back when nobody is signed in any more, whichever window has ended the login; with true when it went with all
 * that was stored.
 */
export function onLoginDropped(callback: (isCleared: boolean) => void): () => void {
  const follow = ({ key, newValue }: StorageEvent) => {
    if (key === null || (key === 'loginTokens' && newValue === null)) callback(key === null);
  };
  loginEvents.on('dropped', callback);
  window.addEventListener('storage', follow);
  return () => {
    loginEvents.off('dropped', callback);
    window.removeEventListener('storage', follow);
  };
}

export function forgetLoginUser(): void {
  globalThis.caches?.delete(RENEWALS).catch(() => {});
  localStore.removeItem('loginUserId');
  localStore.removeItem('startCache');
}
