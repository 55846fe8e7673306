import EventEmitter from 'eventemitter3';
import { appLogger } from '../logging';
import { PlatformBridge } from '../platform';
import { isHeldInAnyWindow, whenNoWindowHolds } from '../windowLocks';
import { localLogout } from './localLogout';
import { readTokens } from './tokenStore';

const EXPIRED_MARK = 'loginExpired';

/** Emits `expired` when the end of a login has to wait for some window's work. */
export const sessionEvents = new EventEmitter<{ expired: () => void }>();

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
  isEndHeldUp = await isHeldInAnyWindow('window-at-work');
  if (isEndHeldUp) sessionEvents.emit('expired');
  await whenNoWindowHolds('window-at-work');
  isEndHeldUp = false;
  // The user may have signed in again in another window.
  if (readTokens()?.refreshToken === login) await endExpiredSession();
}

export const isExpiredLoginInUse = () => isEndHeldUp;

/** Signs the user out; everything they had stored stays. */
export async function endExpiredSession(): Promise<void> {
  sessionStorage.setItem(EXPIRED_MARK, 'true');
  PlatformBridge.notification.showLogout();
  await localLogout();
}

/** True on the login screen after a login that ended by itself. */
export const hasLoginExpired = () => sessionStorage.getItem(EXPIRED_MARK) === 'true';

export const forgetExpiredLogin = () => sessionStorage.removeItem(EXPIRED_MARK);
