import type { LogRecord } from '@/shared';

export type Unsubscribe = () => void;
export type BridgeTheme = 'system' | 'light' | 'dark';

/** What the popout call window shows; the main page builds it, the shell passes it on. */
export type PopoutCallWindowState = {
  callState: string;
  direction: 'INCOMING' | 'OUTGOING';
  title: string;
  subTitle?: string;
  theme: BridgeTheme;
  avatarUrl?: string;
  avatarType?: string;
  establishedAt?: number;
  terminatedAt?: number;
} | null;

type Listener<Args extends unknown[] = []> = (callback: (...args: Args) => void) => Unsubscribe;

/** What the desktop shell can place into a page. */
type BridgeMembers = {
  // App and log
  getAppVersion: () => string;
  getSessionStartId: () => string;
  getDeviceId: () => Promise<string>;
  getDeviceName: () => Promise<string>;
  getSystemLocale: () => Promise<string>;
  writeLogRecord: (record: LogRecord) => void;
  getLogRecords: () => Promise<LogRecord[]>;
  onShellLogRecord: Listener<[record: LogRecord]>;
  exportLog: () => void;
  showCrashWindow: () => void;

  // Links
  openExternal: (address: string) => void;
  downloadUrl: (address: string, fileName: string) => void;
  writeToClipboard: (text: string) => void;
  /** Deep links as the shell got them; it keeps one until the page says that it listens. */
  onDeepLink: Listener<[address: string]>;
  notifyPageReady: () => void;

  // Window and menu
  showWindow: () => void;
  resizeWindow: () => void;
  forceReload: () => void;
  openMenu: () => void;
  onToggleSidebar: Listener;
  onSettingsShortcut: Listener;
  setMissedCalls: (hasMissedCalls: boolean) => void;
  setApplicationUrl: (environment: 'prod' | 'staging' | 'dev') => void;
  onPowerMonitorSuspend: Listener;
  onPowerMonitorResume: Listener;

  // Notifications and calls
  showIncomingCall: (call: { id: string; title: string; message: string }) => void;
  clearIncomingCall: (id: string) => void;
  onCallAccepted: Listener<[id: string]>;
  onCallRejected: Listener<[id: string]>;
  showWelcomeNotification: () => void;
  showLogoutNotification: () => void;
  showConnectionLostNotification: () => void;
  clearConnectionLostNotification: () => void;
  setPopoutCallWindowState: (state: PopoutCallWindowState) => void;

  // Permissions
  getMicrophoneStatus: () => Promise<'not-determined' | 'granted' | 'denied' | 'restricted' | 'unknown'>;
  requestMicrophonePermission: () => Promise<'granted' | 'denied'>;

  // Preferences
  getCurrentTheme: () => Promise<BridgeTheme>;
  changeTheme: (theme: BridgeTheme) => Promise<void>;
  setPreferredLanguage: (language: 'DE' | 'EN') => void;
  getLaunchOnStartup: () => Promise<boolean>;
  setLaunchOnStartup: (isOn: boolean) => Promise<void>;
  getStartMinimized: () => Promise<boolean>;
  setStartMinimized: (isOn: boolean) => Promise<void>;
  toggleGlobalShortcutsSetting: (isOn: boolean) => void;
  setIncomingCallShortcuts: (shortcuts: { accept: string; decline: string }) => void;
  getPopoutCallWindowSetting: () => Promise<boolean>;
  togglePopoutCallWindowSetting: (isOn: boolean) => void;
  onPopoutCallWindowSettingChanged: (callback: (event: unknown, isOn: boolean) => void) => Unsubscribe;
};

/** The page can be newer than the installed shell, so every member but the two plain values can be missing. */
export type DesktopBridge = {
  platform: 'win32' | 'darwin' | 'linux';
  osVersion: string;
} & Partial<BridgeMembers>;

declare global {
  var desktopBridge: DesktopBridge | undefined;
}
