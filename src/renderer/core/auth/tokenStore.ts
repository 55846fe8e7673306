import EventEmitter from 'eventemitter3';
import { z } from 'zod';
import { localStore } from '@/shared/localStore';

const TokensSchema = z.object({
  accessToken: z.string(),
  refreshToken: z.string(),
  /** Time in milliseconds. */
  expiresAt: z.number(),
});
export type Tokens = z.output<typeof TokensSchema>;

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
  localStore.removeItem('loginUserId');
  localStore.removeItem('startCache');
}
