/*
 * Starts Chromium and joins it with X11 and D-Bus, as far as they can be reached, into one `Host`.
 * `openWindow` asks for a page, picks it out of the targets that the browser reports, attaches a
 * session and wraps it in a `ChromiumWindow`. The map by session id carries theme changes to the
 * windows and the news of their end. Call `checkHost` first: `openHost` takes it for granted that
 * a browser is found.
 */
import { spawn } from 'node:child_process';
import { randomUUID } from 'node:crypto';
import type { Protocol } from 'devtools-protocol';
import type { BridgeTheme } from '@/bridge';
import { createLogger } from '../LogHandler';
import { isExternalAddress } from '../utils/addresses';
import { findProgram } from '../utils/findProgram';
import { ChromiumWindow } from './ChromiumWindow';
import { createTray } from './createTray';
import { connectBus, createNotifier, watchSleep } from './dbus';
import { findChromium } from './findChromium';
import { type Host, type HostOptions, StartError, type WindowOptions } from './host';
import { type Chromium, startChromium } from './startChromium';
import { X11 } from './X11';

const logger = createLogger('host');

/** Says what is missing before anything is built or started. */
export function checkHost(): void {
  if (process.platform !== 'linux') throw new StartError('The desktop app runs on Linux only.');
  // One of the two is enough, and an empty variable counts as missing.
  if (!process.env.DISPLAY && !process.env.WAYLAND_DISPLAY) {
    throw new StartError('The desktop app needs a display, and there is none here.');
  }
  if (!findChromium()) {
    throw new StartError('The desktop app needs Chromium: install it, or name it in PARLONA_BROWSER.');
  }
}

/** Linux with the installed Chromium; X11 and D-Bus are used where they are there. */
export async function openHost(options: HostOptions): Promise<Host> {
  const chromium = await startChromium(findChromium()!, options);
  // Each failure becomes `undefined`, so none of them rejects the whole start; the features that
  // depend on it are then left out of the host below.
  const [x11, sessionBus, systemBus] = await Promise.all([
    X11.connect().catch(without('X11: no global shortcuts and no popout call window')),
    connectBus('sessionBus').catch(without('a session bus: no notifications and no tray')),
    connectBus('systemBus').catch(without('a system bus: sleep goes unnoticed')),
  ]);
  const { browser } = chromium.pipe;
  // Has to come before the first window, whose page is recognised by the listeners set up here.
  const openTarget = await watchTargets(chromium);
  const windows = new Map<string, ChromiumWindow>();
  let theme: BridgeTheme = 'system';

  // Comes when a page has gone, whoever closed it. Sessions that aren't in the map are passed
  // over.
  browser.on('Target.detachedFromTarget', ({ sessionId }) => {
    windows.get(sessionId)?.emit('closed');
    windows.delete(sessionId);
  });

  async function openWindow(windowOptions: WindowOptions) {
    // The first page of a window can't be prepared or guarded, so it is a blank one whose title tells it apart.
    const title = `${options.productName} ${randomUUID()}`;
    const { targetId } = await openTarget(`data:text/html,${encodeURIComponent(`<title>${title}</title>`)}`);
    const { sessionId } = await browser.send('Target.attachToTarget', { targetId, flatten: true });
    const session = chromium.pipe.openSession(sessionId);
    // The title is the only link between the DevTools target and its X11 window. Without X11 or a
    // match, `native` stays undefined.
    const id = await x11?.findWindow(title);
    const native = x11 && id ? { x11, id } : undefined;
    const window = new ChromiumWindow(
      { browser, session, targetId, host: options, native, openExternal },
      windowOptions,
    );
    // Entered before `prepare`, so that a window that closes meanwhile still emits `closed`, and a
    // theme chosen meanwhile reaches it.
    windows.set(sessionId, window);
    await window.prepare(theme);
    return window;
  }

  return {
    hasFloatingWindows: x11 !== undefined,
    openWindow,
    async setTheme(chosen) {
      // Kept for the windows that open later.
      theme = chosen;
      await Promise.all([...windows.values()].map((window) => window.setTheme(theme)));
    },
    openExternal,
    notify: sessionBus && (await createNotifier(sessionBus, options.productName)),
    grabKeys: x11?.grabKeys.bind(x11),
    tray: sessionBus && (await createTray(sessionBus, options.productName)),
    onSleep: systemBus && ((listener) => void watchSleep(systemBus, listener)),
    ended: chromium.ended,
    async close() {
      await chromium.close();
      // A bus may be undefined or fail to close; `allSettled` goes on to X11 either way.
      await Promise.allSettled([sessionBus?.close(), systemBus?.close()]);
      x11?.close();
    },
  };
}

/**
 * Makes a handler for `catch` that logs the loss and puts `undefined` in place of the connection.
 */
const without = (loss: string) => (error: Error) => {
  logger.warn(`Running without ${loss} (${error.message})`);
  return undefined;
};

/** Closes every tab and window that the shell hasn't asked for. Gives the function that asks for one. */
async function watchTargets({ pipe: { browser }, openAppWindow }: Chromium) {
  const expected = new Map<string, (target: Protocol.Target.TargetInfo) => void>();
  // Targets that have been decided on. Their address changes with each navigation, and without
  // this set an app window would be closed as unexpected at its next change.
  const settled = new Set<string>();

  function settle({ targetInfo: target }: { targetInfo: Protocol.Target.TargetInfo }) {
    const { type, url, targetId } = target;
    // A page without an address yet is left undecided until `targetInfoChanged` brings one.
    if (type !== 'page' || url === '' || url.startsWith('devtools:') || settled.has(targetId)) return;
    settled.add(targetId);
    const take = expected.get(url);
    // Each request takes one page; another one with the same address would be a stranger.
    expected.delete(url);
    if (take) return take(target);
    if (isExternalAddress(url)) openExternal(url);
    browser.send('Target.closeTarget', { targetId }).catch(() => {});
  }
  browser.on('Target.targetCreated', settle).on('Target.targetInfoChanged', settle);
  browser.on('Target.targetDestroyed', ({ targetId }) => settled.delete(targetId));
  // Sent after the listeners are on, because the browser answers by reporting the targets that
  // already exist.
  await browser.send('Target.setDiscoverTargets', { discover: true });

  return (address: string) =>
    new Promise<Protocol.Target.TargetInfo>((resolve, reject) => {
      // Set before the start, as the page can be reported before the starting process ends. That
      // process only rejects the promise; the report resolves it.
      expected.set(address, resolve);
      openAppWindow(address).catch(reject);
    });
}

function openExternal(address: string): void {
  if (!isExternalAddress(address)) {
    logger.warn('Refused to open an address of an unsafe kind');
    return;
  }
  const url = new URL(address);
  // Query and route can carry a token.
  const fail = () => logger.error(`Could not open external URL: ${url.protocol}//${url.host}`);
  const opener = findProgram('xdg-open');
  if (!opener) {
    fail();
    return;
  }
  // The address is passed as an argument without a shell, so none of its characters are
  // interpreted. Detached and unreferenced, the opener doesn't keep the app from ending.
  spawn(opener, [url.href], { stdio: 'ignore', detached: true })
    .on('error', fail)
    .on('exit', (code) => code && fail())
    .unref();
}
