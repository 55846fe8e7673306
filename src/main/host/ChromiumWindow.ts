/*
 * Drives one browser window over the DevTools protocol and asks the X server for what the protocol
 * can't do, such as hiding or a minimum size. The constructor only subscribes; prepare() enables
 * the events and installs bridge and guards, so it has to finish before the first load. After
 * that, navigation events keep `address` current and come out as the window's own events. show(),
 * hide() and getBounds() share the bounds remembered while the window is hidden, and the count of
 * running loads tells the closing guard when a load is under way.
 */
import { EventEmitter, once } from 'node:events';
import { setTimeout as wait } from 'node:timers/promises';
import type { Protocol } from 'devtools-protocol';
import type { BridgeEvents, BridgeTheme } from '@/bridge';
import { toEmptyPage, toPageAddress } from '../utils/addresses';
import type { DevToolsSession } from './DevToolsPipe';
import { guardClosing } from './guardClosing';
import { guardRequests } from './guardRequests';
import type {
  EditCommand,
  HostOptions,
  HostWindow,
  Size,
  WindowEvents,
  WindowOptions,
  ZoomCommand,
} from './host';
import { PageBridge } from './PageBridge';
import type { X11 } from './X11';

const FLOAT_MARGIN = 48;
const ERROR_PAGE_LIMIT_MS = 10_000;
const RESPONSE_LIMIT_MS = 2000;
const CONTROL = 2;
/**
 * Key codes that trigger the browser's own zoom shortcuts when sent together with Control.
 */
const ZOOM_KEYS: Record<ZoomCommand, number> = { zoomIn: 187, zoomOut: 189, zoomReset: 48 };

type Parts = {
  browser: DevToolsSession;
  session: DevToolsSession;
  /** Also the id of the top frame. */
  targetId: string;
  host: HostOptions;
  /** The same window as the X server knows it. */
  native?: { x11: X11; id: number };
  openExternal(address: string): void;
};

export class ChromiumWindow extends EventEmitter<WindowEvents> implements HostWindow {
  address = '';
  readonly #parts: Parts;
  readonly #options: WindowOptions;
  readonly #bridge: PageBridge;
  /** Where the window was when it was hidden; a window manager places it anew. */
  #boundsWhenHidden: Protocol.Browser.Bounds | undefined;
  /** The last ones in which it was neither minimized nor maximized. */
  #normalBounds: ReturnType<typeof toNormalBounds>;
  /**
   * A count and not a flag, because loads can overlap: the first to end mustn't hide that another
   * is still running.
   */
  #runningLoads = 0;

  constructor(parts: Parts, options: WindowOptions) {
    super();
    this.#parts = parts;
    this.#options = options;
    const { session, targetId, host } = parts;
    const ownPages = [...host.appPages, host.localPages.address];
    // Created before the listeners below, so the bridge handles each navigation first and has
    // judged the new page by the time `navigated` is emitted. `options.handlers` gets a window
    // that is still under construction: it may keep the reference but can't send through it yet.
    this.#bridge = new PageBridge(session, targetId, {
      ownPages,
      hasDevTools: host.hasDevTools,
      handlers: options.handlers(this),
    });
    let unreachableAddress: string | undefined;
    let hasOtherPagesBehind = false;
    session.on('Page.frameNavigated', ({ frame }) => {
      if (frame.id !== targetId) return;
      // Compares with the address of the document before, so it has to run before `address` is
      // assigned. Once true, it stays so until the history is reset.
      hasOtherPagesBehind ||= toPageAddress(frame.url) !== toPageAddress(this.address);
      // Set only when the browser shows its error page, so every other navigation clears an
      // earlier failure.
      unreachableAddress = frame.unreachableUrl;
      // The protocol reports the fragment apart from the address.
      this.address = frame.url + (frame.urlFragment ?? '');
      this.emit('navigated');
    });
    // The same document goes on, for example after `history.pushState`, so there is no `navigated`
    // event and the bridge keeps its subscriptions.
    session.on('Page.navigatedWithinDocument', ({ frameId, url }) => {
      if (frameId === targetId) this.address = url;
    });
    // A document announces itself before the browser has taken it in, and until then commands to navigate are lost.
    session.on('Page.loadEventFired', () => {
      // Else the mouse's back button leads on to the window's blank first page, where no phone rings.
      if (hasOtherPagesBehind && ownPages.includes(toPageAddress(this.address))) {
        hasOtherPagesBehind = false;
        session.send('Page.resetNavigationHistory').catch(() => {});
      }
      // Fires for the browser's error page as well, which load() relies on. `load-failed` follows
      // it with the address that was wanted.
      this.emit('loaded');
      if (unreachableAddress) this.emit('load-failed', unreachableAddress);
    });
    session.on('Page.frameResized', async () => {
      // The window may be closing.
      const bounds = await this.#getBounds().catch(() => undefined);
      // A minimized or maximized window yields undefined here, as does a failed request, and the
      // last normal bounds stay.
      this.#normalBounds = (bounds && toNormalBounds(bounds)) ?? this.#normalBounds;
    });
    session.on('Inspector.targetCrashed', () => this.emit('crashed'));
  }

  /**
   * Has to be called once before the first load: scripts for new documents don't reach a document
   * that is already there. It also places the window, or leaves it hidden if it floats.
   */
  async prepare(theme: BridgeTheme): Promise<void> {
    const { session, targetId, host, openExternal } = this.#parts;
    const { size, place, staysOpen, floats } = this.#options;
    if (staysOpen) {
      guardClosing(session, targetId, {
        isLoading: () => this.#runningLoads > 0,
        onCloseRequested: () => this.emit('close-requested'),
      });
    }
    await Promise.all([
      session.send('Page.enable'),
      session.send('Runtime.enable'),
      this.#bridge.install(),
      guardRequests(session, targetId, host, openExternal),
      this.setTheme(theme),
    ]);
    // The part of the screen that panels leave free, which needn't start at 0, 0.
    const screen = await this.#evaluate<Record<'left' | 'top' | 'width' | 'height', number>>(
      '({ left: screen.availLeft, top: screen.availTop, width: screen.availWidth, height: screen.availHeight })',
    );
    const [width, height] = [Math.min(size.width, screen.width), Math.min(size.height, screen.height)];
    const [freeX, freeY] = [screen.width - width, screen.height - height];
    // Limits an offset to the free space. With 1520 pixels free, a stored offset of 1800 becomes
    // 1520 and one of -50 becomes 0, so a place from a larger screen still shows the whole window.
    // `free` can't be negative, as the size was cut to the screen before.
    const keepWithin = (offset: number, free: number) => Math.round(Math.max(0, Math.min(offset, free)));
    const left = screen.left + keepWithin(place ? place.left - screen.left : freeX / 2, freeX);
    // Desktops show their notifications at the top or in a corner.
    const usualY = floats ? freeY - FLOAT_MARGIN : freeY / 2;
    // For a window 200 high on a screen of 1080, `freeY` is 880: a floating window starts at 832,
    // which leaves 48 below it, and any other at 440.
    const top = screen.top + keepWithin(place ? place.top - screen.top : usualY, freeY);
    if (floats) {
      await this.hide();
      // hide() has just noted the current bounds. They are replaced by the wanted ones, which
      // show() applies when the window first appears.
      this.#boundsWhenHidden = { left, top, width, height };
    } else await this.#setBounds({ left, top, width, height });
  }

  /**
   * Resolves to false if the navigation failed or was aborted, and rejects only if the command
   * itself fails.
   */
  async load(address: string): Promise<boolean> {
    // Listens before navigating, so that a quick load isn't missed. The time limit ends the wait
    // without an error, and the `catch` also covers the case where nobody awaits it.
    const shown = once(this, 'loaded', { signal: AbortSignal.timeout(ERROR_PAGE_LIMIT_MS) }).catch(() => {});
    this.#runningLoads++;
    const { errorText } = await this.#parts.session
      .send('Page.navigate', { url: address })
      .finally(() => this.#runningLoads--);
    // The browser's error page comes after the answer, and would abort a load that starts before it.
    if (errorText && errorText !== 'net::ERR_ABORTED') await shown;
    return !errorText;
  }

  reload(): Promise<void> {
    return this.#parts.session.send('Page.reload');
  }

  async clearStoredData(): Promise<void> {
    const { session, host } = this.#parts;
    // The cache belongs to the whole browser, so once is enough, while the storage below is
    // cleared for each origin.
    await session.send('Network.clearBrowserCache');
    for (const page of host.appPages) {
      // A running page would write its state back. While it goes, the window can't load the app again.
      const hasGone = once(this, 'loaded');
      await this.load(toEmptyPage(page));
      await hasGone;
      // Runs in the empty page, since a script reaches only the `localStorage` of its own
      // document's origin. Entries under `unsentCallLogs:` survive. `Object.keys` takes a copy of
      // the keys, so removing during the loop skips none.
      await this.#evaluate(`for (const key of Object.keys(localStorage))
        if (!key.startsWith('unsentCallLogs:')) localStorage.removeItem(key)`);
      // `local_storage` is left out on purpose: clearing it here would also remove the entries
      // kept above.
      const storageTypes = 'cookies,file_systems,indexeddb,service_workers,cache_storage';
      await session.send('Storage.clearDataForOrigin', { origin: new URL(page).origin, storageTypes });
    }
  }

  send<Name extends keyof BridgeEvents>(name: Name, ...args: BridgeEvents[Name]): void {
    this.#bridge.send({ type: 'event', name, args });
  }

  isListening(name: keyof BridgeEvents): boolean {
    return this.#bridge.isListening(name);
  }

  async show(): Promise<void> {
    const { native, session } = this.#parts;
    const { floats, size } = this.#options;
    const bounds = this.#boundsWhenHidden;
    // Cleared at once, because from here on the window counts as visible and getBounds() asks the
    // browser again.
    this.#boundsWhenHidden = undefined;
    if (native && bounds) {
      if (floats) await native.x11.showFloating(native.id);
      else native.x11.show(native.id);
      const { left, top, windowState = 'normal' } = bounds;
      // A window that was maximized when hidden isn't moved. Only a floating window also gets its
      // size back.
      if (windowState === 'normal') await this.#setBounds({ left, top, ...(floats && size) });
    }
    // A floating window must not take the focus, so it never gets to `bringToFront`.
    if (floats) return;
    if ((await this.#getBounds()).windowState === 'minimized')
      await this.#setBounds({ windowState: 'normal' });
    await session.send('Page.bringToFront');
  }

  async hide(): Promise<void> {
    const { native } = this.#parts;
    if (!native) return this.minimize();
    // A second hide() keeps the first bounds, since those of a window that is already hidden may
    // no longer be right.
    this.#boundsWhenHidden ??= await this.#getBounds();
    native.x11.hide(native.id);
  }

  minimize(): Promise<void> {
    return this.#setBounds({ windowState: 'minimized' });
  }

  async close(): Promise<void> {
    await this.#parts.browser.send('Target.closeTarget', { targetId: this.#parts.targetId });
  }

  /**
   * Enlarges the window where it is too small, then sets the limit for later resizing. With a
   * minimum of 400 by 600, a window of 300 by 700 becomes 400 by 700. A minimized or maximized
   * window keeps its size.
   */
  async setMinimumSize(size: Size): Promise<void> {
    const { width = 0, height = 0, windowState } = await this.#getBounds();
    if (windowState === 'normal' && (width < size.width || height < size.height)) {
      await this.#setBounds({ width: Math.max(width, size.width), height: Math.max(height, size.height) });
    }
    const { native } = this.#parts;
    await native?.x11.setMinimumSize(native.id, size);
  }

  /**
   * Gives the remembered bounds of a hidden window and the last normal ones of a minimized or
   * maximized window. The result is undefined if no normal bounds were seen yet.
   */
  async getBounds() {
    return toNormalBounds(this.#boundsWhenHidden ?? (await this.#getBounds())) ?? this.#normalBounds;
  }

  getPageWidth(): Promise<number> {
    return this.#evaluate('innerWidth');
  }

  /**
   * A page stuck in a loop never answers, so the timer decides. A failed request counts as no
   * response too.
   */
  isResponding(): Promise<boolean> {
    const answer = this.#evaluate<boolean>('true').catch(() => false);
    return Promise.race([answer, wait(RESPONSE_LIMIT_MS, false)]);
  }

  /** The window shows the icon of its page. */
  setIcon(svg: string): Promise<void> {
    // Encoding matters because a bare `#`, as in a colour, would end the data address early.
    // `JSON.stringify` adds the quotes for the script.
    const address = JSON.stringify(`data:image/svg+xml,${encodeURIComponent(svg)}`);
    return this.#evaluate(`document.querySelector('link[rel=icon]')?.setAttribute('href', ${address})`);
  }

  /**
   * Names the editing command directly, so no key code is needed and it acts on whatever has the
   * focus in the page.
   */
  edit(command: EditCommand): Promise<void> {
    return this.#parts.session.send('Input.dispatchKeyEvent', { type: 'rawKeyDown', commands: [command] });
  }

  /** The protocol has no zoom, but a key with a native code reaches the browser's own shortcuts. */
  zoom(command: ZoomCommand): Promise<void> {
    return this.#parts.session.send('Input.dispatchKeyEvent', {
      type: 'rawKeyDown',
      modifiers: CONTROL,
      windowsVirtualKeyCode: ZOOM_KEYS[command],
      nativeVirtualKeyCode: ZOOM_KEYS[command],
    });
  }

  writeToClipboard(text: string): Promise<void> {
    return this.#evaluate(`navigator.clipboard.writeText(${JSON.stringify(text)})`);
  }

  saveFile(name: string, content: Uint8Array): Promise<void> {
    // An expression is text, so the bytes travel as base64. In the page, `atob` gives one
    // character per byte, and `charCodeAt` turns each back into its byte.
    const base64 = Buffer.from(content).toString('base64');
    // The braces make a block, so `href` stays local and a second save in the same document
    // doesn't declare it twice.
    return this.#evaluate(`{
      const href = URL.createObjectURL(new Blob([Uint8Array.from(atob('${base64}'), (byte) => byte.charCodeAt(0))]));
      Object.assign(document.createElement('a'), { href, download: ${JSON.stringify(name)} }).click();
    }`);
  }

  async openDevTools(): Promise<void> {
    await this.#parts.browser.send('Target.openDevTools', { targetId: this.#parts.targetId });
  }

  setTheme(theme: BridgeTheme): Promise<void> {
    // With `system` the override gets no value, and the page follows the desktop again.
    const features = [{ name: 'prefers-color-scheme', value: theme === 'system' ? '' : theme }];
    return this.#parts.session.send('Emulation.setEmulatedMedia', { features });
  }

  /**
   * Waits for a promise that the expression returns and hands back a plain copy of its value, so
   * DOM nodes or functions can't be fetched this way. It runs as if the user had acted, which the
   * clipboard may require.
   */
  async #evaluate<Value>(expression: string): Promise<Value> {
    const { result, exceptionDetails } = await this.#parts.session.send('Runtime.evaluate', {
      expression,
      userGesture: true,
      awaitPromise: true,
      returnByValue: true,
    });
    // An exception in the page doesn't make the command fail; it arrives as part of the answer and
    // is thrown here.
    if (exceptionDetails) throw new Error(exceptionDetails.exception?.description ?? exceptionDetails.text);
    return result.value;
  }

  async #getBounds() {
    return (await this.#findWindow()).bounds;
  }

  async #setBounds(bounds: Protocol.Browser.Bounds) {
    const { windowId } = await this.#findWindow();
    await this.#parts.browser.send('Browser.setWindowBounds', { windowId, bounds });
  }

  #findWindow() {
    return this.#parts.browser.send('Browser.getWindowForTarget', { targetId: this.#parts.targetId });
  }
}

/**
 * Bounds without a state count as normal; any other state gives undefined.
 */
const toNormalBounds = ({ windowState = 'normal', ...bounds }: Protocol.Browser.Bounds) =>
  windowState === 'normal' ? (bounds as Required<typeof bounds>) : undefined;
