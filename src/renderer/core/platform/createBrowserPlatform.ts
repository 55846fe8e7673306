/*
 * Builds the platform object for the app running in a browser, on top of web APIs such as the
 * clipboard, media devices and notifications. What a tab can't do is filled with functions that do
 * nothing or report no support, so callers need no case of their own for the browser. The theme
 * lives in the local store: a change is written there, then read back, applied to the page and
 * announced through `settingsEvents`. Creating the platform already starts following the stored
 * theme.
 */
import { localStore } from '@/shared/localStore';
import { followLocalStore } from '../followLocalStore';
import { exportLogFile } from '../logging/exportLogFile';
import { appLogger } from '../logging/loggers';
import { createBrowserNotification } from './browserNotification';
import { checkMicrophonePermission, checkNotificationPermission, toPermission } from './browserPermissions';
import { dialOrKeep } from './dialOrKeep';
import { getAppVersion, getOperatingSystem, isEmbeddedInCti, readBrowser } from './environment';
import { handleExtensionClick2Dial } from './handleExtensionClick2Dial';
import { hidSetting } from './hidSetting';
import type { Platform, PlatformSettings, ThemeSetting } from './platform';
import { contactNameFormat, createLanguageSetting, restartPage, sortContactsBy } from './restartingSettings';
import { isSafeAddress } from './safeAddress';
import { downloadUrl, saveFile } from './saveFile';
import { settingsEvents } from './settingsEvents';

/**
 * Subscribing still returns a function, so callers can unsubscribe without a check.
 */
const noSubscription = () => () => {};
const unsupportedSwitch = { supported: () => false, getSetting: async () => false, setSetting: () => {} };

/** A browser tab; a CRM's frame is one too, with fewer means. */
export function createBrowserPlatform(): Platform {
  const showWindow = () => window.focus();
  return {
    platform: () => 'web',
    productName: () => 'parlona',
    version: getAppVersion,
    os: getOperatingSystem,
    browser: () => readBrowser(),
    deviceId: async () => '',
    deviceName: async () => '',
    isEmbeddedInCti,
    // The hash wins over the pathname: "#/main/contacts" gives "/main/contacts". An empty hash
    // falls through to the pathname.
    getPagePath: () => window.location.hash.replace(/^#/, '') || window.location.pathname,

    openInBrowser: (address, sameTab = false) => {
      // The check comes first because an address such as a "javascript:" one would run as code
      // when opened.
      if (!isSafeAddress(address)) return appLogger.warn('Refused to open an address of an unsafe kind');
      window.open(address, sameTab ? '_self' : '_blank', 'noopener,noreferrer');
    },
    downloadUrl,
    writeToClipboard: (text) => {
      // Browsers leave `clipboard` undefined on pages without a secure context; the optional chain
      // then skips the `catch` as well, and nothing is copied.
      navigator.clipboard?.writeText(text).catch((error) => appLogger.warn('Could not copy the text', error));
    },
    exportLog: () => {
      exportLogFile().then(
        (file) => saveFile(file, file.name),
        (error) => appLogger.error('Could not export the log', error),
      );
    },
    getLogFiles: async () => [await exportLogFile()],
    showCrashWindow: () => {},
    setApplicationUrl: () => {},
    // Called without a number, `setAppBadge` shows a plain mark, not a count. Both methods are
    // missing in some browsers, hence the optional calls.
    setMissedCalls: (hasMissedCalls) => {
      // Only a page that is installed as an app has an icon to mark; others, and a CRM's frame, may be refused.
      (hasMissedCalls ? navigator.setAppBadge?.() : navigator.clearAppBadge?.())?.catch(() => {});
    },
    setPopoutCallWindowState: () => {},
    onPopoutCommand: noSubscription,

    handleUri: ({ onCall }) => {
      const dial = dialOrKeep(onCall);
      // What the extension handler returns is passed on as the result of `handleUri`. The number
      // is handed to `dial` before the window is brought forward.
      return handleExtensionClick2Dial((phoneNumber) => {
        dial(phoneNumber);
        showWindow();
      });
    },
    openMenu: () => {},
    onEndRequested: noSubscription,
    onToggleSidebar: noSubscription,
    onSettingsShortcut: noSubscription,
    onPowerMonitorSuspend: noSubscription,
    onPowerMonitorResume: noSubscription,

    checkMicrophonePermission,
    // Opening a stream is what makes the browser ask. Any failure ends as "denied", including a
    // `deviceId` that matches no device, since `exact` allows no substitute.
    _requestMicrophonePermission: async (deviceId) => {
      try {
        const audio = deviceId ? { deviceId: { exact: deviceId } } : true;
        const stream = await navigator.mediaDevices.getUserMedia({ audio });
        // The stream was opened just for the question; with its tracks running, the microphone
        // would stay in use.
        for (const track of stream.getTracks()) track.stop();
        return 'granted';
      } catch (error) {
        appLogger.warn('The microphone was refused', error);
        return 'denied';
      }
    },
    checkNotificationPermission,
    requestNotificationPermission: async () =>
      'Notification' in window ? toPermission(await Notification.requestPermission()) : 'denied',

    window: { showWindow, resizeWindow: () => {}, forceReload: () => window.location.reload() },
    notification: createBrowserNotification(showWindow),
    settings: createBrowserSettings(),
  };
}

function createBrowserSettings(): PlatformSettings {
  // Takes no theme but reads the store again, so it serves both a choice made here and a change
  // reported by `followLocalStore`. The page is updated before listeners hear of it.
  const showTheme = () => {
    applyStoredTheme();
    settingsEvents.emit('theme-changed', readStoredTheme());
  };
  followLocalStore('theme', showTheme);
  return {
    getSystemLocale: async () => navigator.language,
    theme: {
      supported: () => true,
      getSetting: async () => readStoredTheme(),
      setSetting: async (theme) => {
        // "system" is stored as a missing key, which `readStoredTheme` turns back into "system".
        if (theme === 'system') localStore.removeItem('theme');
        else localStore.setItem('theme', theme);
        // Has to follow the write, because it reads the theme from the store.
        showTheme();
      },
      getListener: () => settingsEvents,
    },
    preferredLanguage: createLanguageSetting(restartPage),
    contactNameFormat,
    sortContactsBy,
    launchOnStartup: unsupportedSwitch,
    minimized: unsupportedSwitch,
    incomingCallFocus: { supported: () => false },
    hid: hidSetting,
    popoutCallWindow: {
      supported: () => false,
      getSetting: async () => false,
      setSetting: () => {},
      onSettingChanged: noSubscription,
    },
    globalShortcuts: { supported: () => false, setSetting: () => {}, setIncomingCallShortcuts: () => {} },
    listenForIntegrationConnected: noSubscription,
  };
}

function readStoredTheme(): ThemeSetting {
  const theme = localStore.getItem('theme');
  // An unknown stored value counts as "system", so nothing but "dark" or "light" can reach the
  // page's attribute.
  return theme === 'dark' || theme === 'light' ? theme : 'system';
}

function applyStoredTheme() {
  const theme = readStoredTheme();
  // For "system" the attribute is absent rather than set to that word.
  if (theme === 'system') document.documentElement.removeAttribute('data-theme');
  else document.documentElement.setAttribute('data-theme', theme);
}
