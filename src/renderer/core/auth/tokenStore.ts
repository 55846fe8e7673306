import { z } from 'zod';
import { TOKENS_KEY } from './tokensKey';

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
    return TokensSchema.parse(JSON.parse(localStorage.getItem(TOKENS_KEY) ?? 'null'));
  } catch {
    return undefined;
  }
}

export const storeTokens = (tokens: Tokens) => localStorage.setItem(TOKENS_KEY, JSON.stringify(tokens));
export const dropTokens = () => localStorage.removeItem(TOKENS_KEY);
