/*
 * Times how long the app takes from navigation to its main view, to registration, to being able to
 * dial and to the inbox, and weighs the script and style loaded by then. A script installed before
 * the first navigation leaves promises on the window of each new page, and the benchmarks collect
 * them from outside. One benchmark compares the times with an empty page, the other puts a slow
 * line before the service. Both leave their first rounds out of the samples.
 */
import { readFileSync } from 'node:fs';
import { setTimeout as wait } from 'node:timers/promises';
import { gzipSync } from 'node:zlib';
import { type Report, Samples } from './Samples';
import { startDistantLine } from './startDistantLine';
import { startEmptyPage } from './startEmptyPage';
import { startUnwatchedApp, type UnwatchedApp } from './startUnwatchedApp';
import type { UnwatchedPage } from './UnwatchedPage';

const RUNS = 9;
const DISTANT_RUNS = 5;
/** The browser keeps compiled scripts from the second visit on. */
const WARM_UP_RUNS = 2;
const ROUND_TRIP_MS = 50;

declare global {
  interface Window {
    /** Milliseconds from the navigation to each step of the start. */
    steps: Record<'view' | 'registered' | 'inbox', Promise<number>>;
    dialAtOnce(): Promise<{ canDial: number; loadedMs: number }>;
  }
}

/** Runs in the page before any of its own script. */
function watchStart() {
  // Kept inside, like all the helpers here, because only the source of this function reaches the
  // page.
  const SEARCH_BUTTON = '#titlebar search button';
  // Looks at once and then after each change to the document, until there is something truthy.
  // After 15 seconds it rejects and names what was missing.
  const find = <Found>(what: string, look: () => Found | null | undefined | false) =>
    new Promise<Found>((resolve, reject) => {
      const limit = setTimeout(() => reject(new Error(`${what} did not show at ${location.hash}`)), 15_000);
      const check = () => {
        const found = look();
        if (!found) return;
        observer.disconnect();
        clearTimeout(limit);
        resolve(found);
      };
      const observer = new MutationObserver(check);
      // Attributes and text count too, since a row may become enabled or get its number without a
      // new element. The document itself is observed because there may be no body this early.
      observer.observe(document, { subtree: true, childList: true, attributes: true, characterData: true });
      check();
    });
  const select = <Found extends HTMLElement>(selector: string) =>
    find(selector, () => document.querySelector<Found>(selector));
  // An animation frame's callback runs before that frame is painted, and the timeout inside it
  // after, so the time includes the drawing.
  const painted = () =>
    new Promise<number>((resolve) =>
      requestAnimationFrame(() => setTimeout(() => resolve(performance.now()))),
    );

  const registered = new Promise<number>((resolve) => {
    // Has to be in place before the app opens its socket. Later answers to REGISTER change
    // nothing, as a promise resolves once.
    window.WebSocket = class extends WebSocket {
      constructor(...args: ConstructorParameters<typeof WebSocket>) {
        super(...args);
        this.addEventListener('message', ({ data }) => {
          if (/^SIP\/2\.0 200 .*\r\nCSeq: \d+ REGISTER/s.test(data)) resolve(performance.now());
        });
      }
    };
  });
  // The search for each step begins as the page starts, so nothing is missed before somebody asks.
  // The times count from the navigation.
  window.steps = {
    registered,
    view: select(`#root > p, ${SEARCH_BUTTON}`).then(painted),
    inbox: select('[data-list-item-inbox-event-testid]').then(painted),
  };

  window.dialAtOnce = async () => {
    await window.steps.view;
    (await select(SEARCH_BUTTON)).click();
    (await select('[data-omnibar] input[role=combobox]')).focus();
    document.execCommand('insertText', false, '(0221) 471 01 23');
    // Dialling takes both an enabled row with the number and a caller id that contains a digit;
    // either may come last.
    await find(
      'A row to dial',
      () =>
        document
          .querySelector('[data-omnibar] [role=option]:not([aria-disabled])')
          ?.textContent?.includes('4710123') &&
        /\d/.test(document.querySelector('[aria-label^="Choose caller id"]')?.textContent ?? ''),
    );
    // The order matters: loadedMs is taken first, so files that arrive while the frame is painted
    // don't count towards dialling.
    return { loadedMs: performance.now(), canDial: await painted() };
  };
}

async function open(page: UnwatchedPage, address: string) {
  // The blank page ends the previous one, and the pause lets its remaining work settle before the
  // timed navigation.
  await page.goto('about:blank');
  await wait(200);
  await page.goto(address);
}

/** Signed in and with a warm cache: once left alone, once with somebody who types a number as soon as they can. */
async function timeStarts({ page, service }: UnwatchedApp) {
  await open(page, service.url);
  const steps = await page.evaluate(async () => {
    // Each promise carries its own time, so awaiting them one after the other doesn't distort the
    // later ones.
    const { view, registered, inbox } = window.steps;
    return { view: await view, registered: await registered, inbox: await inbox };
  });
  // No limit in effect. Infinity wouldn't do, because the argument travels as JSON, which turns it
  // into null.
  const kilobytesInAll = await measureSize(page, Number.MAX_VALUE);
  await open(page, service.url);
  const { canDial, loadedMs } = await page.evaluate(() => window.dialAtOnce());
  return { ...steps, canDial, kilobytes: await measureSize(page, loadedMs), kilobytesInAll };
}

/**
 * Kept across runs by path, so each built file is read and compressed once.
 */
const gzippedSizes = new Map<string, number>();

/** All script and style that had come by then, the workers' too, as a server would send them. */
async function measureSize(page: UnwatchedPage, untilMs: number): Promise<number> {
  const paths = await page.evaluate(
    (until) =>
      (performance.getEntriesByType('resource') as PerformanceResourceTiming[])
        .filter(({ responseEnd }) => responseEnd <= until)
        .map(({ name }) => new URL(name).pathname),
    untilMs,
  );
  let bytes = 0;
  // The set counts a file once even if it was requested repeatedly. Files are read from dist,
  // relative to the working directory, so the build there has to be the one that is served.
  for (const path of new Set(paths.filter((each) => /^\/assets\/.*\.(js|css)$/.test(each)))) {
    if (!gzippedSizes.has(path)) gzippedSizes.set(path, gzipSync(readFileSync(`dist${path}`)).length);
    bytes += gzippedSizes.get(path)!;
  }
  return bytes / 1024;
}

/** The empty page takes its turn each time, so that both meet the machine in the same mood. */
export async function benchStart(): Promise<Report> {
  const [app, emptyPage] = await Promise.all([startUnwatchedApp(), startEmptyPage()]);
  const samples = new Samples();
  // Installed once, it also runs in the empty page, because both are opened in the same tab.
  await app.page.addInitScript(watchStart);
  // Runs -2 and -1 warm the cache and are not counted; 0 to 8 give the nine samples.
  for (let run = -WARM_UP_RUNS; run < RUNS; run++) {
    await open(app.page, emptyPage.url);
    const empty = await app.page.evaluate(() => window.steps.view);
    const figures = await timeStarts(app);
    if (run >= 0) samples.add({ empty, ...figures });
  }
  await Promise.all([app.close(), emptyPage.close()]);

  return {
    rows: [
      ['Navigation to the main view', samples.ratio('view', 'empty', 'A'), '3.5 A'],
      ['… to registered: the PBX has answered 200', samples.ratio('registered', 'empty', 'A'), '5 A'],
      ['… to can dial: a row is enabled and has a sender', samples.ratio('canDial', 'empty', 'A'), '7.5 A'],
      ['… to the rows of the inbox', samples.ratio('inbox', 'empty', 'A')],
      ['Script and style until one can dial, gzip', `${samples.median('kilobytes').toFixed(0)} KB`, '759 KB'],
      ['… until the rows of the inbox', `${samples.median('kilobytesInAll').toFixed(0)} KB`],
    ],
    notes: [`A ${samples.milliseconds('empty')}, from navigation to the first text of an empty React page`],
  };
}

/** The same start with the service far away. */
export async function benchDistantStart(): Promise<Report> {
  const line = await startDistantLine(ROUND_TRIP_MS);
  // The line has to exist first, since the app is started with what leadTo returns for the
  // service's port.
  const app = await startUnwatchedApp(({ port }) => [line.leadTo(port)]);
  const samples = new Samples();
  await app.page.addInitScript(watchStart);
  for (let run = -WARM_UP_RUNS; run < DISTANT_RUNS; run++) {
    const figures = await timeStarts(app);
    if (run >= 0) samples.add(figures);
  }
  // The app goes before the line that it depends on.
  await app.close();
  line.close();

  return {
    rows: [
      [`With ${ROUND_TRIP_MS} ms of round-trip time: to the main view`, samples.milliseconds('view')],
      ['… to registered', samples.milliseconds('registered')],
      ['… to can dial', samples.milliseconds('canDial')],
      ['… to the rows of the inbox', samples.milliseconds('inbox')],
    ],
  };
}
