/*
 * Builds the platform object for the installed desktop app by passing calls on to the bridge that
 * the shell puts on `globalThis`. Most calls go through the `shell` proxy, which stands in for
 * missing members with a function that logs and returns undefined; this is why results are
 * followed by a fallback after `??`. Settings report themselves as supported only after `offers`
 * has found the bridge members they need. Restarts and theme changes are announced through
 * `settingsEvents`, finished integrations through `linkEvents`.
 */
import EventEmitter from 'eventemitter3';
import type { DesktopBridge } from '@/bridge';
import { exportLogFile } from '../logging/exportLogFile';
import { appLogger } from '../logging/loggers';
import { dialOrKeep } from './dialOrKeep';
import { getAppVersion, getOperatingSystem } from './environment';
import { hidSetting } from './hidSetting';
import type { PermissionState, Platform, PlatformSettings } from './platform';
import { contactNameFormat, createLanguageSetting, sortContactsBy } from './restartingSettings';
import { routeDeepLink } from './routeDeepLink';
import { isSafeAddress } from './safeAddress';
import { downloadUrl } from './saveFile';
import { settingsEvents } from './settingsEvents';

/**
 * `Required` lets every member be called without a check. The types therefore don't show that a
 * call may yield undefined in an older shell.
 */
type Members = Required<Omit<DesktopBridge, 'platform'>>;
type Subscription = (callback: () => void) => (() => void) | undefined;

/** The installed shell can be older than the page: what it lacks is logged and does nothing. */
const shell = new Proxy({} as Members, {
  // The bridge is looked up at each access, not once at load.
  get: (_, name: keyof Members) =>
    globalThis.desktopBridge?.[name] ??
    (() => console.error(`The desktop app doesn't offer ${String(name)}`)),
});
/**
 * Asks the bridge directly, because through `shell` every member would seem to exist.
 */
const offers = (...names: (keyof Members)[]) => names.every((name) => globalThis.desktopBridge?.[name]);
/**
 * Takes a function that fetches the subscription, so the member is looked up when someone
 * subscribes. Fetched earlier, it would be fixed while the platform is being built. A shell
 * without it gives a function that does nothing for unsubscribing.
 */
const listen =
  (subscribe: () => Subscription): ((callback: () => void) => () => void) =>
  (callback) =>
    subscribe()(callback) ?? (() => {});

/**
 * Links `handleUri`, which emits, with `listenForIntegrationConnected` in the settings. Events
 * aren't kept: a name emitted while nobody listens is lost.
 */
const linkEvents = new EventEmitter<{ integrationConnected: (name: string) => void }>();

/**
 * Emitting is synchronous, so the listeners have run before the shell is told to act. Callers must
 * keep that order.
 */
const announceRestart = () => settingsEvents.emit('restarting');

/**
 * `drawnMenu` is decided once, while this object is built; the `supported` functions written out
 * here ask the bridge anew on each call.
 */
export function createDesktopPlatform(): Platform {
  return {
    platform: () => 'desktop',
    productName: () => 'parlona',
    version: getAppVersion,
    os: getOperatingSystem,
    browser: () => null,
    deviceId: async () => (await shell.getDeviceId()) ?? '',
    deviceName: async () => (await shell.getDeviceName()) ?? '',
    isEmbeddedInCti: () => false,
    getPagePath: () => window.location.hash.replace(/^#/, '') || window.location.pathname,

    openInBrowser: (address) => {
      if (isSafeAddress(address)) shell.openExternal(new URL(address, window.location.href).href);
      else appLogger.warn('Refused to open an address of an unsafe kind');
    },
    downloadUrl,
    writeToClipboard: (text) => shell.writeToClipboard(text),
    exportLog: () => shell.exportLog(),
    getLogFiles: async () => [await exportLogFile()],
    showCrashWindow: () => shell.showCrashWindow(),
    setApplicationUrl: (environment) => {
      announceRestart();
      shell.setApplicationUrl(environment);
    },
    setMissedCalls: (hasMissedCalls) => shell.setMissedCalls(hasMissedCalls),
    // Goes past `shell`, so a shell without the popout window is skipped without a log entry.
    setPopoutCallWindowState: (state) => globalThis.desktopBridge?.setPopoutCallWindowState?.(state),
    onPopoutCommand: (callback) => globalThis.desktopBridge?.onPopoutCommand?.(callback) ?? (() => {}),

    handleUri: (handlers) => {
      const showWindow = () => shell.showWindow();
      const onIntegrationConnected = (name: string) => linkEvents.emit('integrationConnected', name);
      const onCall = dialOrKeep(handlers.onCall);
      // `onCall` comes after the spread so that the version wrapped by `dialOrKeep` replaces the
      // plain one from `handlers`.
      const stop = shell.onDeepLink((address) =>
        routeDeepLink(address, { showWindow, onIntegrationConnected, ...handlers, onCall }),
      );
      // Must come after `onDeepLink`: a link that the shell sends once the page is ready would
      // otherwise find no listener.
      shell.notifyPageReady();
      return stop ?? (() => {});
    },
    openMenu: () => shell.openMenu(),
    drawnMenu: offers('getApplicationMenu', 'runMenuCommand')
      ? { read: () => shell.getApplicationMenu(), run: (command) => shell.runMenuCommand(command, false) }
      : undefined,
    // The command isn't run here. `ask` receives its label and a function that runs it, this time
    // with true, where the drawn menu passes false.
    onEndRequested: (ask) =>
      globalThis.desktopBridge?.onEndRequested?.(({ command, label }) =>
        ask(label, () => shell.runMenuCommand(command, true)),
      ) ?? (() => {}),
    onToggleSidebar: listen(() => shell.onToggleSidebar),
    onSettingsShortcut: listen(() => shell.onSettingsShortcut),
    onPowerMonitorSuspend: listen(() => shell.onPowerMonitorSuspend),
    onPowerMonitorResume: listen(() => shell.onPowerMonitorResume),

    checkMicrophonePermission: (setPermission) => void readMicrophonePermission().then(setPermission),
    // A shell that can't ask yields undefined, which counts as "denied".
    _requestMicrophonePermission: async () => (await shell.requestMicrophonePermission()) ?? 'denied',
    // Answers at once, without asking the shell.
    checkNotificationPermission: (setPermission) => setPermission('granted'),
    requestNotificationPermission: async () => 'granted',

    window: {
      showWindow: () => shell.showWindow(),
      resizeWindow: () => shell.resizeWindow(),
      forceReload: () => {
        announceRestart();
        shell.forceReload();
      },
    },
    notification: {
      incomingCall: (call) => shell.showIncomingCall(call),
      clearIncomingCall: (id) => shell.clearIncomingCall(id),
      onCallAccepted: (callback) => shell.onCallAccepted(callback) ?? (() => {}),
      onCallRejected: (callback) => shell.onCallRejected(callback) ?? (() => {}),
      showWelcome: () => shell.showWelcomeNotification(),
      showLogout: () => shell.showLogoutNotification(),
      showConnectionLost: () => shell.showConnectionLostNotification(),
      clearConnectionLost: () => shell.clearConnectionLostNotification(),
    },
    settings: createDesktopSettings(),
  };
}

async function readMicrophonePermission(): Promise<PermissionState> {
  const status = await shell.getMicrophoneStatus();
  // Only "not-determined" leaves room for a question. Any other status but "granted" becomes
  // "denied", as does undefined from a shell that lacks the method.
  if (status === 'not-determined') return 'prompt';
  return status === 'granted' ? 'granted' : 'denied';
}

function createDesktopSettings(): PlatformSettings {
  return {
    getSystemLocale: async () => (await shell.getSystemLocale()) ?? navigator.language,
    theme: {
      supported: () => offers('getCurrentTheme', 'changeTheme'),
      getSetting: async () => (await shell.getCurrentTheme()) ?? 'system',
      setSetting: async (theme) => {
        // Listeners hear of the theme only after the shell's call has finished; if it rejects, no
        // event is sent.
        await shell.changeTheme(theme);
        settingsEvents.emit('theme-changed', theme);
      },
      getListener: () => settingsEvents,
    },
    preferredLanguage: {
      ...createLanguageSetting((language) => {
        announceRestart();
        shell.setPreferredLanguage(language);
      }),
      // Stands after the spread, so this check on the bridge is the one that counts.
      supported: () => offers('setPreferredLanguage'),
    },
    contactNameFormat,
    sortContactsBy,
    launchOnStartup: {
      // The system is checked first: on Linux the setting stays hidden even if the shell has both
      // methods.
      supported: () => getOperatingSystem() !== 'linux' && offers('getLaunchOnStartup', 'setLaunchOnStartup'),
      getSetting: async () => (await shell.getLaunchOnStartup()) ?? false,
      setSetting: (isOn) => shell.setLaunchOnStartup(isOn),
    },
    minimized: {
      supported: () => getOperatingSystem() === 'darwin' && offers('getStartMinimized', 'setStartMinimized'),
      getSetting: async () => (await shell.getStartMinimized()) ?? false,
      setSetting: (isOn) => shell.setStartMinimized(isOn),
    },
    incomingCallFocus: { supported: () => offers('showWindow') },
    hid: hidSetting,
    popoutCallWindow: {
      supported: () => offers('togglePopoutCallWindowSetting', 'getPopoutCallWindowSetting'),
      getSetting: () => shell.getPopoutCallWindowSetting(),
      setSetting: (isOn) => shell.togglePopoutCallWindowSetting(isOn),
      onSettingChanged: (listener) => shell.onPopoutCallWindowSettingChanged(listener),
    },
    globalShortcuts: {
      supported: () => offers('toggleGlobalShortcutsSetting', 'setIncomingCallShortcuts'),
      setSetting: (isOn) => shell.toggleGlobalShortcutsSetting(isOn),
      setIncomingCallShortcuts: (shortcuts) => shell.setIncomingCallShortcuts(shortcuts),
    },
    listenForIntegrationConnected: (callback) => {
      linkEvents.on('integrationConnected', callback);
      // `off` needs the same function that was given to `on`; `void` drops the emitter that it
      // returns.
      return () => void linkEvents.off('integrationConnected', callback);
    },
  };
}
