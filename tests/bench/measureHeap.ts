import { Caller } from './Caller';
import type { Report } from './Samples';
import { startUnwatchedApp } from './startUnwatchedApp';
import { reportGrowth, weighHeap } from './weighHeap';

const CALLS = 10;
/** By then the caches are filled. */
const WARM_UP_CALLS = 10;

/** Kilobytes that stay behind with each call. */
export async function benchHeap(): Promise<Report> {
  const app = await startUnwatchedApp();
  const caller = await Caller.create(app);
  const call = async (count: number) => {
    for (let i = 0; i < count; i++) {
      await (i % 2 ? caller.dial() : caller.accept());
      await caller.endCall();
    }
  };
  /** With another channel open, as the thread of the number that is called shows every call to it. */
  const weigh = async () => {
    await app.page.goto(`${app.service.url}/#/main/channels/werkstatt/inbox`);
    await app.page.find('[data-thread-event]');
    const weight = await weighHeap(app.page);
    await app.page.goto(`${app.service.url}/#/main/channels/beratung/inbox`);
    return weight;
  };
  await caller.start();
  await call(WARM_UP_CALLS);
  const before = await weigh();
  await call(CALLS);
  const after = await weigh();
  await app.close();
  return { rows: reportGrowth('call', CALLS, before, after) };
}
