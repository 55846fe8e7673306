import { type RunningApp, startApp } from '../browser/harness';
import { Caller } from './Caller';
import type { Report } from './Samples';

const CALLS = 10;
/** By then the browser has compiled all that calls run; that counts as heap too. */
const WARM_UP_CALLS = 20;

/** Kilobytes in use once the page is at rest and its garbage collected. */
async function readHeap({ page, context }: RunningApp): Promise<number> {
  const devTools = await context.newCDPSession(page);
  await page.waitForTimeout(2000);
  for (let i = 0; i < 3; i++) await devTools.send('HeapProfiler.collectGarbage');
  const { usedSize } = await devTools.send('Runtime.getHeapUsage');
  await devTools.detach();
  return usedSize / 1024;
}

/** Kilobytes that stay behind with each call. */
export async function benchHeap(): Promise<Report> {
  const app = await startApp();
  const caller = await Caller.create(app);
  const call = async (count: number) => {
    for (let i = 0; i < count; i++) {
      await (i % 2 ? caller.dial() : caller.accept());
      await caller.endCall();
    }
  };
  await caller.start();
  await call(WARM_UP_CALLS);
  const before = await readHeap(app);
  await call(CALLS);
  const growth = ((await readHeap(app)) - before) / CALLS;
  await app.close();
  return { rows: [['Heap growth per call, after collection', `${growth.toFixed(0)} KB`, 'none']] };
}
