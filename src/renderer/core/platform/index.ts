export { connectCrmFrame, crmFrameEvents, tellCrmFrameReady, useEmbeddedCrm } from './crmFrame';
export {
  isDesktopApp,
  isMac,
  isWindows,
} from './environment';
export type {
  AppEnvironment,
  ConfirmRequest,
  PermissionState,
  Platform,
  ThemeSetting,
} from './platform';
export { PlatformBridge } from './platformBridge';
export { restartPage } from './restartingSettings';
export { isLoginServerAddress } from './routeDeepLink';
export { getOsNotificationSettingsUrl, isSafeAddress, toMailtoAddress } from './safeAddress';
export { settingsEvents } from './settingsEvents';
