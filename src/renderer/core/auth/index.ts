export { getAccessToken, refreshAccessToken } from './accessToken';
export { getCurrentUid, getFirebaseIdToken, signInToCloud } from './cloudSignIn';
export { localLogout } from './localLogout';
export { logout } from './logout';
export { SessionError, SessionErrorCode } from './sessionError';
export { endExpiredSession, handleSessionExpired, hasLoginExpired, sessionEvents } from './sessionExpiry';
export { completeSignIn, createSignInAddress, startSignIn } from './signIn';
export { readTokens } from './tokenStore';
