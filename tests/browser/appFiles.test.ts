import { afterEach, test } from 'vitest';
import { LENA, type RunningApp, signInAs, startApp } from './harness';

let app: RunningApp;
afterEach(() => app?.close());

test.each(['firestoreWorker', 'inboxWorker'])(
  'the %s starts also when its script loads late',
  async (name) => {
    app = await startApp({ signIn: false });
    const { page, service } = app;
    const stopRefusing = service.requests.refuse(`GET /assets/${name}`);
    const refused = page.waitForResponse((response) => response.url().includes(name) && !response.ok());
    await Promise.all([signInAs(page, LENA), refused.then(stopRefusing)]);
    await page.locator('[data-list-item-inbox-event-testid]').first().waitFor();
  },
);
