import { appendFileSync, existsSync, readFileSync, renameSync, statSync } from 'node:fs';
import { join } from 'node:path';
import { zipSync } from 'fflate';
import {
  createLogRecord,
  type LogAppMetadata,
  type LogLevel,
  type LogRecord,
  selectOwnLogLines,
} from '@/shared';

const FILE = 'records.jsonl';
const OLD_FILE = 'records.old.jsonl';
const MAX_FILE_BYTES = 5 * 1024 * 1024;

/** The log file of the shell and its pages: one record a line, and one older file beside it. */
export class LogHandler {
  #folder: string | undefined;
  #app: LogAppMetadata | undefined;
  #size = 0;
  /** Whoever uses the app now. The time stamps don't tell when the clock was set back. */
  #userId: string | undefined;
  /** Gets the shell's own records as well, never those of the pages. */
  onOwnRecord: ((record: LogRecord) => void) | undefined;

  open(folder: string, app: LogAppMetadata): void {
    this.#folder = folder;
    this.#app = app;
    this.#size = statSync(join(folder, FILE), { throwIfNoEntry: false })?.size ?? 0;
  }

  log(tag: string, level: LogLevel, args: unknown[]): void {
    const record = createLogRecord({ process: 'main', tag, level, args, app: this.#app });
    if (level !== 'info') console.error(`[Main] ${record.msg}`, record.error?.message ?? '');
    this.write(record);
    this.onOwnRecord?.(record);
  }

  write(record: LogRecord): void {
    this.#userId = record.app?.userId ?? this.#userId;
    if (!this.#folder) return;
    const file = join(this.#folder, FILE);
    const line = Buffer.from(`${JSON.stringify(record)}\n`);
    try {
      if (this.#size + line.length > MAX_FILE_BYTES) {
        this.#size = 0;
        renameSync(file, join(this.#folder, OLD_FILE));
      }
      appendFileSync(file, line, { mode: 0o600 });
      this.#size += line.length;
    } catch {
      // A full disk must not end a call, and there is nowhere else to tell of it.
    }
  }

  /** Pages keep their own records themselves. */
  readShellRecords(): LogRecord[] {
    return this.#readAll()
      .split('\n')
      .filter((line) => line.includes('"process":"main"'))
      .flatMap(parseLine)
      .filter((record) => record.process === 'main');
  }

  createZip(): Uint8Array {
    const own = selectOwnLogLines(this.#readAll().split('\n'), this.#userId);
    return zipSync({ [FILE]: Buffer.from(own.join('\n')) });
  }

  #readAll(): string {
    const folder = this.#folder;
    const files = folder ? [OLD_FILE, FILE].map((name) => join(folder, name)).filter(existsSync) : [];
    return files.map((file) => readFileSync(file, 'utf8')).join('');
  }
}

/** The last line before a power cut can be half a record. */
function parseLine(line: string): LogRecord[] {
  try {
    return [JSON.parse(line)];
  } catch {
    return [];
  }
}

export const logHandler = new LogHandler();

export function createLogger(tag: string) {
  const logAt =
    (level: LogLevel) =>
    (...args: unknown[]) =>
      logHandler.log(tag, level, args);
  return { info: logAt('info'), warn: logAt('warn'), error: logAt('error') };
}
