import { setTimeout as wait } from 'node:timers/promises';
import type { PopoutCallWindowState } from '@/bridge';
import { createBridgeHandlers } from './createBridgeHandlers';
import type { Icons } from './createIcons';
import type { Addresses, Environment } from './environment';
import type { Host, HostWindow, WindowOptions } from './host/host';
import { createLogger, logHandler } from './LogHandler';
import { getTrayMenu, runMenuCommand } from './menus';
import { NotificationHandler } from './NotificationHandler';
import type { PreferencesStore } from './preferencesStore';
import { LocalWindow } from './window/LocalWindow';
import { localPageAddress } from './window/localPages';
import { MAIN_WINDOW_SIZE, MainWindow } from './window/MainWindow';

const logger = createLogger('shell');

/** The windows of a host that ends close a moment before it. */
const HOST_ENDS_WITHIN_MS = 1500;

type ShellParts = {
  host: Host;
  preferences: PreferencesStore;
  addresses: Addresses;
  icons: Icons;
  sessionStartId: string;
  hasDevTools: boolean;
};

/** The running desktop app: its windows, its tray icon, and what passes between them. */
export class Shell {
  readonly host: Host;
  readonly preferences: PreferencesStore;
  readonly sessionStartId: string;
  readonly hasDevTools: boolean;
  readonly about: LocalWindow;
  readonly crash: LocalWindow;
  /** These two exist from `start` on, before any page can ask for them. */
  main!: MainWindow;
  notifications!: NotificationHandler;
  callState: PopoutCallWindowState = null;
  readonly #popout: LocalWindow;
  readonly #addresses: Addresses;
  readonly #icons: Icons;
  #hasBadge = false;
  #isQuitting = false;

  constructor({ host, preferences, addresses, icons, sessionStartId, hasDevTools }: ShellParts) {
    this.host = host;
    this.preferences = preferences;
    this.sessionStartId = sessionStartId;
    this.hasDevTools = hasDevTools;
    this.#addresses = addresses;
    this.#icons = icons;
    const createWindow = (getAddress: () => string, options: Omit<WindowOptions, 'handlers'>) =>
      new LocalWindow(host, getAddress, { ...options, handlers: this.#createHandlers });
    this.about = createWindow(() => localPageAddress('about', this.main.appAddress), {
      size: { width: 440, height: 280 },
    });
    this.crash = createWindow(() => localPageAddress('crash', this.main.appAddress), {
      size: { width: 640, height: 460 },
    });
    this.#popout = createWindow(() => localPageAddress('popout'), {
      // Chromium makes a lower one that high when it is moved.
      size: { width: 380, height: 100 },
      place: preferences.get().popoutCallWindowBounds,
      floats: true,
    });
  }

  async start(): Promise<void> {
    const { host, preferences } = this;
    await host.setTheme(preferences.get().theme);
    // A new window takes the focus, so the main window comes last.
    await this.updatePopout();
    const { prod, staging } = this.#addresses.app;
    await this.#openMainWindow(preferences.get().applicationUrl === staging ? staging : prod);
    logHandler.onOwnRecord = (record) => this.main.window.send('onShellLogRecord', record);
    host.onSleep?.((isAsleep) =>
      this.main.window.send(isAsleep ? 'onPowerMonitorSuspend' : 'onPowerMonitorResume'),
    );
  }

  /** Everything anew, in the language of the preferences. */
  async reload(): Promise<void> {
    this.#showTray();
    await Promise.all([this.main.loadApp(), this.about.reload(), this.crash.reload(), this.#popout.reload()]);
  }

  async clearCache(): Promise<void> {
    await this.main.window.clearStoredData();
    // The page has forgotten the user's language too.
    this.preferences.set({ language: undefined });
    await this.reload();
  }

  async switchEnvironment(environment: Environment): Promise<void> {
    const address = this.#addresses.app[environment];
    if (!address) return logger.warn(`No address is set up for the environment ${environment}`);
    const isReached = await this.main.switchTo(address);
    if (!isReached) logger.warn(`${address} can't be reached, so the app stays where it is`);
    else if (environment !== 'dev') this.preferences.set({ applicationUrl: address });
  }

  exportLog(window: HostWindow): Promise<void> {
    return window.saveFile(
      `parlona-logs-${new Date().toISOString().slice(0, 10)}.zip`,
      logHandler.createZip(),
    );
  }

  setBadge(hasBadge: boolean): Promise<void> {
    this.#hasBadge = hasBadge;
    this.#showTray();
    return this.main.window.setIcon(this.#getIcon().svg);
  }

  setCallState(state: PopoutCallWindowState): Promise<void> {
    this.callState = state;
    this.#popout.window?.send('onPopoutCallWindowState', state);
    return this.updatePopout();
  }

  /** Opened ahead and kept hidden: a window that opens when the phone rings would take the focus. */
  async updatePopout(): Promise<void> {
    const popout = this.#popout;
    if (!this.host.hasFloatingWindows || !this.preferences.get().hasPopoutCallWindow) await popout.close();
    else await Promise.all([popout.prepare(), this.callState ? popout.show() : popout.hide()]);
  }

  async quit(): Promise<void> {
    this.#isQuitting = true;
    this.notifications?.clearIncomingCall();
    // Asked first, as a closing browser answers no more, and not waited for, as one that hangs never answers.
    await Promise.all([this.#rememberBounds(), this.host.close()]);
  }

  async #rememberBounds() {
    const windows = [this.main?.window, this.#popout.window];
    const [main, popout] = await Promise.all(windows.map((window) => window?.getBounds().catch(() => {})));
    if (main) this.preferences.set({ windowSize: { width: main.width, height: main.height } });
    if (popout) this.preferences.set({ popoutCallWindowBounds: popout });
  }

  readonly #createHandlers = (window: HostWindow) => createBridgeHandlers(this, window);

  async #openMainWindow(appAddress: string) {
    const { host } = this;
    const window = await host.openWindow({
      size: this.preferences.get().windowSize ?? MAIN_WINDOW_SIZE,
      staysOpen: true,
      handlers: this.#createHandlers,
    });
    this.main = new MainWindow(host, window, appAddress);
    this.notifications = new NotificationHandler(host, this.preferences, window);
    window.on('navigated', () => this.#forgetCalls());
    window.on('closed', () => void this.#replaceMainWindow());
    this.#showTray();
    await Promise.all([this.main.applyMinimumSize(), this.main.loadApp()]);
  }

  /** A page that is just loading, or has crashed, can't hold its window. Closing it isn't quitting all the same. */
  async #replaceMainWindow() {
    const isEnding = await Promise.race([this.host.ended.then(() => true), wait(HOST_ENDS_WITHIN_MS, false)]);
    if (isEnding || this.#isQuitting) return;
    try {
      this.#forgetCalls();
      await this.#openMainWindow(this.main.appAddress);
      await this.main.putAway();
    } catch (error) {
      // A phone that can't ring shouldn't seem to run.
      logger.error('Could not open the main window again', error);
      await this.quit();
    }
  }

  /** A page that goes can't take back what it has shown. */
  #forgetCalls() {
    this.notifications.clearIncomingCall();
    this.notifications.clearConnectionLost();
    this.#hasBadge = false;
    this.#showTray();
    if (this.callState) void this.setCallState(null);
  }

  #getIcon() {
    return this.#hasBadge ? this.#icons.badged : this.#icons.plain;
  }

  #showTray() {
    this.host.tray?.show({
      iconFile: this.#getIcon().file,
      entries: getTrayMenu().map(({ label, command }) => ({
        label,
        onClick: () => void runMenuCommand(this, command),
      })),
      onClick: () => void this.main.window.show(),
    });
  }
}
