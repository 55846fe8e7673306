import pLimit from 'p-limit';
import type { LogRecord } from '@/shared';

const DATABASE = 'LogDb';
const BATCHES = 'batches';
const FLUSH_DELAY_MS = 1000;
/** Lines are kept in batches, because one database entry per line costs the page a hundred times more. */
const BATCH_SIZE = 1000;
const MAX_BATCHES = 400;

const pending: LogRecord[] = [];
const inTurn = pLimit(1);
/** The batch that this page still adds to. */
let open: { key?: IDBValidKey; lines: string[] } = { lines: [] };
let timer: ReturnType<typeof setTimeout> | undefined;
let database: Promise<IDBDatabase> | undefined;

export function storeLogRecord(record: LogRecord) {
  pending.push(record);
  timer ??= setTimeout(() => void flushLogStore(), FLUSH_DELAY_MS);
}

/** Writes what waits, a batch per task, so that the page stays responsive after a burst. */
export function flushLogStore(): Promise<void> {
  clearTimeout(timer);
  timer = undefined;
  return inTurn(() =>
    writePending().catch((error) => {
      database = undefined;
      console.warn('Could not store the log', error);
    }),
  );
}

async function writePending() {
  while (pending.length > 0) {
    const added = pending.splice(0, BATCH_SIZE - open.lines.length).map((record) => JSON.stringify(record));
    open.lines.push(...added);
    const store = (await openDatabase()).transaction(BATCHES, 'readwrite').objectStore(BATCHES);
    const key = await settle(store.put(open.lines.join('\n'), open.key));
    store.delete(IDBKeyRange.upperBound(Number(key) - MAX_BATCHES));
    open = open.lines.length < BATCH_SIZE ? { ...open, key } : { lines: [] };
  }
}

/** All stored lines, oldest first, one JSON record per line. */
export async function readLogLines(): Promise<string[]> {
  await flushLogStore();
  const store = (await openDatabase()).transaction(BATCHES, 'readonly').objectStore(BATCHES);
  const batches: string[] = await settle(store.getAll());
  return batches.flatMap((batch) => batch.split('\n'));
}

function openDatabase() {
  database ??= new Promise((resolve, reject) => {
    const request = indexedDB.open(DATABASE, 1);
    request.onupgradeneeded = () => request.result.createObjectStore(BATCHES, { autoIncrement: true });
    request.onsuccess = () => {
      // The user can clear all site data while the page runs.
      request.result.onclose = () => {
        database = undefined;
      };
      request.result.onversionchange = () => {
        request.result.close();
        database = undefined;
      };
      resolve(request.result);
    };
    request.onerror = () => reject(request.error);
  });
  return database;
}

const settle = <T>(request: IDBRequest<T>) =>
  new Promise<T>((resolve, reject) => {
    request.onsuccess = () => resolve(request.result);
    request.onerror = () => reject(request.error);
  });
