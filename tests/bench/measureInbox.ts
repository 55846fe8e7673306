/*
 * Holds two benchmarks around the inbox. The first opens, changes and scrolls a busy inbox in the
 * app, and in turn reads the same calls with the bare database client, whose time serves as the
 * yardstick. The second switches between threads and channels many times and compares the weight
 * of the heap before and after. Both open channels through the same helper, which needs no more of
 * a page than its evaluate method.
 */
import type { Page } from 'playwright-core';
import { NORDHAUS } from '@/service/demo/people';
import { startCloudPages } from '../browser/cloud/startCloudPages';
import { LENA, type RunningApp, startApp } from '../browser/harness';
import { type Report, Samples } from './Samples';
import { startUnwatchedApp } from './startUnwatchedApp';
import type { UnwatchedPage } from './UnwatchedPage';
import { reportGrowth, weighHeap } from './weighHeap';

const RUNS = 5;
const SWITCHES = 200;
/** Until then the caches still fill. */
const WARM_UP_SWITCHES = 250;
/** The placeholders stay this long after the first list, whatever its length. */
const PLACEHOLDER_MS = 240;
/**
 * The button's id is that of the event: it completes the document's path below and names the
 * thread that a click opens.
 */
const ROW = '[data-list-item-inbox-event-testid] button[id]';

const inboxPath = (channelId: string) => `Accounts/${NORDHAUS.accountId}/channels/${channelId}/inbox-events`;
const BUSY_INBOX = inboxPath('auftraege');

/** The longest task of the page from the start of the work until a moment after its end. */
async function watchTasks(page: Page, work: () => Promise<unknown>): Promise<number> {
  // The handle keeps the array alive in the page while the observer goes on filling it. The work
  // must not load another document, or the array is lost with the old one.
  const durations = await page.evaluateHandle(() => {
    const seen = [0];
    new PerformanceObserver((list) =>
      seen.push(...list.getEntries().map(({ duration }) => duration)),
    ).observe({ type: 'longtask' });
    return seen;
  });
  await work();
  // Long tasks are reported after they end, and drawing may go on after the work has returned.
  await page.waitForTimeout(1000);
  return durations.evaluate((seen) => Math.max(...seen));
}

/** Clicks a channel in the sidebar; the time until its rows show. */
const openChannel = (page: Pick<UnwatchedPage, 'evaluate'>, name: string) =>
  page.evaluate(
    async ([name, row]) => {
      const before = document.querySelector(row);
      const item = [...document.querySelectorAll<HTMLElement>('nav :is(a, button)')].find(({ textContent }) =>
        textContent?.includes(name),
      );
      const start = performance.now();
      item!.click();
      const showsRow = () => document.querySelector(row)?.checkVisibility({ visibilityProperty: true });
      // The old channel's row has to leave the document first, or it would be taken for the new
      // channel's. Where there was none, the first visible row is enough.
      while (before?.isConnected || !showsRow()) await new Promise(requestAnimationFrame);
      return performance.now() - start;
    },
    [name, ROW] as const,
  );

async function scrollToEnd() {
  const list = document
    .querySelector('[data-list-item-inbox-event-testid]')!
    .closest('[data-scroll-container-testid]')!;
  // Scroll positions can be fractions, so the last pixel may never be reached exactly. The height
  // is read anew each time, as the list may grow on the way.
  while (list.scrollTop + list.clientHeight < list.scrollHeight - 1) {
    list.scrollTop += 160;
    await new Promise(requestAnimationFrame);
  }
}

/** Starts the app anew, so that no contact is known yet. */
async function measureInbox({ page, service }: RunningApp, samples: Samples): Promise<void> {
  await page.goto(`${service.url}/#/main/channels/werkstatt/inbox`);
  // Going to an address that differs only after the # keeps the document and its state; the reload
  // drops them.
  await page.reload();
  await page.locator('[data-thread-event]').first().waitFor();
  await page.waitForTimeout(1000);

  const openingTask = await watchTasks(page, async () => {
    // The fixed wait is taken off, so 640 ms from click to rows count as 400.
    samples.add({ inboxRows: (await openChannel(page, 'Aufträge')) - PLACEHOLDER_MS });
  });
  const eventPath = `${BUSY_INBOX}/${await page.locator(ROW).first().getAttribute('id')}`;
  // Flips the flag instead of setting it, so that each run really changes the call.
  const changeTask = await watchTasks(page, async () =>
    service.documents.update(eventPath, { unresolved: !service.documents.get(eventPath)?.unresolved }),
  );
  const scrollTask = await watchTasks(page, () => page.evaluate(scrollToEnd));
  samples.add({ openingTask, changeTask, scrollTask });
}

/** The yardstick: the busy channel's calls, read by a client that has, like the app's, read a small inbox before. */
async function measureBareClient(page: Page, samples: Samples): Promise<void> {
  await page.reload();
  await page.waitForFunction(() => globalThis.sdk?.isSignedIn);
  samples.add({ delivery: await page.evaluate(timeDelivery, [inboxPath('werkstatt'), BUSY_INBOX] as const) });
}

/**
 * The database is new and caches in memory only, so the busy inbox can't come from an earlier run.
 * Reading the small inbox first keeps the cost of connecting out of the timed read.
 */
async function timeDelivery([smallInbox, busyInbox]: readonly [string, string]): Promise<number> {
  const database = sdk.createDatabase(sdk.memoryLocalCache());
  async function read(path: string) {
    const newest = sdk.query(
      sdk.collection(database, path),
      sdk.orderBy('call.startedAt', 'desc'),
      sdk.limit(1000),
    );
    // Unpacking the documents is part of the time, since a client has to do that before it can
    // show them.
    return (await sdk.getDocs(newest)).docs.map((each) => each.data());
  }
  await read(smallInbox);
  const start = performance.now();
  await read(busyInbox);
  return performance.now() - start;
}

export async function benchInbox(): Promise<Report> {
  const app = await startApp();
  const cloud = await startCloudPages();
  const barePage = await cloud.open();
  await cloud.signIn(barePage, LENA);
  const samples = new Samples();
  // In turns, so that both meet the same load of the machine.
  for (let run = 0; run < RUNS; run++) {
    await measureInbox(app, samples);
    await measureBareClient(barePage, samples);
  }
  // Closed only after the last run, as all runs share the two pages.
  await Promise.all([app.close(), cloud.close()]);
  return {
    rows: [
      ['Click to rows of 1,000 calls, less 240 ms', samples.ratio('inboxRows', 'delivery', 'D'), '1.3 D'],
      ['Longest task while that inbox opens', samples.longestTask('openingTask'), '50 ms'],
      ['Longest task while one call changes', samples.longestTask('changeTask'), '50 ms'],
      ['Longest task while it is scrolled', samples.longestTask('scrollTask'), '50 ms'],
    ],
    notes: [
      `D ${samples.milliseconds('delivery')}, the same 1,000 calls from the bare database client on an empty page`,
    ],
  };
}

/** What stays behind when threads are switched; every fifth switch is one of the channel. */
export async function benchThreadSwitches(): Promise<Report> {
  const { page, close } = await startUnwatchedApp();
  async function switchAround(count: number) {
    for (let index = 0; index < count; index++) {
      // Index 0 opens Beratung, 5 Aufträge and 10 Beratung again; index 7 opens the thread of row
      // 2. Both counts are multiples of 10, so a round ends in Aufträge and the next begins with a
      // real change of channel. openChannel relies on that, as it waits for the old row to go.
      if (index % 5 === 0) await openChannel(page, index % 10 ? 'Aufträge' : 'Beratung');
      else await page.evaluate(openThread, [ROW, index % 5] as const);
    }
  }
  // The first switch needs a list that is already there.
  await page.find(ROW);
  await switchAround(WARM_UP_SWITCHES);
  const before = await weighHeap(page);
  await switchAround(SWITCHES);
  const after = await weighHeap(page);
  await close();
  return { rows: reportGrowth('switch of thread', SWITCHES, before, after) };
}

async function openThread([selector, index]: readonly [string, number]) {
  // Looked up anew for each frame, because after a change of channel the rows may not be there
  // yet.
  const findRow = () => document.querySelectorAll<HTMLElement>(selector)[index];
  while (!findRow()) await new Promise(requestAnimationFrame);
  const row = findRow()!;
  row.click();
  // Done when the thread shows this row's event, so that switches don't overtake one another.
  while (!document.querySelector(`[data-thread-event="${row.id}"]`)) await new Promise(requestAnimationFrame);
}
