import type { RunningApp } from '../browser/harness';
import type { Samples } from './Samples';

const CONTACTS = 10_000;
const TEXTS = ['ann', 'mar', 'sch', 'hof', 'tho', 'jan', 'kat'];

/** How long the list takes once its answer is there, and the longest task until it stands still. */
async function watchSearch(text: string) {
  // The browser keeps the times of 250 requests only.
  performance.clearResourceTimings();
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
  const search = performance.now() - findAnswer()!.responseEnd;
  await new Promise((resolve) => setTimeout(resolve, 300));
  observer.disconnect();
  return { search, longestTask: Math.max(...tasks) };
}

/** Searches among many contacts; the texts share no hits, so each list is drawn anew. */
export async function measureSearch({ page, service }: RunningApp, samples: Samples): Promise<void> {
  const { contacts } = service.pendrel.bookOf(service.people[0]!.accountId);
  const copies = contacts.filter(({ isTeam }) => !isTeam);
  for (let i = 0; contacts.length < CONTACTS; i++) {
    const contact = copies[i % copies.length]!;
    contacts.push({ ...contact, id: `${contact.id}-${i}` });
  }
  await page.locator('#titlebar search button').click();
  const input = page.getByRole('combobox', { name: 'Search or start call' });
  for (const text of TEXTS) {
    const isDrawn = page.evaluate(watchSearch, text);
    await input.fill(text);
    samples.add(await isDrawn);
  }
  await page.keyboard.press('Escape');
  await page.keyboard.press('Escape');
}
