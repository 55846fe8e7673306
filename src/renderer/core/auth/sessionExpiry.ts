import EventEmitter from 'eventemitter3';
import { localStore } from '@/shared/localStore';
import { followLocalStore } from '../followLocalStore';
import { appLogger } from '../logging';
import { PlatformBridge } from '../platform';
import { isHeldInAnyWindow, whenNoWindowHolds } from '../windowLocks';
import { localLogout } from './localLogout';
import { asksForPassword } from './signIn';
import { readLoginUserId, readTokens } from './tokenStore';

/**
 * `expired`: the end of a login has to wait for some window's work, or no longer has to. `left`: the user goes on to the
 * login screen in this window, which has none.
 */
export const sessionEvents = new EventEmitter<{ expired: () => void; left: () => void }>();

/** Refresh token of the login that has expired: each is refused many times, but ends once. */
let expiredLogin: string | undefined;
let isEndHeldUp = false;

/** The service no longer accepts the login: the user has to sign in again, once no window needs this one. */
export function handleSessionExpired(): void {
  const login = readTokens()?.refreshToken;
  if (!login || login === expiredLogin) return;
  expiredLogin = login;
  appLogger.warn('The login has expired');
  void endWhenIdle(login);
}

async function endWhenIdle(login: string) {
  // The user may sign in again in another window.
  const isReplaced = () => readTokens()?.refreshToken !== login;
  // The service refuses the login as soon as a sign-out begins.
  await whenNoWindowHolds('sign-out');
  if (isReplaced()) return;
  const stopFollowing = followLocalStore('loginTokens', () => isReplaced() && setEndHeldUp(false));
  setEndHeldUp(await isHeldInAnyWindow('window-at-work'));
  await whenNoWindowHolds('window-at-work');
  stopFollowing();
  setEndHeldUp(false);
  if (!isReplaced()) await endExpiredSession();
}

function setEndHeldUp(isHeldUp: boolean) {
  isEndHeldUp = isHeldUp;
  sessionEvents.emit('expired');
}

export const isExpiredLoginInUse = () => isEndHeldUp;

const markExpired = () => localStore.setItem('loginExpired', readLoginUserId() ?? '');

/** Leaves the login to the windows that need it. Signing in again as the same user mends it for them too. */
export function leaveExpiredSession(): void {
  markExpired();
  sessionEvents.emit('left');
}

/** Signs the user out; everything they had stored stays. */
export async function endExpiredSession(): Promise<void> {
  // A reload in the middle of a sign-out leaves the rest of it to do.
  if (!asksForPassword()) {
    markExpired();
    PlatformBridge.notification.showLogout();
  }
  await localLogout();
}

/** True on the login screen of each window after a login that ended by itself. */
export const hasLoginExpired = () => localStore.getItem('loginExpired') !== null;

/** Whose login that was. */
export const readExpiredUserId = () => localStore.getItem('loginExpired') || undefined;

export const forgetExpiredLogin = () => localStore.removeItem('loginExpired');
