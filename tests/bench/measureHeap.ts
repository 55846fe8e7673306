import type { RunningApp } from '../browser/harness';
import type { Caller } from './Caller';

const CALLS = 10;
/** By then the browser has compiled all that calls run; that counts as heap too. */
const WARM_UP_CALLS = 20;

/** Kilobytes that stay behind with each call. */
export async function measureHeap({ page, context }: RunningApp, caller: Caller): Promise<number> {
  const devTools = await context.newCDPSession(page);
  const collect = async () => {
    await page.waitForTimeout(2000);
    for (let i = 0; i < 3; i++) await devTools.send('HeapProfiler.collectGarbage');
    return (await devTools.send('Runtime.getHeapUsage')).usedSize / 1024;
  };
  const call = async (count: number) => {
    for (let i = 0; i < count; i++) {
      await (i % 2 ? caller.dial() : caller.accept());
      await caller.endCall();
    }
  };
  await caller.start();
  await call(WARM_UP_CALLS);
  const before = await collect();
  await call(CALLS);
  return ((await collect()) - before) / CALLS;
}
