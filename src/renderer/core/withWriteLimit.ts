import { within } from './waiting';

const WRITE_LIMIT_MS = 10_000;

/**
 * Runs a write that the user waits for. Without a connection the database queues a write and never answers,
 * so none is begun offline, and one that stays unanswered counts as failed. That one may still arrive later.
 */
export async function withWriteLimit<Result>(write: () => Promise<Result>): Promise<Result> {
  if (!navigator.onLine) throw new Error('Not written: offline');
  return within(WRITE_LIMIT_MS, write());
}
