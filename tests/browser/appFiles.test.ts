/*
 * Checks that the app copes with script files that come late, have been replaced on the server or
 * can't be fetched offline. Each test starts its own app, refuses asset requests or cuts the
 * network, and then opens what needs further files. Two of the tests also watch a list in the
 * page, which is empty once no file is missing any more.
 */
import { afterEach, expect, test } from 'vitest';
import { LENA, openAvatarMenu, type RunningApp, signInAs, startApp } from './harness';

let app: RunningApp;
// `app` is still undefined if the very first start fails, and closing must not hide that failure.
afterEach(() => app?.close());

/**
 * Without this the browser could answer from its own cache, and a file that the page still lacks
 * would go unnoticed.
 */
async function clearBrowserCache() {
  const devTools = await app.context.newCDPSession(app.page);
  await devTools.send('Network.clearBrowserCache');
}

const contactsPage = () => app.page.getByRole('button', { name: 'Create contact' });

test.each(['firestoreWorker', 'inboxWorker'])(
  'the %s starts also when its script loads late',
  async (name) => {
    app = await startApp({ signIn: false });
    const { page, service } = app;
    const stopRefusing = service.requests.refuse(`GET /assets/${name}`);
    // The wait is set up before the sign-in, so the refused response can't slip by. That response
    // itself ends the refusal, so only a later attempt gets the script.
    const refused = page.waitForResponse((response) => response.url().includes(name) && !response.ok());
    await Promise.all([signInAs(page, LENA), refused.then(stopRefusing)]);
    await page.locator('[data-list-item-inbox-event-testid]').first().waitFor();
  },
);

/**
 * The list is a template, whose children live in its `content` and not in the element itself.
 */
const countMissing = () =>
  app.page.locator('#later-files').evaluate((list: HTMLTemplateElement) => list.content.childElementCount);

async function openSettings() {
  await openAvatarMenu(app.page);
  await app.page.getByRole('button', { name: 'Settings', exact: true }).click();
}

test('an open window has all its views when an update has replaced the files', async () => {
  app = await startApp({ getsLaterFiles: true });
  const { page, service } = app;
  await expect.poll(countMissing).toBe(0);
  service.requests.refuse('GET /assets', 404);
  await clearBrowserCache();
  const refused: string[] = [];
  // Listens from here on, when the files are already refused, so it collects each asset that the
  // window still asks for in vain.
  page.on('response', (response) => {
    if (response.url().includes('/assets/') && !response.ok()) refused.push(response.url());
  });

  await service.zelPbx.ring({
    to: 'w101',
    from: '+4940555123',
    ownNumber: '+494066969100',
    channelId: 'beratung',
  });
  await page.getByRole('button', { name: 'Accept' }).click();
  await page.getByRole('button', { name: 'Call Log' }).click();
  await page.getByRole('textbox', { name: 'Note' }).fill('Call back on Monday');
  await page.getByRole('link', { name: 'Contacts' }).click();
  await contactsPage().click();
  await page.getByRole('textbox', { name: 'Last Name' }).waitFor();
  await openSettings();
  await page.locator('#settings-dialog').waitFor();
  expect(refused).toEqual([]);
});

test('an update takes away no view that could not be opened offline', async () => {
  app = await startApp({ getsLaterFiles: true });
  const { page, context, service } = app;
  await page.getByRole('tab', { name: 'Inbox' }).waitFor();
  await context.setOffline(true);
  // The settings have to fail visibly once before the network returns; the number of missing files
  // must reach 0 all the same.
  await openSettings();
  await page.getByText('You are offline').first().waitFor();
  await context.setOffline(false);
  await expect.poll(countMissing).toBe(0);
  service.requests.refuse('GET /assets', 404);
  await openSettings();
  await page.locator('#settings-dialog').waitFor();
});

test('a page that cannot be loaded offline says so, and comes with the network', async () => {
  app = await startApp({ getsLaterFiles: true });
  const { page, context } = app;
  await page.getByRole('tab', { name: 'Inbox' }).waitFor();
  await context.setOffline(true);
  await clearBrowserCache();
  await page.getByRole('link', { name: 'Contacts' }).click();
  await page.getByRole('main').getByText('You are offline').waitFor();
  expect(await page.getByRole('button', { name: 'Reload App' }).count()).toBe(0);
  await context.setOffline(false);
  await contactsPage().waitFor();
});
