/*
 * Serves page.ts as a front end, starts the service with it and opens a browser profile in which
 * all the pages share one sign-in. Stopping the service leaves the pages open, so that a test can
 * watch them reconnect.
 */
import type { Page } from 'playwright-core';
import { type Service, type ServiceOptions, startService } from '@/service';
import { launchBrowser } from '../chromium';
import { openProfile } from '../harness';
import { servePage } from '../servePage';

/** Pages that hold nothing but the clients of the cloud, and a service that can go away and come back. */
export async function startCloudPages(options: ServiceOptions = {}) {
  const frontEnd = await servePage(new URL('page.ts', import.meta.url));
  const browser = await launchBrowser();
  const context = await openProfile(browser);
  await context.addInitScript('globalThis.__name = (value) => value');
  let service: Service = await startService({ ...options, frontEnd, port: 0 });
  const { port, url } = service;

  return {
    // A getter, because restart puts another service in the variable; a copy taken before that
    // would be the closed one.
    get service() {
      return service;
    },
    async open(): Promise<Page> {
      const page = await context.newPage();
      await page.goto(url);
      await page.waitForFunction(() => globalThis.sdk?.getCurrentUid !== undefined);
      return page;
    },
    async signIn(page: Page, user: string) {
      // Not awaited, as the sign-in leaves the page and would cut off the evaluation.
      await page.evaluate(() => void sdk.startSignIn());
      await page.getByRole('button', { name: user }).click();
      await page.waitForFunction(() => globalThis.sdk?.isSignedIn);
    },
    stop: () => service.close(),
    async restart() {
      // Takes the same port again, where the open pages look for it.
      service = await startService({ ...options, frontEnd, port });
    },
    async close() {
      await browser.close();
      await service.close();
    },
  };
}
