import { readTokens, type Tokens } from './tokenStore';

let pageUser: { userId: string; subject?: string } | undefined;

/**
 * A page works for one user, the first it is asked about: what it is still busy with after their sign-out must not go out
 * as the next one.
 */
export function isPageOf(userId: string): boolean {
  pageUser ??= { userId, subject: readTokens()?.subject };
  return pageUser.userId === userId;
}

/** The login that all windows share, unless another one has signed in as somebody else. */
export function readOwnTokens(): Tokens | undefined {
  const tokens = readTokens();
  return pageUser?.subject && tokens?.subject !== pageUser.subject ? undefined : tokens;
}
