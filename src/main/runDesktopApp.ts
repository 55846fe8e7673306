/*
 * Runs the desktop program from its start to the end of the session. It first claims the single
 * running instance; a start that loses the claim hands over its link and returns before any log,
 * preferences or host is opened. The winner builds the shell step by step, then waits until the
 * host has ended. Later starts reach it through a callback, which waits on a promise for the
 * shell, since they can arrive while it is still being built.
 */
import { randomUUID } from 'node:crypto';
import { join } from 'node:path';
import { SHELL_MARKER } from '@/bridge';
import { setLanguageSource } from '@/i18n';
import { createIcons } from './createIcons';
import {
  APP_VERSION,
  getSystemLocale,
  listAppPages,
  openDataFolder,
  PRODUCT_NAME,
  readAddresses,
} from './environment';
import { checkHost, openHost } from './host/openHost';
import { registerDesktopEntry } from './host/registerDesktopEntry';
import { createLogger, logHandler } from './LogHandler';
import { createPreferencesStore, getDefaultLanguage } from './preferencesStore';
import { Shell } from './Shell';
import { isDeepLink } from './utils/addresses';
import { claimInstance } from './utils/singleInstance';
import { LOCAL_PAGES } from './window/localPages';

const logger = createLogger('app');

export type DesktopOptions = {
  /** The link that started the program, if any. */
  link?: string;
  /** What starts it again, from a menu or for a link. */
  command: string[];
  /**
   * Reaches both the host and the shell; the Debug menu and its command depend on it.
   */
  hasDevTools: boolean;
  /** Gives the front end's address. Only the program that stays is asked. */
  prepareFrontEnd(): Promise<string>;
};

/** Resolves when the app has ended, or at once when a running one has taken over. */
export async function runDesktopApp({ link = '', ...options }: DesktopOptions): Promise<void> {
  const dataFolder = openDataFolder();
  let setStarted: (shell: Shell) => void;
  // The executor runs synchronously, so setStarted is set before anything below can use it. The
  // compiler can't see that, hence the "!" at its call.
  const started = new Promise<Shell>((resolve) => {
    setStarted = resolve;
  });
  async function onStart(address: string) {
    const { main } = await started;
    if (isDeepLink(address)) main.followLink(address);
    await main.window.show();
  }
  // An empty XDG_RUNTIME_DIR falls back to the data folder too, which "??" would not do.
  if (!(await claimInstance(process.env.XDG_RUNTIME_DIR || dataFolder, link, onStart))) return;

  const shell = await startShell(dataFolder, options);
  setStarted!(shell);
  // Takes the same path as the link of a later start. Awaited before setStarted, it would never
  // resolve.
  if (link) await onStart(link);

  // A listener replaces Node's default of ending the process at once, so the shell can quit in its
  // own way.
  for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP']) process.on(signal, () => void shell.quit());
  process.on('unhandledRejection', (error) => logger.error('Unhandled rejection', error));
  // With this listener Node keeps the process alive, and the user gets the crash window instead of
  // a sudden end.
  process.on('uncaughtException', (error) => {
    logger.error('Uncaught exception', error);
    void shell.crash.show();
  });
  await shell.host.ended;
  logger.info('Session ended');
}

async function startShell(dataFolder: string, { command, hasDevTools, prepareFrontEnd }: DesktopOptions) {
  checkHost();
  const sessionStartId = randomUUID();
  logHandler.open(dataFolder, { appVersion: APP_VERSION, sessionStartId });
  logger.info('Session started');
  const locale = getSystemLocale();
  const defaultLanguage = getDefaultLanguage(locale);
  const preferences = createPreferencesStore(join(dataFolder, 'preferences.json'));
  // Read anew at each call, so a language chosen later applies without a restart.
  setLanguageSource(() => preferences.get().language ?? defaultLanguage);
  const icons = createIcons(dataFolder);
  const addresses = readAddresses(await prepareFrontEnd());

  // Only the language part of the locale is replaced: tr-DE defaults to DE and becomes de-DE,
  // fr-FR defaults to EN and becomes en-FR.
  const host = await openHost({
    productName: PRODUCT_NAME,
    userAgentSuffix: SHELL_MARKER + APP_VERSION,
    // Until the user has chosen a language, pages speak the browser's.
    locale: locale.replace(/^\w+/, defaultLanguage.toLowerCase()),
    dataFolder,
    hasDevTools,
    appPages: listAppPages(addresses.app),
    localPages: LOCAL_PAGES,
    loginAddresses: addresses.login,
  });
  // A failure here is only logged, as the rest of the program works without it.
  await registerDesktopEntry(PRODUCT_NAME, command, icons.plain.file).catch((error) =>
    logger.warn("Could not register for links, so a sign-in can't come back from the browser", error),
  );
  const shell = new Shell({ host, preferences, addresses, icons, sessionStartId, hasDevTools });
  await shell.start();
  return shell;
}
