import { onAuthStateChanged, signOut } from 'firebase/auth';
import {
  completeSignIn,
  forgetExpiredLogin,
  getAccessToken,
  handleSessionExpired,
  localLogout,
  logoutAnyway,
  onLoginDropped,
  readLoginUserId,
  readTokens,
  SessionError,
  SessionErrorCode,
  sessionEvents,
  setAsksForPassword,
  signInToCloud,
} from '@/renderer/core/auth';
import { getCloudAuth } from '@/renderer/core/cloud';
import { appLogger } from '@/renderer/core/logging';
import { keepListening, within } from '@/renderer/core/waiting';
import { whenNoWindowHolds } from '@/renderer/core/windowLocks';
import { whenWritable } from '@/renderer/core/writeGate';

/** How long the page leaves the stored cloud sign-in to the relay worker. */
const RELAY_FIRST_MS = 1000;

export type AuthState =
  { status: 'loading' } | { status: 'signedOut' } | { status: 'signedIn'; userId: string };

/** Whose login this is, without asking the cloud. The login server's answer may be about somebody else. */
export const readLastUserId = (): string | undefined => (readSignInAnswer() ? undefined : readLoginUserId());

/** Follows login and cloud user, which belong together: one without the other is mended or ended. */
export function followAuthState(
  onChange: (state: AuthState) => void,
  onError: (error: unknown) => void,
): () => void {
  let isStopped = false;
  let isSignedIn = readLastUserId() !== undefined;
  const report = (state: AuthState) => {
    isSignedIn = state.status === 'signedIn';
    if (!isStopped) onChange(state);
  };
  /** Clearing the browser's data signs out unasked, so calls and texts that still run may end first. */
  const reportLostLogin = async () => {
    if (isSignedIn) await whenNoWindowHolds('window-at-work');
    if (!readTokens()) report({ status: 'signedOut' });
  };
  const fail = (error: unknown) => {
    appLogger.error('The sign-in failed', error);
    // Somebody who is signed in has only come back to an old answer.
    if (!readLoginUserId()) setAsksForPassword(true);
    if (!isStopped) onError(error);
  };

  const signIn = async () => {
    try {
      await signInToCloud();
    } catch (error) {
      // A login that the service has no use for would only bring the same refusal at the next start.
      if (isRefusal(error)) await logoutAnyway();
      report({ status: 'signedOut' });
      fail(error);
    }
  };

  let stopSigningIn = () => {};
  const start = async () => {
    try {
      // Whoever is still signed in to the cloud here may be somebody else.
      if (await takeSignInAnswer()) await signOut(getCloudAuth());
    } catch (error) {
      fail(error);
    }
    // The browser lets one of them at it at a time, and a page that still draws would keep the documents waiting.
    if (readLastUserId()) await within(RELAY_FIRST_MS, whenWritable(), () => {});
    if (isStopped) return () => {};
    return onAuthStateChanged(getCloudAuth(), (user) => {
      const hasLogin = readTokens() !== undefined;
      stopSigningIn();
      if (user && hasLogin) {
        forgetExpiredLogin();
        report({ status: 'signedIn', userId: user.uid });
        getAccessToken('sign-in').catch((error) => appLogger.warn('Could not refresh the login', error));
      } else if (user) {
        void localLogout();
      } else if (hasLogin && (isSignedIn || readLoginUserId())) {
        stopSigningIn = keepSigningIn();
      } else if (hasLogin) {
        void signIn();
      } else {
        void reportLostLogin();
      }
    });
  };

  const started = start();
  const stopFollowingLogin = onLoginDropped((isCleared) => {
    stopSigningIn();
    if (isCleared) void reportLostLogin();
    else report({ status: 'signedOut' });
  });
  const leave = () => report({ status: 'signedOut' });
  sessionEvents.on('left', leave);
  return () => {
    isStopped = true;
    stopSigningIn();
    stopFollowingLogin();
    sessionEvents.off('left', leave);
    void started.then((stop) => stop());
  };
}

/** Somebody who was signed in stays so while the cloud can't be reached. Only a refusal ends the login. */
const keepSigningIn = () =>
  keepListening((_succeed, fail) => {
    let isStopped = false;
    signInToCloud().catch((error) => {
      if (isStopped) return;
      appLogger.warn('The cloud sign-in failed, trying again', error);
      if (isRefusal(error)) handleSessionExpired();
      fail();
    });
    return () => {
      isStopped = true;
    };
  });

const isRefusal = (error: unknown) =>
  error instanceof SessionError &&
  [SessionErrorCode.USER_NOT_FOUND, SessionErrorCode.INSUFFICIENT_PRODUCT].includes(error.code);

/** True when the page was opened with the login server's answer. The answer leaves the address at once. */
async function takeSignInAnswer(): Promise<boolean> {
  const answer = readSignInAnswer();
  if (!answer) return false;
  window.history.replaceState(null, '', window.location.pathname);
  const route = await completeSignIn(answer);
  if (route) window.location.hash = route;
  return true;
}

function readSignInAnswer(): URLSearchParams | undefined {
  const answer = new URLSearchParams(window.location.search);
  return answer.has('state') && (answer.has('code') || answer.has('error')) ? answer : undefined;
}
