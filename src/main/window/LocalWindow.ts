import pLimit from 'p-limit';
import type { Host, HostWindow, WindowOptions } from '../host/host';
import { createLogger } from '../LogHandler';

const logger = createLogger('window');

/** A window for one of the shell's own pages, of which there is at most one. */
export class LocalWindow {
  readonly #host: Host;
  readonly #getAddress: () => string;
  readonly #options: WindowOptions;
  #window: HostWindow | undefined;
  /** A call can end before the window that it asked for has opened. */
  readonly #inTurn = pLimit(1);

  constructor(host: Host, getAddress: () => string, options: WindowOptions) {
    this.#host = host;
    this.#getAddress = getAddress;
    this.#options = options;
  }

  get window(): HostWindow | undefined {
    return this.#window;
  }

  /** A floating window stays hidden until it is shown. */
  prepare(): Promise<void> {
    return this.#change(() => this.#open());
  }

  show(): Promise<void> {
    return this.#change(async () => (await this.#open()).show());
  }

  hide(): Promise<void> {
    return this.#change(() => this.#window?.hide());
  }

  reload(): Promise<void> {
    return this.#change(() => this.#window?.load(this.#getAddress()));
  }

  close(): Promise<void> {
    return this.#change(() => {
      const window = this.#window;
      this.#window = undefined;
      return window?.close();
    });
  }

  async #open(): Promise<HostWindow> {
    if (this.#window) return this.#window;
    const window = await this.#host.openWindow(this.#options);
    this.#window = window;
    window.on('crashed', () => void this.reload());
    window.on('closed', () => {
      if (this.#window === window) this.#window = undefined;
    });
    await window.load(this.#getAddress());
    return window;
  }

  async #change(step: () => unknown): Promise<void> {
    await this.#inTurn(step).catch((error) => logger.error('Could not change a window', error));
  }
}
