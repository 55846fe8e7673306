/*
 * Measures the app with a large address book: how fast search results are drawn, and how smoothly
 * the whole list scrolls. The book is filled on the service's side first, then several searches
 * run through the omnibar, then the contacts page is scrolled to its end. The watching functions
 * run inside the page and hand back plain numbers, which are collected in the samples and turned
 * into rows.
 */
import type { Page } from 'playwright-core';
import type { Service } from '@/service';
import { startApp } from '../browser/harness';
import { type Report, Samples } from './Samples';

const CONTACTS = 10_000;
/**
 * Lower case is required, since the query and the row's text are lowered before they are compared
 * with these.
 */
const TEXTS = ['ann', 'mar', 'sch', 'hof', 'tho', 'jan', 'kat'];

/** How long the list takes once its answer is there, and the longest task until it stands still. */
async function watchSearch(text: string) {
  // The browser keeps the times of 250 requests only.
  performance.clearResourceTimings();
  // The zero keeps the maximum defined when no long task is seen, and the report shows it as "none
  // over 50 ms".
  const tasks = [0];
  const observer = new PerformanceObserver((list) => {
    tasks.push(...list.getEntries().map(({ duration }) => duration));
  });
  observer.observe({ type: 'longtask' });
  const findAnswer = () =>
    (performance.getEntriesByType('resource') as PerformanceResourceTiming[]).findLast(
      ({ name }) =>
        name.includes('/contacts.search') && new URL(name).searchParams.get('query')?.toLowerCase() === text,
    );
  const isShown = () =>
    document.querySelector('[role=dialog] [role=option]')?.textContent?.toLowerCase().includes(text);
  while (!findAnswer() || !isShown()) await new Promise(requestAnimationFrame);
  // Both times count from the page's navigation. An answer complete at 5,000 ms whose list is seen
  // at 5,040 ms gives 40. The loop looks once a frame, so the figure is precise to about a frame.
  const search = performance.now() - findAnswer()!.responseEnd;
  await new Promise((resolve) => setTimeout(resolve, 300));
  observer.disconnect();
  return { search, longestTask: Math.max(...tasks) };
}

/**
 * Repeats the contacts outside the team until the book, team included, holds 10,000. With 40 to
 * copy, i = 41 takes copies[1] and appends "-41" to its id, which keeps ids distinct. The filtered
 * array is separate, so it doesn't grow with the pushes. It must hold at least one contact.
 */
function fillAddressBook(service: Service) {
  const { contacts } = service.pendrel.bookOf(service.people[0]!.accountId);
  const copies = contacts.filter(({ isTeam }) => !isTeam);
  for (let i = 0; contacts.length < CONTACTS; i++) {
    const contact = copies[i % copies.length]!;
    contacts.push({ ...contact, id: `${contact.id}-${i}` });
  }
}

/** The service does the searching and hands the page 50 hits. The texts share none, so each list is drawn anew. */
async function measureSearch(page: Page, samples: Samples): Promise<void> {
  await page.locator('#titlebar search button').click();
  const input = page.getByRole('combobox', { name: 'Search or start call' });
  for (const text of TEXTS) {
    // Started before the typing and awaited after it, because the watcher first clears the old
    // request times and has to be looking when the answer comes.
    const isDrawn = page.evaluate(watchSearch, text);
    await input.fill(text);
    samples.add(await isDrawn);
  }
  await page.keyboard.press('Escape');
  await page.keyboard.press('Escape');
}

/** Scrolls a page of the list with every frame until no more contacts come. */
async function scrollThroughAll(list: Element) {
  const scroller = list.closest('[data-scroll-container-testid]')!;
  const tasks = [0];
  new PerformanceObserver((seen) => tasks.push(...seen.getEntries().map(({ duration }) => duration))).observe(
    {
      type: 'longtask',
    },
  );
  const start = performance.now();
  let movedAt = start;
  let builtRows = 0;
  // Gives up after two seconds without movement. The figure ends at the last movement, so this
  // wait isn't part of it.
  while (performance.now() - movedAt < 2000) {
    const before = scroller.scrollTop;
    scroller.scrollTop += scroller.clientHeight;
    if (scroller.scrollTop > before) movedAt = performance.now();
    await new Promise(requestAnimationFrame);
    builtRows = Math.max(builtRows, list.children.length);
  }
  // Only some rows may exist at a time, so their number comes from the list's height. Dividing by
  // the tallest row errs on the low side: 720,000 px at 72 px make 10,000.
  const rows = list.clientHeight / Math.max(...[...list.children].map((row) => row.clientHeight));
  return { rows, builtRows, scroll: movedAt - start, scrollTask: Math.max(...tasks) };
}

export async function benchContacts(): Promise<Report> {
  const { page, service, close } = await startApp();
  const samples = new Samples();
  fillAddressBook(service);
  await measureSearch(page, samples);
  await page.goto(`${service.url}/#/main/contacts`);
  const scrolled = await page.getByRole('list', { name: 'Contacts', exact: true }).evaluate(scrollThroughAll);
  // A list that stopped loading early would otherwise pass for a fast one.
  if (scrolled.rows < CONTACTS) throw new Error(`The list ended after ${scrolled.rows.toFixed(0)} rows`);
  samples.add(scrolled);
  await close();
  return {
    rows: [
      ["A search's answer of 50 hits to their list", samples.milliseconds('search'), '100 ms'],
      ['Longest task of such a search', samples.longestTask('longestTask'), '50 ms'],
      ['Scrolling through 10,000 contacts, a page a frame', `${(scrolled.scroll / 1000).toFixed(1)} s`],
      ['Longest task meanwhile', samples.longestTask('scrollTask'), '50 ms'],
      ['Most rows built at a time', String(scrolled.builtRows)],
    ],
  };
}
