/*
 * Starts the service, then a browser whose flags may depend on that service, signs in and resolves
 * once the title bar's search button is there.
 */
import { type Service, startService } from '@/service';
import { launchBrowser } from '../browser/chromium';
import { KNOWN_COMPUTER, LENA } from '../browser/harness';
import { UnwatchedPage } from './UnwatchedPage';

export interface UnwatchedApp {
  service: Service;
  page: UnwatchedPage;
  close(): Promise<void>;
}

/** The built app, signed in, as a user's browser runs it. */
export async function startUnwatchedApp(
  createFlags: (service: Service) => string[] = () => [],
): Promise<UnwatchedApp> {
  const service = await startService({ port: 0 });
  const browser = await launchBrowser(createFlags(service));
  const page = await UnwatchedPage.open(browser);
  await page.goto(service.url);
  await page.evaluate((values) => Object.assign(localStorage, values), { ...KNOWN_COMPUTER, language: 'EN' });
  // Storage belongs to an origin, so the values could only be written with the service's page
  // open. The detour makes the app start anew and find them.
  await page.goto('about:blank');
  await page.goto(service.url);
  await page.click('main button');
  await page.click('button', LENA);
  await page.find('#titlebar search button');
  return {
    service,
    page,
    async close() {
      await browser.close();
      await service.close();
    },
  };
}
