import { bench } from 'vitest';
import { addLogSink } from './createLogger';
import { callLogger } from './loggers';
import { storeLogRecord } from './logStore';

addLogSink(storeLogRecord);

// What logging costs the page; the mean should stay far below 100 ms: npx vitest bench --project unit
bench('a thousand log lines', () => {
  for (let line = 0; line < 1000; line++) callLogger.info('Line', { line });
});
