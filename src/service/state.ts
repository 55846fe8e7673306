import {
  accessSync,
  constants,
  existsSync,
  mkdirSync,
  readFileSync,
  renameSync,
  rmSync,
  statSync,
  utimesSync,
  writeFileSync,
} from 'node:fs';
import { join } from 'node:path';
import { deserialize, serialize } from 'node:v8';

/**
 * Gives what was kept under this name, else `initial`. Whatever is changed in it from then on is saved by
 * itself. It may hold plain objects, lists, maps, sets, dates and bytes, but no functions or own classes.
 */
export type Keep = <T extends object>(name: string, initial: T) => T;

export const STATE_FILE = 'service.state';
/** Names the process that saves its data there. */
export const OWNER_FILE = 'service.pid';

const SAVE_EVERY_MS = 2000;
/** After a change. A killed service loses no more than that of what pages have shown as saved. */
const SAVE_SOON_MS = 100;

/** What is kept can't be used; the message tells the user why. */
export class StateError extends Error {}

interface Options {
  folder?: string;
  /** Otherwise only sign-ins outlive the service. */
  keepsData: boolean;
  log(message: string): void;
}

function read(file: string): Map<string, object> {
  try {
    const values = deserialize(readFileSync(file));
    if (!(values instanceof Map && values.has('secrets'))) throw new Error('It holds something else');
    return values;
  } catch (cause) {
    throw new StateError(
      `${file} can't be read and is left as it is; move it away to start with the demo data.`,
      { cause },
    );
  }
}

/** A container gives the process that replaces a killed one the same pid. */
function isAnotherProcess(pid: number): boolean {
  try {
    return pid !== process.pid && process.kill(pid, 0);
  } catch {
    return false;
  }
}

/** One file in the folder; without a folder nothing outlives the service. */
export class State {
  /** When the run before this one was last there to save. */
  readonly savedAt: Date;
  readonly #file?: string;
  readonly #ownerFile?: string;
  readonly #values: Map<string, object>;
  readonly #names = new Set<string>();
  #written?: Buffer;
  #regularSaves?: NodeJS.Timeout;
  #nextSave?: NodeJS.Timeout;
  #hasFailed = false;
  readonly #options: Options;

  constructor(options: Options) {
    this.#options = options;
    this.#file = options.folder && join(options.folder, STATE_FILE);
    const isThere = !!this.#file && existsSync(this.#file);
    this.savedAt = isThere ? statSync(this.#file!).mtime : new Date();
    if (options.keepsData) this.#ownerFile = join(options.folder!, OWNER_FILE);
    this.#refuseSharedFolder();
    // Not only with the first save: another service may be starting too.
    this.#markFolder();
    this.#values = isThere ? read(this.#file!) : new Map();
  }

  readonly keep: Keep = (name, initial) => this.#take(name, initial, this.#options.keepsData);
  /** For secrets and sign-ins, which are kept also when the data starts afresh. */
  readonly keepWithSignIns: Keep = (name, initial) => this.#take(name, initial, true);

  #take<T extends object>(name: string, initial: T, isKept: boolean): T {
    if (this.#names.has(name)) throw new Error(`Two things are kept as ${name}`);
    this.#names.add(name);
    if (!isKept) return initial;
    if (!this.#values.has(name)) this.#values.set(name, initial);
    return this.#values.get(name) as T;
  }

  /** They would overwrite each other's data. A process that has got the pid of a killed service saves nothing. */
  #refuseSharedFolder() {
    if (!this.#ownerFile || !existsSync(this.#ownerFile)) return;
    const pid = Number(readFileSync(this.#ownerFile, 'utf8'));
    const isSaving = Date.now() < statSync(this.#ownerFile).mtimeMs + 5 * SAVE_EVERY_MS;
    if (isSaving && isAnotherProcess(pid))
      throw new StateError(`${this.#options.folder} is in use by another service, process ${pid}.`);
  }

  #markFolder() {
    if (!this.#ownerFile) return;
    try {
      mkdirSync(this.#options.folder!, { recursive: true, mode: 0o700 });
      writeFileSync(this.#ownerFile, String(process.pid));
    } catch {
      // The next save fails too, and tells of it.
    }
  }

  /** Saves from now on, until `close`. */
  open() {
    this.#write();
    this.#regularSaves = setInterval(() => this.#write(), SAVE_EVERY_MS).unref();
  }

  readonly saveSoon = () => {
    this.#nextSave ??= setTimeout(() => {
      this.#nextSave = undefined;
      this.#write();
    }, SAVE_SOON_MS).unref();
  };

  close() {
    clearInterval(this.#regularSaves);
    clearTimeout(this.#nextSave);
    this.#write();
    if (this.#ownerFile) rmSync(this.#ownerFile, { force: true });
  }

  /** Written beside and moved over, so that a sudden end never leaves half a file. */
  #write() {
    if (!this.#file) return;
    this.#markFolder();
    try {
      const bytes = serialize(this.#values);
      if (this.#written?.equals(bytes) && existsSync(this.#file)) {
        utimesSync(this.#file, new Date(), new Date());
        return;
      }
      mkdirSync(this.#options.folder!, { recursive: true, mode: 0o700 });
      // Moving the new one over it would replace a read-only file too.
      if (existsSync(this.#file)) accessSync(this.#file, constants.W_OK);
      writeFileSync(`${this.#file}.new`, bytes, { mode: 0o600 });
      renameSync(`${this.#file}.new`, this.#file);
      this.#written = bytes;
      this.#hasFailed = false;
    } catch (error) {
      if (!this.#hasFailed) this.#options.log(`Changes can't be saved in ${this.#file} for now: ${error}`);
      this.#hasFailed = true;
    }
  }
}
