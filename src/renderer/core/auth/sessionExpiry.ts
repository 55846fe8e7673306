import EventEmitter from 'eventemitter3';
import { appLogger } from '../logging';
import { PlatformBridge } from '../platform';
import { localLogout } from './localLogout';
import { readTokens } from './tokenStore';

const EXPIRED_MARK = 'loginExpired';

/** Emits `expired` once per login. Whoever listens decides when `endExpiredSession` may run. */
export const sessionEvents = new EventEmitter<{ expired: () => void }>();

/** Refresh token of the login that has expired: each is refused many times, but ends once. */
let expiredLogin: string | undefined;

/** The service no longer accepts the login: the user has to sign in again. */
export function handleSessionExpired(): void {
  const login = readTokens()?.refreshToken;
  if (!login || login === expiredLogin) return;
  expiredLogin = login;
  appLogger.warn('The login has expired');
  if (!sessionEvents.emit('expired')) void endExpiredSession();
}

/** Signs the user out; everything they had stored stays. */
export async function endExpiredSession(): Promise<void> {
  sessionStorage.setItem(EXPIRED_MARK, 'true');
  PlatformBridge.notification.showLogout();
  await localLogout();
}

/** True on the login screen after a login that ended by itself. */
export const hasLoginExpired = () => sessionStorage.getItem(EXPIRED_MARK) === 'true';

export const forgetExpiredLogin = () => sessionStorage.removeItem(EXPIRED_MARK);
