import type { Host, HostWindow } from '../host/host';
import { createLogger } from '../LogHandler';
import { toPageAddress } from '../utils/addresses';
import { localPageAddress } from './localPages';

const logger = createLogger('main-window');

export const MAIN_WINDOW_SIZE = { width: 1280, height: 840 };
const MINIMUM_SIZE = { width: 520, height: 640 };
const PROBE_INTERVAL_MS = 3000;
/** The probe knows nothing of the browser's proxy, so now and then the page is simply tried. */
const RETRY_AFTER_MS = 300_000;
/** A number that somebody clicked long ago must not be dialled out of the blue. */
const LINK_LIFETIME_MS = 120_000;

/** The window of the front end. With it would go registration and calls, so closing only puts it away. */
export class MainWindow {
  readonly window: HostWindow;
  readonly #host: Host;
  #appAddress: string;
  #waitingLink: { address: string; receivedAt: number } | undefined;

  constructor(host: Host, window: HostWindow, appAddress: string) {
    this.window = window;
    this.#host = host;
    this.#appAddress = appAddress;
    window.on('close-requested', () => void this.putAway());
    window.on('load-failed', () => void this.#waitUntilReachable());
    window.on('crashed', () => {
      logger.error('The page has crashed');
      // Until then the browser's own crash view holds the keyboard focus.
      window.once('loaded', () => void window.show());
      void window.load(localPageAddress('crash', this.#appAddress));
    });
  }

  get appAddress(): string {
    return this.#appAddress;
  }

  /** Starts the front end anew, where it was if it is showing. */
  async loadApp(): Promise<void> {
    if (toPageAddress(this.window.address) === this.#appAddress) await this.window.reload();
    else await this.window.load(this.#appAddress);
  }

  /** Takes the current route along. Resolves to whether the new address could be reached. */
  async switchTo(address: string): Promise<boolean> {
    if (address === this.#appAddress) return true;
    // Asked first, so that a dead address costs neither the page nor its call.
    if (!(await isReachable(address))) return false;
    const isLoaded = await this.window.load(address + new URL(this.window.address).hash);
    // After a failed load the offline page leads back to the old address.
    if (isLoaded) this.#appAddress = address;
    return isLoaded;
  }

  /** Off the task list only when the tray leads back to it. */
  putAway(): Promise<void> {
    return this.#host.tray?.isVisible() ? this.window.hide() : this.window.minimize();
  }

  applyMinimumSize(): Promise<void> {
    return this.window.setMinimumSize(MINIMUM_SIZE);
  }

  /** The shell doesn't read links; the page does, once it listens. */
  followLink(address: string): void {
    this.#waitingLink = { address, receivedAt: Date.now() };
    if (this.window.isListening('onDeepLink')) this.deliverLink();
  }

  deliverLink(): void {
    const link = this.#waitingLink;
    this.#waitingLink = undefined;
    if (link && Date.now() - link.receivedAt < LINK_LIFETIME_MS) this.window.send('onDeepLink', link.address);
  }

  async #waitUntilReachable() {
    logger.warn(`${this.#appAddress} can't be reached; Parlona keeps trying`);
    const offlinePage = localPageAddress('offline', this.#appAddress);
    await this.window.load(offlinePage);
    const retryAt = Date.now() + RETRY_AFTER_MS;
    let isTrying = false;
    const timer = setInterval(async () => {
      // A load that begins anew aborts the one before, and a slow network would never get through.
      if (isTrying) return;
      isTrying = true;
      const isWorthTrying = Date.now() > retryAt || (await isReachable(this.#appAddress));
      if (this.window.address !== offlinePage) clearInterval(timer);
      else if (isWorthTrying) await this.loadApp();
      isTrying = false;
    }, PROBE_INTERVAL_MS).unref();
    for (const end of ['load-failed', 'closed'] as const) this.window.once(end, () => clearInterval(timer));
  }
}

const isReachable = (address: string) =>
  fetch(address, { method: 'HEAD', signal: AbortSignal.timeout(PROBE_INTERVAL_MS) }).then(
    ({ ok }) => ok,
    () => false,
  );
