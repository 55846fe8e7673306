/*
 * Sends a burst through a real logger into the store and reads it back. At 1,000 lines a batch it
 * fills 100 batches, below the 400 after which old ones are deleted.
 */
import { expect, test } from 'vitest';
import { addLogSink } from './createLogger';
import { callLogger } from './loggers';
import { readLogLines, storeLogRecord } from './logStore';

test('100,000 lines are taken in order and kept whole', async () => {
  const stop = addLogSink(storeLogRecord);
  for (let line = 0; line < 100_000; line++) callLogger.info('Line', { line });
  stop();

  const lines = await readLogLines();
  expect(lines).toHaveLength(100_000);
  expect(JSON.parse(lines[54_321]!)).toMatchObject({ tag: 'call', msg: 'Line', data: [{ line: 54_321 }] });
});
