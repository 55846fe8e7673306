/*
 * Configures the platform's client with two hooks: one builds headers with a trace and the user's
 * token, the other handles failures. A failure with a token status is sent once more with a newly
 * fetched token. What still fails is logged and thrown as an `Error` with translated words where
 * there are some, and with the original error as its `cause`.
 */
import { z } from 'zod';
import { findTranslation, k, t } from '@/i18n';
import {
  configureDorixClient,
  DorixRequestError,
  getBuildSettings,
  type SendAgain,
  zProblemDetails,
} from '@/renderer/data';
import { getFirebaseIdToken } from '../auth';
import { apiLogger } from '../logging';
import { addClientHeaders, addTraceContext } from './requestHeaders';

/**
 * 403 counts too, so a plain lack of rights also costs one renewal and one repeat before it is
 * reported.
 */
const TOKEN_STATUSES = [401, 403];

/** Sets up the client of the integration platform for this page or worker. */
export function initDorixClient(): void {
  configureDorixClient({
    baseUrl: getBuildSettings().VITE_PENDREL_BASE_URL,
    headers: async () => createHeaders(await getToken()),
    onError: async (error, sendAgain) => {
      const last = await retryWithNewToken(error, sendAgain);
      // Asking for the key, not the value, lets an answer of `undefined` count as success.
      if ('answer' in last) return last.answer;
      throw new Error(describeFailure(last.error), { cause: last.error });
    },
  });
}

/** The cloud's client keeps the token until it ends or somebody else signs in. */
async function getToken() {
  try {
    return await getFirebaseIdToken();
  } catch (error) {
    apiLogger.error('Failed to get Firebase token for request', error);
    throw error;
  }
}

const createHeaders = (token: string) => ({
  ...Object.fromEntries(addTraceContext(addClientHeaders(new Headers()))),
  authorization: `Bearer ${token}`,
});

type Outcome = { answer: unknown } | { error: unknown };

/**
 * Hands failures back as values, so that the caller words them in one place. If the renewal fails,
 * the request's first error is returned; after a repeat the second one counts, which may have
 * another status.
 */
async function retryWithNewToken(error: unknown, sendAgain: SendAgain): Promise<Outcome> {
  if (!(error instanceof DorixRequestError) || !TOKEN_STATUSES.includes(error.status)) return { error };
  apiLogger.warn(`Token issue (${error.status}), refreshing and retrying...`);
  let renewed: string;
  try {
    renewed = await getFirebaseIdToken(true);
  } catch (renewalError) {
    apiLogger.error('Failed to refresh token', renewalError);
    return { error };
  }
  try {
    return { answer: await sendAgain({ authorization: `Bearer ${renewed}` }) };
  } catch (secondError) {
    return { error: secondError };
  }
}

/** The words that a screen can show. */
function describeFailure(error: unknown): string {
  const status = error instanceof DorixRequestError ? error.status : 'Unknown';
  const fail = (text: string, logged = text) => {
    apiLogger.error(`API Error [${status}]: ${logged}`);
    return text;
  };
  // The schema's message goes to the log only, and the screen gets a general text.
  if (error instanceof z.ZodError)
    return fail(t(k.global_notification_errorSomethingWentWrong), error.message);
  const problem = zProblemDetails.safeParse(error instanceof DorixRequestError ? error.body : undefined);
  if (problem.success) {
    const { detail, translationKey } = problem.data;
    // A key without a translation falls back to `detail`. The log gets `detail` in both cases, so
    // its lines don't depend on the interface language.
    const entry = translationKey ? findTranslation(`global_pendrel_${translationKey}`) : undefined;
    return fail(entry ? t(entry) : detail, detail);
  }
  // No answer, or one that a gateway gave in the platform's place: neither has words that everybody understands.
  const text = navigator.onLine
    ? k.global_notification_errorTryAgainLater
    : k.global_notification_errorOffline;
  return fail(t(text), String(error));
}
