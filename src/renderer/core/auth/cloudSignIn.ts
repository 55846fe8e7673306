/*
 * Ties the login to the Firebase user. The login's access token is traded at the gateway for a
 * custom token, which signs the user in to the cloud; the resulting uid is stored so that it can
 * be read before Firebase has restored its user. ID tokens are then taken from that user, with
 * retries.
 */
import { signInWithCustomToken, type User } from 'firebase/auth';
import { z } from 'zod';
import { getGatewayBaseUrl } from '@/renderer/data';
import { getCloudAuth } from '../cloud';
import { createHttpClient } from '../http/httpClient';
import { HttpError } from '../http/httpError';
import { appLogger } from '../logging';
import { wait } from '../waiting';
import { getAccessToken } from './accessToken';
import { isPageOf, readOwnTokens } from './pageUser';
import { SessionError, SessionErrorCode } from './sessionError';
import { setAsksForPassword } from './signIn';
import { readLoginUserId, storeLoginUserId } from './tokenStore';

const ID_TOKEN_RETRY_DELAYS_MS = [1000, 2000, 3000, 4000, 5000];
const TokenAnswerSchema = z.object({ token: z.string() });
const REFUSALS: Record<number, SessionErrorCode> = {
  403: SessionErrorCode.INSUFFICIENT_PRODUCT,
  404: SessionErrorCode.USER_NOT_FOUND,
};

/** Signs in to the cloud as the user of the login. */
export async function signInToCloud(): Promise<User> {
  // Called without an argument it gives the present token; with a refused one it forces a renewal,
  // even if that token hasn't expired by the clock.
  const getToken = (refusedToken?: string) => getAccessToken('cloud-sign-in', refusedToken);
  const gateway = createHttpClient({
    baseURL: getGatewayBaseUrl(),
    token: await getToken(),
    renewToken: getToken,
  });
  try {
    const { data } = await gateway.post('/auth/firebase-token');
    // After a slow answer the cloud may belong to the next user.
    if (!readOwnTokens()) throw new SessionError(SessionErrorCode.SIGNED_OUT);
    const { user } = await signInWithCustomToken(getCloudAuth(), TokenAnswerSchema.parse(data).token);
    storeLoginUserId(user.uid);
    setAsksForPassword(false);
    return user;
  } catch (error) {
    // Only 403 and 404 from the gateway become session errors. Other failures, such as a 500, are
    // thrown on unchanged.
    const code = error instanceof HttpError ? REFUSALS[error.status] : undefined;
    if (code) throw new SessionError(code, `The cloud sign-in was refused: ${code}`, { cause: error });
    throw error;
  }
}

/** The app starts before the cloud has looked its user up. */
export const getCurrentUid = (): string | undefined => getCloudAuth().currentUser?.uid ?? readLoginUserId();

/** The cloud user's ID token; failures are tried again, waiting a second longer each time. */
export async function getFirebaseIdToken(forceRefresh = false, retries = 5): Promise<string> {
  await getCloudAuth().authStateReady();
  // With five retries there are up to six attempts and 15 seconds of waiting between them; the
  // last error is then thrown.
  for (let attempt = 0; ; attempt++) {
    try {
      const user = getCloudAuth().currentUser;
      // Thrown inside the `try`, so a user who is missing or isn't this page's is waited for like
      // a failed request.
      if (!user || !isPageOf(user.uid))
        throw new Error('Firebase auth token is not available for websocket authentication');
      return await user.getIdToken(forceRefresh);
    } catch (error) {
      if (attempt >= retries) throw error;
      appLogger.warn('Could not get the ID token, trying again', error);
      // More retries than listed delays keep to the last one, 5000 ms.
      const delayMs = ID_TOKEN_RETRY_DELAYS_MS[attempt] ?? ID_TOKEN_RETRY_DELAYS_MS.at(-1)!;
      await wait(delayMs);
    }
  }
}
