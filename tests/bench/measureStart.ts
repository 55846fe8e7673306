import { readFileSync } from 'node:fs';
import { gzipSync } from 'node:zlib';
import type { Page } from 'playwright-core';
import type { RunningApp } from '../browser/harness';
import type { Samples } from './Samples';
import type { SipWatch } from './SipWatch';
import { startEmptyPage } from './startEmptyPage';

const RUNS = 15;
/** The browser keeps compiled scripts from the second visit on. */
const WARM_UP_RUNS = 4;

declare global {
  interface Window {
    /** Milliseconds from the navigation until the page puts together what it is for, and until a frame shows it. */
    view: Promise<{ begunMs: number; shownMs: number }>;
  }
}

function watchView() {
  // What the view itself asks for as it mounts wasn't fetched before it: the last turn of the clock came before that.
  let begunMs = 0;
  const clock = setInterval(() => {
    begunMs = performance.now();
  }, 1);
  window.view = new Promise((resolve) => {
    const observer = new MutationObserver(() => {
      if (!document.querySelector('#root > p, #titlebar search button')) return;
      observer.disconnect();
      clearInterval(clock);
      requestAnimationFrame(() => setTimeout(() => resolve({ begunMs, shownMs: performance.now() })));
    });
    observer.observe(document, { subtree: true, childList: true });
  });
}

/** Signed in and with a warm cache. The empty page takes its turn each time, so that both meet the machine in the same mood. */
export async function measureStart({ page, context, service }: RunningApp, sip: SipWatch, samples: Samples) {
  await context.addInitScript(watchView);
  const emptyPage = await startEmptyPage();
  const open = async (address: string) => {
    await page.goto('about:blank');
    await page.waitForTimeout(300);
    await page.goto(address, { waitUntil: 'commit' });
    return page.evaluate(async () => (await window.view).shownMs);
  };
  for (let run = -WARM_UP_RUNS; run < RUNS; run++) {
    const empty = await open(emptyPage.url);
    const registration = sip.registration();
    const view = await open(service.url);
    const registered = (await registration) - (await page.evaluate(() => performance.timeOrigin));
    if (run >= 0) samples.add({ empty, view, registered, kilobytes: await measureSize(page) });
  }
  await emptyPage.close();
}

/** Script and style that the page itself asked for before its view was there, as a server would send them. */
async function measureSize(page: Page): Promise<number> {
  const paths = await page.evaluate(async () => {
    const { begunMs } = await window.view;
    const files = performance.getEntriesByType('resource').filter(({ startTime }) => startTime < begunMs);
    return files.map(({ name }) => new URL(name).pathname);
  });
  const ofPage = new Set(paths.filter((path) => /\.(js|css)$/.test(path) && !path.includes('Worker-')));
  const bytes = [...ofPage].map((path) => gzipSync(readFileSync(`dist${path}`)).length);
  return bytes.reduce((sum, length) => sum + length, 0) / 1024;
}
