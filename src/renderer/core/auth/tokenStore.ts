import { z } from 'zod';
import { localStore } from '@/shared/localStore';

const TokensSchema = z.object({
  accessToken: z.string(),
  refreshToken: z.string(),
  /** Time in milliseconds. */
  expiresAt: z.number(),
});
export type Tokens = z.output<typeof TokensSchema>;

/** All windows of the app share one login. */
export function readTokens(): Tokens | undefined {
  try {
    return TokensSchema.parse(JSON.parse(localStore.getItem('loginTokens') ?? 'null'));
  } catch {
    return undefined;
  }
}

export const storeTokens = (tokens: Tokens) => localStore.setItem('loginTokens', JSON.stringify(tokens));
export const dropTokens = () => localStore.removeItem('loginTokens');
