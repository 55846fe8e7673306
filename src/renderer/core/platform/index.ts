export { connectCrmFrame, crmFrameEvents, tellCrmFrameReady, useEmbeddedCrm } from './crmFrame';
export {
  type BrowserInfo,
  getOperatingSystem,
  getTrackingClient,
  isDesktopApp,
  isEmbeddedInCti,
  isMac,
  isWindows,
  type OperatingSystem,
} from './environment';
export type {
  AppEnvironment,
  ConfirmRequest,
  PermissionState,
  Platform,
  SwitchSetting,
  ThemeSetting,
} from './platform';
export { PlatformBridge } from './platformBridge';
export {
  type DeepLinkDialog,
  type DeepLinkHandlers,
  isLoginServerAddress,
  routeDeepLink,
} from './routeDeepLink';
export { getOsNotificationSettingsUrl, isSafeAddress, toMailtoAddress } from './safeAddress';
export { settingsEvents } from './settingsEvents';
