import type EventEmitter from 'eventemitter3';
import type {
  ApplicationMenu,
  BridgeTheme,
  MenuCommand,
  PopoutCallWindowState,
  PopoutCommand,
  Unsubscribe,
} from '@/bridge';
import type { Language } from '@/i18n';
import type { BrowserInfo, OperatingSystem } from './environment';
import type { DeepLinkHandlers } from './routeDeepLink';

export type PermissionState = 'prompt' | 'granted' | 'denied';
export type ThemeSetting = BridgeTheme;
export type AppEnvironment = 'prod' | 'staging' | 'dev';

/** Asks the user before a change that restarts the app. */
export type ConfirmRequest = { text: string; actionLabel: string; onAction: () => Promise<void> };
type ShowConfirm = (request: ConfirmRequest) => void;

type SwitchSetting = {
  supported: () => boolean;
  getSetting: () => Promise<boolean>;
  setSetting: (isOn: boolean) => Promise<void> | void;
};

type RestartingSetting = {
  supported: () => boolean;
  setSetting: (showConfirm: ShowConfirm, save: () => Promise<unknown>) => void;
};

export type SettingsEvents = {
  'theme-changed': (theme: ThemeSetting) => void;
  /** The page is about to end as the user wants it. The desktop shell needn't give it a `pagehide`. */
  restarting: () => void;
};

export type PlatformSettings = {
  getSystemLocale: () => Promise<string>;
  theme: {
    supported: () => boolean;
    getSetting: () => Promise<ThemeSetting>;
    setSetting: (theme: ThemeSetting) => Promise<void>;
    getListener: () => EventEmitter<SettingsEvents>;
  };
  preferredLanguage: {
    supported: () => boolean;
    setSetting: (language: Language, showConfirm: ShowConfirm, sync?: () => Promise<unknown>) => void;
    /** Takes the language over at once: the desktop app starts anew, a browser reloads the page. */
    apply: (language: Language) => void;
  };
  contactNameFormat: RestartingSetting;
  sortContactsBy: RestartingSetting;
  launchOnStartup: SwitchSetting;
  minimized: SwitchSetting;
  incomingCallFocus: { supported: () => boolean };
  hid: { supported: () => boolean; requestHidDevice: () => Promise<HIDDevice[]> };
  popoutCallWindow: {
    supported: () => boolean;
    getSetting: () => Promise<boolean> | undefined;
    setSetting: (isOn: boolean) => void;
    onSettingChanged: (listener: (event: unknown, isOn: boolean) => void) => Unsubscribe | undefined;
  };
  globalShortcuts: {
    supported: () => boolean;
    setSetting: (isOn: boolean) => void;
    setIncomingCallShortcuts: (shortcuts: { accept: string; decline: string }) => void;
  };
  listenForIntegrationConnected: (callback: (integrationName: string) => void) => Unsubscribe;
};

export type PlatformNotification = {
  incomingCall: (call: { id: string; title: string; message: string }) => void;
  clearIncomingCall: (id: string) => void;
  onCallAccepted: (callback: (id: string) => void) => Unsubscribe;
  onCallRejected: (callback: (id: string) => void) => Unsubscribe;
  showWelcome: () => void;
  showLogout: () => void;
  showConnectionLost: () => void;
  clearConnectionLost: () => void;
};

/** What the app asks of the place it runs in: the desktop shell, a browser or a CRM's frame. */
export type Platform = {
  platform: () => 'desktop' | 'web';
  productName: () => string;
  version: () => string;
  os: () => OperatingSystem;
  browser: () => BrowserInfo | null;
  deviceId: () => Promise<string>;
  deviceName: () => Promise<string>;
  isEmbeddedInCti: () => boolean;
  getPagePath: () => string;

  openInBrowser: (address: string, sameTab?: boolean) => void;
  downloadUrl: (address: string, fileName: string) => Promise<void>;
  writeToClipboard: (text: string) => void;
  exportLog: () => void;
  getLogFiles: () => Promise<File[]>;
  showCrashWindow: () => void;
  setApplicationUrl: (environment: AppEnvironment) => void;
  setMissedCalls: (hasMissedCalls: boolean) => void;
  setPopoutCallWindowState: (state: PopoutCallWindowState) => void;
  onPopoutCommand: (callback: (command: PopoutCommand) => void) => Unsubscribe;

  /** Listens for the links and numbers that reach the app from outside. */
  handleUri: (handlers: DeepLinkHandlers) => Unsubscribe;
  openMenu: () => void;
  /** Only in a desktop shell that has no native menu. */
  drawnMenu?: { read: () => Promise<ApplicationMenu>; run: (command: MenuCommand) => void };
  /** Whoever listens is asked before the desktop app reloads, clears its cache or quits, which `proceed` does. */
  onEndRequested: (ask: (label: string, proceed: () => void) => void) => Unsubscribe;
  onToggleSidebar: (callback: () => void) => Unsubscribe;
  onSettingsShortcut: (callback: () => void) => Unsubscribe;
  onPowerMonitorSuspend: (callback: () => void) => Unsubscribe;
  onPowerMonitorResume: (callback: () => void) => Unsubscribe;

  checkMicrophonePermission: (setPermission: (state: PermissionState) => void) => void;
  _requestMicrophonePermission: (deviceId?: string) => Promise<'granted' | 'denied'>;
  checkNotificationPermission: (setPermission: (state: PermissionState) => void) => void;
  requestNotificationPermission: () => Promise<PermissionState>;

  window: { showWindow: () => void; resizeWindow: () => void; forceReload: () => void };
  notification: PlatformNotification;
  settings: PlatformSettings;
};
