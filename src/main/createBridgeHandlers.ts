/*
 * Builds the functions that a page reaches through the bridge, as one object for each calling
 * window. The entries hand over to the shell, its windows, its notifications or the preferences;
 * the log export and the clipboard also use `caller`, because they concern the window that asked.
 * Where a changed preference needs a further step, it is stored first, so that whatever runs next
 * finds the new value. The groups at the end exist only if the host can serve them, and PageBridge
 * doesn't announce a method without a handler to the page.
 */
import { hostname } from 'node:os';
import type { BridgeHandlers } from '@/bridge';
import { APP_VERSION, getSystemLocale } from './environment';
import type { HostWindow } from './host/host';
import { logHandler } from './LogHandler';
import { getApplicationMenu, runMenuCommand } from './menus';
import type { Shell } from './Shell';

/** What the shell answers the page in `caller`. A setting that this desktop can't serve has no members. */
export function createBridgeHandlers(shell: Shell, caller: HostWindow): BridgeHandlers {
  const { host, preferences } = shell;
  return {
    getAppVersion: () => APP_VERSION,
    getSessionStartId: () => shell.sessionStartId,
    getDeviceId: () => preferences.get().deviceId,
    getDeviceName: hostname,
    getSystemLocale,
    // `process` comes after the spread, so it overrides whatever the page has put there.
    writeLogRecord: (record) => logHandler.write({ ...record, process: 'renderer' }),
    getLogRecords: () => logHandler.readShellRecords(),
    exportLog: () => shell.exportLog(caller),
    showCrashWindow: () => shell.crash.show(),
    // Both start at once. The page gets its answer when both are done, and an error as soon as one
    // of them rejects.
    restartApp: () => Promise.all([shell.main.loadApp(), shell.crash.close()]),

    openExternal: host.openExternal,
    writeToClipboard: (text) => caller.writeToClipboard(text),
    notifyPageReady: () => shell.main.deliverLink(),

    showWindow: () => shell.main.window.show(),
    resizeWindow: () => shell.main.applyMinimumSize(),
    forceReload: () => runMenuCommand(shell, 'deleteCache'),
    getApplicationMenu: () => getApplicationMenu(shell),
    runMenuCommand: (command, isConfirmed) => runMenuCommand(shell, command, isConfirmed),
    setMissedCalls: (hasMissedCalls) => shell.setBadge(hasMissedCalls),
    setApplicationUrl: (environment) => shell.switchEnvironment(environment),

    showIncomingCall: (call) => shell.notifications.showIncomingCall(call),
    clearIncomingCall: (id) => shell.notifications.clearIncomingCall(id),
    showWelcomeNotification: () => shell.notifications.showWelcome(),
    showLogoutNotification: () => shell.notifications.showLogout(),
    showConnectionLostNotification: () => shell.notifications.showConnectionLost(),
    clearConnectionLostNotification: () => shell.notifications.clearConnectionLost(),

    // Linux asks nobody, and the host has granted it to the front end.
    getMicrophoneStatus: () => 'granted',
    requestMicrophonePermission: () => 'granted',

    getCurrentTheme: () => preferences.get().theme,
    changeTheme: (theme) => {
      preferences.set({ theme });
      return host.setTheme(theme);
    },
    setPreferredLanguage: (language) => {
      // Stored before the reload, so that the shell already finds the new language when it starts
      // over.
      preferences.set({ language });
      return shell.reload();
    },

    ...(host.grabKeys && {
      // Spreading a missing `grabKeys` adds no keys at all, which is different from handlers that
      // do nothing: the page can tell that the setting doesn't exist.
      toggleGlobalShortcutsSetting: (globalShortcuts) => preferences.set({ globalShortcuts }),
      setIncomingCallShortcuts: ({ accept, decline }) =>
        preferences.set({ acceptCallShortcut: accept, declineCallShortcut: decline }),
    }),
    ...(host.hasFloatingWindows && {
      getPopoutCallWindowSetting: () => preferences.get().hasPopoutCallWindow,
      togglePopoutCallWindowSetting: (hasPopoutCallWindow) => {
        preferences.set({ hasPopoutCallWindow });
        // The main window hears of the change whichever window made it.
        shell.main.window.send('onPopoutCallWindowSettingChanged', null, hasPopoutCallWindow);
        return shell.updatePopout();
      },
      getPopoutCallWindowState: () => shell.callState,
      setPopoutCallWindowState: (state) => shell.setCallState(state),
      // A command from the calling window is passed on as an event to the main window.
      sendPopoutCommand: (command) => shell.main.window.send('onPopoutCommand', command),
    }),
  };
}
