export { getAccessToken } from './accessToken';
export { beforeLeaving, beforeSignOut } from './beforeLeaving';
export { getCurrentUid, getFirebaseIdToken, signInToCloud } from './cloudSignIn';
export { followMagicLink, HAND_OVER_PATH, handSignInOver, startDesktopSignIn } from './handOver';
export { localLogout } from './localLogout';
export { logout, logoutAnyway } from './logout';
export { isPageOf } from './pageUser';
export { SessionError, SessionErrorCode } from './sessionError';
export {
  endExpiredSession,
  forgetExpiredLogin,
  handleSessionExpired,
  hasLoginExpired,
  isExpiredLoginInUse,
  leaveExpiredSession,
  readExpiredUserId,
  sessionEvents,
} from './sessionExpiry';
export { asksForPassword, completeSignIn, setAsksForPassword, startSignIn } from './signIn';
export { handAnswerToFrame, isFramed } from './signInWindow';
export { onLoginDropped, readLoginUserId, readTokens, storeLoginUserId } from './tokenStore';
