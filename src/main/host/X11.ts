/*
 * Talks to the X server directly to hide, float and limit windows and to listen for keys while
 * other programs have the focus. connect() is the way in and succeeds only in an X session with a
 * window manager, since most requests here are hints that a window manager carries out.
 * findWindow() turns a title into the window id that the other methods take. Reading and writing
 * properties goes through two helpers that first ask the server for the atoms of the names.
 */
import { setTimeout as wait } from 'node:timers/promises';
import x11, { type Client } from 'x11';
import { createLogger } from '../LogHandler';
import type { Size } from './host';
import { parseAccelerator } from './parseAccelerator';

const logger = createLogger('x11');

const [CAPS_LOCK, NUM_LOCK] = [2, 16];
/** A grab names all modifiers exactly, so it is made for each state of the lock keys. */
const LOCK_STATES = [0, CAPS_LOCK, NUM_LOCK, CAPS_LOCK | NUM_LOCK];
/**
 * The property is a row of 32-bit numbers: `length` is how many, `hasMinimum` is a flag within the
 * first, and the other two are positions in the row.
 */
const SIZE_HINTS = { length: 18, hasMinimum: 16, minimumWidth: 5, minimumHeight: 6 };
const FIND_TRIES = 100;

/** What Chromium's own protocol can't do with windows and keys. */
export class X11 {
  readonly #client: Client;
  readonly #root: number;

  constructor(client: Client, root: number) {
    this.#client = client;
    this.#root = root;
    // "Bad access" is a combination that another program holds.
    client.on('error', (error) => logger.warn('The X server refused a request', error));
  }

  /** Rejects without an X server or without a window manager. */
  static async connect(): Promise<X11> {
    // Checked first, because a Wayland session usually runs an X server too, and connecting to it
    // would succeed.
    if (process.env.WAYLAND_DISPLAY) throw new Error('This is a Wayland session');
    const connection = await new Promise<X11>((resolve, reject) => {
      x11
        .createClient((error, display) =>
          error ? reject(error) : resolve(new X11(display.client, display.screen[0].root)),
        )
        .once('error', reject);
    });
    // A window manager publishes this list on the root window. Without one, the property is
    // missing and reads as empty.
    if ((await connection.#read(connection.#root, '_NET_SUPPORTED')).length > 0) return connection;
    // Otherwise the open connection would outlive the failed attempt and keep the process running.
    connection.close();
    throw new Error('No window manager is running');
  }

  /** Waits for the window with that title. */
  async findWindow(title: string): Promise<number | undefined> {
    // A new window appears in the list only when the window manager has taken it in. With 100
    // tries and 100 ms between them, the search gives up after a little more than ten seconds.
    for (let tries = 0; tries < FIND_TRIES; tries++) {
      for (const window of toNumbers(await this.#read(this.#root, '_NET_CLIENT_LIST'))) {
        if ((await this.#read(window, '_NET_WM_NAME')).toString() === title) return window;
      }
      await wait(100);
    }
    return undefined;
  }

  hide(window: number): void {
    this.#client.UnmapWindow(window);
  }

  show(window: number): void {
    this.#client.MapWindow(window);
  }

  /** Frameless and above all others, without taking the focus. A window forgets this whenever it is hidden. */
  async showFloating(window: number): Promise<void> {
    await this.#write(window, '_MOTIF_WM_HINTS', '_MOTIF_WM_HINTS', [2, 0, 0, 0, 0]);
    // A time of zero asks the window manager not to focus the window when it appears.
    await this.#write(window, '_NET_WM_USER_TIME', 'CARDINAL', [0]);
    const names = ['_NET_WM_STATE_ABOVE', '_NET_WM_STATE_SKIP_TASKBAR', '_NET_WM_STATE_STICKY'];
    await this.#write(
      window,
      '_NET_WM_STATE',
      'ATOM',
      await Promise.all(names.map((name) => this.#atom(name))),
    );
    // Comes last, because the window manager reads these properties when the window is mapped;
    // changing the state of a visible window takes a message instead.
    this.show(window);
  }

  async setMinimumSize(window: number, { width, height }: Size): Promise<void> {
    const found = toNumbers(await this.#read(window, 'WM_NORMAL_HINTS'));
    // Keeps the hints that the browser has set and fills up with zeros, so a window without hints
    // starts from 18 zeros.
    const hints = Array.from({ length: SIZE_HINTS.length }, (_, index) => found[index] ?? 0);
    // Adds the flag to those already there; without it, the two numbers below would be ignored.
    hints[0]! |= SIZE_HINTS.hasMinimum;
    hints[SIZE_HINTS.minimumWidth] = width;
    hints[SIZE_HINTS.minimumHeight] = height;
    await this.#write(window, 'WM_NORMAL_HINTS', 'WM_SIZE_HINTS', hints);
  }

  /**
   * Returns the function that releases the keys again. For a combination that can't be parsed, it
   * does nothing, so callers needn't tell the cases apart.
   */
  grabKeys(accelerator: string, onPress: () => void): () => void {
    const keys = parseAccelerator(accelerator);
    if (!keys) {
      logger.warn(`${accelerator} can't be a global shortcut`);
      return () => {};
    }
    const { modifiers, keyCode } = keys;
    const onEvent = ({ name, keycode, buttons }: { name: string; keycode: number; buttons: number }) => {
      // The lower eight bits hold the modifiers and those above the mouse buttons. Control is 4,
      // so with Num Lock on, 20 arrives and 4 remains, which matches a shortcut with Control
      // alone.
      const held = buttons & 0xff & ~(CAPS_LOCK | NUM_LOCK);
      if (name === 'KeyPress' && keycode === keyCode && held === modifiers) onPress();
    };
    this.#client.on('event', onEvent);
    // For Control, this grabs 4, 6, 20 and 22.
    for (const locks of LOCK_STATES) this.#client.GrabKey(this.#root, 0, modifiers | locks, keyCode, 1, 1);
    return () => {
      this.#client.off('event', onEvent);
      for (const locks of LOCK_STATES) this.#client.UngrabKey(this.#root, keyCode, modifiers | locks);
    };
  }

  close(): void {
    this.#client.terminate();
  }

  #atom(name: string): Promise<number> {
    return new Promise((resolve, reject) =>
      this.#client.InternAtom(false, name, (error, atom) => (error ? reject(error) : resolve(atom))),
    );
  }

  /** Empty for a window that has gone meanwhile. */
  async #read(window: number, property: string): Promise<Buffer> {
    const atom = await this.#atom(property);
    return new Promise((resolve) =>
      this.#client.GetProperty(0, window, atom, 0, 0, 4096, (error, reply) => {
        resolve(error ? Buffer.alloc(0) : reply.data);
        // Tells the client that the error is dealt with, so that it doesn't reach the `error`
        // listener and the log.
        return true;
      }),
    );
  }

  async #write(window: number, property: string, type: string, values: number[]) {
    // 32 is the size of each value in bits, which toNumbers() relies on when reading.
    this.#client.ChangeProperty(0, window, await this.#atom(property), await this.#atom(type), 32, values);
  }
}

/**
 * Twelve bytes give three numbers, and an empty buffer gives none.
 */
const toNumbers = (data: Buffer) =>
  Array.from({ length: data.length / 4 }, (_, index) => data.readUInt32LE(index * 4));
