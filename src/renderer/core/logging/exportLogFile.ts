/*
 * Gathers the stored lines and the desktop shell's records, sorts them by time if there are both,
 * and packs those selected for the stored user id into a file.
 */
import { type LogRecord, selectOwnLogLines } from '@/shared';
import { localStore } from '@/shared/localStore';
import { within } from '../waiting';
import { readLogLines } from './logStore';

const SHELL_REPLY_LIMIT_MS = 5000;

/** The user's log in this browser, joined by time with that of the desktop shell when there is one (NDJSON). */
export async function exportLogFile(): Promise<File> {
  const [lines, shellRecords] = await Promise.all([readLogLines(), readShellRecords()]);
  const merged = shellRecords.length === 0 ? lines : mergeByTime(lines, shellRecords);
  const own = selectOwnLogLines(merged, localStore.getItem('loginUserId'));
  return new File([own.join('\n'), '\n'], 'parlona-log.ndjson', {
    type: 'application/x-ndjson',
  });
}

async function readShellRecords(): Promise<LogRecord[]> {
  const records = globalThis.desktopBridge?.getLogRecords?.();
  if (!records) return [];
  // A shell that fails or is too slow adds nothing, and the export goes on with the browser's
  // lines.
  return within(SHELL_REPLY_LIMIT_MS, records).catch(() => []);
}

function mergeByTime(lines: string[], shellRecords: LogRecord[]) {
  // Finds the time without parsing the line. A line without one gives an empty text and sorts
  // first.
  const timeOf = (line: string) => line.match(/"timestamp":"([^"]+)"/)?.[1] ?? '';
  return [...lines, ...shellRecords.map((record) => JSON.stringify(record))].sort((a, b) =>
    timeOf(a).localeCompare(timeOf(b)),
  );
}
