/*
 * Connects and disconnects integrations through the settings dialogs, and checks both what the
 * page shows and what the service behind it has received or stored. Both describe blocks start one
 * app for one user before their first test, and the tests of a block share its page, its documents
 * and its list of requests. So the order of the tests counts: the Salesforce connection made in
 * one is the second step of the wizard in a later one. The helpers read `app` and `page` when they
 * are called, after the hook has set them.
 */
import type { FrameLocator, Page } from 'playwright-core';
import { afterAll, beforeAll, describe, expect, test } from 'vitest';
import { doubleClick } from './doubleClick';
import { EMILY, LENA, type RunningApp, startApp } from './harness';
import { InboxDriver } from './inbox/InboxDriver';

let app: RunningApp;
let page: Page;

/**
 * Registers its hooks in the describe block that calls it, so one app serves all tests of that
 * block. Waiting for the inbox address keeps the first test from starting in the middle of the
 * sign-in.
 */
function signInForThese(user: string) {
  beforeAll(async () => {
    app = await startApp({ user });
    page = app.page;
    await page.waitForURL(/inbox/);
  });
  afterAll(() => app.close());
}

// A logo's name may stand before the label.
const button = (name: string, within: Page | FrameLocator = page) =>
  within.getByRole('button', { name: new RegExp(`(^|Logo )${name}$`) });
/**
 * Matches the start of the label, so a checkbox whose label goes on after the name is found too.
 */
const box = (name: string) => page.getByRole('checkbox', { name: new RegExp(`^${name}`) });
const see = (text: string | RegExp) => page.getByText(text).first().waitFor();
/**
 * A plain string matches any part of a heading, whatever its case: "connected" also finds "Google
 * connected".
 */
const seeHealth = (health: string) => page.getByRole('heading', { name: health }).waitFor();
/**
 * Where only the part after the # changes, the page isn't loaded anew and the running app keeps
 * its state. A test that needs a fresh start has to reload as well.
 */
const visit = (path: string) => page.goto(`${app.service.url}/#/main/contacts${path}`);

/**
 * The search text may differ from the name on the button: "MS" has to find "Teams Status-Sync".
 */
async function openIntegration(search: string, name = search) {
  await visit('/dialogs/settings/integrations');
  await page.getByPlaceholder('Search for integration…').fill(search);
  await page.getByRole('dialog').getByRole('button', { name }).click();
}

/** Headless windows never lose the focus, so coming back is played. */
async function answerConsent(opener: string, answer: 'Allow' | 'Deny') {
  // The wait for the new window starts together with the click, or a window that opens quickly
  // would be missed.
  const [consent] = await Promise.all([app.context.waitForEvent('page'), button(opener).click()]);
  await consent.getByRole('button', { name: answer }).click();
  // Needs the exact match below, as "Connected" would otherwise be found in "Not connected" too.
  const outcome = answer === 'Allow' ? 'Connected' : 'Not connected';
  await consent.getByRole('heading', { name: outcome, exact: true }).waitFor();
  await consent.close();
  await page.evaluate(() => window.dispatchEvent(new Event('focus')));
}

async function connectAndDisconnectTeams() {
  await openIntegration('MS', 'Teams Status-Sync');
  await answerConsent('Connect to Teams Status-Sync', 'Allow');
  await seeHealth('connected');
  await button('Disconnect').click();
  await button('Connect to Teams Status-Sync').waitFor();
}

describe('on the zel PBX', () => {
  signInForThese(LENA);
  const USER = 'users/lena-brandt';
  // A function, so that `expect.poll` reads the document afresh at each try.
  const stored = () => app.service.documents.get(USER);

  test('a CRM is connected by key, and its contacts come and go with it', async () => {
    const { requests, pendrel } = app.service;
    const sent = () => requests.received('/pendrel/users.integrations.create').map(({ body }) => body);
    const submit = async (url: string, key: string) => {
      await page.getByLabel('API URL').fill(url);
      await page.getByLabel('API key').clear();
      // Typed key by key, so that the spaces around " my secret " reach the field as a user would
      // enter them.
      await page.getByLabel('API key').pressSequentially(key);
      await page.keyboard.press('Enter');
    };
    await openIntegration('zamm', 'Zammad');
    await submit('http://help.example', 'secret');
    await see('Please enter a valid URL');
    // The address without https is turned down in the page: no request has left it.
    expect(sent()).toEqual([]);
    await submit('https://help.example', 'wrong');
    await see('Credentials are invalid');
    await submit('https://help.example', ' my secret ');
    await page.waitForURL(/ZAMMAD\/detail/);
    // The last request counts, since the try with the wrong key was sent as well. The spaces
    // around the key are gone.
    expect(sent().at(-1)).toEqual({
      integrationName: 'ZAMMAD',
      key: 'my secret',
      apiUrl: 'https://help.example',
      region: 'DE',
    });
    await seeHealth('connected');

    // A number in the inbox gets its name, and loses it again.
    const contact = pendrel.bookOf('4712300').contacts.find(({ source }) => source === 'ZAMMAD')!;
    const driver = new InboxDriver(page, app.service, '4712300', 'service-hotline');
    driver.seed({ call: { from: contact.phoneNumbers[0]!.e164 } });
    const inbox = `${app.service.url}/#/main/channels/service-hotline/inbox`;
    const row = driver.row('call');
    await page.goto(inbox);
    await expect.poll(() => row.textContent()).toContain(contact.lastName);

    // Opens the dialog on top of the inbox, so the row stays in the page and can be watched while
    // its name goes.
    await page.goto(`${inbox}/dialogs/settings/integrations/ZAMMAD/detail`);
    await button('Disconnect').click();
    await button('Disconnect Zammad').click();
    await page.waitForURL(/ZAMMAD\/connect/);
    // The button that had the focus is gone with the old view, so the focus has to land on the new
    // heading.
    await page.locator('h2:focus').waitFor();
    await expect.poll(() => row.textContent()).not.toContain(contact.lastName);
  });

  test('a CRM is connected by consent, and anew when it asks for that', async () => {
    const { requests, documents } = app.service;
    await openIntegration('Salesforce');
    // From here on the address answers with this error, until the returned function is called. The
    // translation key decides which message the user reads.
    const accept = requests.refuse('/pendrel/users.integrations.getAuthSessionUrl', 400, {
      type: 'about:blank',
      title: 'Refused',
      detail: 'Refused',
      translationKey: 'INVALID_INTEGRATION',
    });
    await button('Connect to Salesforce').click();
    await see('Integration is invalid');
    accept();
    await answerConsent('Connect to Salesforce', 'Deny');
    expect(documents.get(`${USER}/integrations/SALESFORCE`)).toBeUndefined();
    await answerConsent('Connect to Salesforce', 'Allow');
    await seeHealth('connected');
    // Nothing else tells whoever can't see it.
    await expect.poll(() => page.locator(':focus').textContent()).toBe('Salesforceconnected');

    // Changed in the service and not in the page, so the open dialog has to follow by itself.
    documents.update(`${USER}/integrations/SALESFORCE`, { authenticationRequired: true });
    await seeHealth('error');
    await see('Salesforce needs reconnecting');
    expect(await page.getByText('automatically loaded and synchronized').count()).toBe(0);
    await button('Disconnect').click();
    await answerConsent('Connect to Salesforce', 'Allow');
    await seeHealth('connected');
  });

  test('quick changes of the call-logging settings all arrive, and the last association asks first', async () => {
    await openIntegration('HubSpot');
    // Holds back the first write, so that the other two clicks come while it is still under way. A
    // later change built on outdated settings would undo an earlier one.
    const release = app.service.requests.hold(`WRITE ${USER}`);
    await box('Deals').click();
    await box('Contacts').click();
    await box('Summary').click();
    release();
    // Deals was added and Contacts taken away, which leaves ['deals']. The entries of Pipedrive
    // must survive the writes for HubSpot.
    await expect.poll(stored).toMatchObject({
      defaultCallLoggingEntityTypes: { HUBSPOT: ['deals'], PIPEDRIVE: ['contacts'] },
      integrationConfiguration: {
        HUBSPOT: { summaryAutoPushEnabled: false },
        PIPEDRIVE: { summaryAutoPushEnabled: true },
      },
    });
    await box('Deals').click();
    // Deals is the last association left, so taking it away asks first. Cancel has to bring the
    // tick back, and only Delete stores the empty list.
    await button('Cancel').click();
    await expect.poll(() => box('Deals').isChecked()).toBe(true);
    await box('Deals').click();
    await button('Delete').click();
    await expect.poll(stored).toMatchObject({ defaultCallLoggingEntityTypes: { HUBSPOT: [] } });
  });

  test('the wizard sets up what is left, and marks nothing that was not saved', async () => {
    const { requests, documents } = app.service;
    const marks = () =>
      page.evaluate(() => Object.keys(localStorage).filter((key) => /^call_log_/.test(key)));
    documents.update(USER, { hasCallSummary: false, hasCallTranscription: false });
    await visit('');
    await page.reload();
    await see('1 of 2');
    // So low a window makes the step scroll, which the check of the heading's position below
    // depends on.
    await page.setViewportSize({ width: 640, height: 400 });
    // Escape must not close the wizard, whose checkboxes are needed right after.
    await page.keyboard.press('Escape');
    await box('Deals').click();
    await box('Summary').scrollIntoViewIfNeeded();
    // The second of two quick clicks must not act on the step that has just appeared.
    await doubleClick(button('Next'));
    await see('2 of 2');
    // Else the second CRM looks like the first.
    const crm = await page.getByRole('dialog').getByRole('heading', { level: 3 }).first().boundingBox();
    expect(crm!.y).toBeGreaterThan(100);
    await page.setViewportSize({ width: 1440, height: 900 });
    await box('Contacts').click();
    await see('With these settings, calls are not logged automatically.');
    await box('Summary').click();
    await button('Back').click();
    await expect.poll(() => box('Deals').isChecked()).toBe(true);
    await button('Next').click();

    await button('Save settings').click();
    await button('Cancel').click();
    // With the write refused, neither the marks in the browser nor the stored flags may change, or
    // the wizard would take unsaved settings for done.
    const accept = requests.refuse(`WRITE ${USER}`);
    await button('Save settings').click();
    await button('Enable').click();
    await see('Data could not be saved.');
    expect(await marks()).toEqual([]);
    expect(stored()).toMatchObject({ hasCallTranscription: false });

    accept();
    await button('Save settings').click();
    await button('Enable').click();
    await page.waitForURL(/contacts$/);
    // Deals was ticked in the first step, hence both types for HubSpot. Contacts was cleared in
    // the second, hence the empty list for Salesforce. Pipedrive had no step and keeps what it
    // had.
    expect(stored()).toMatchObject({
      hasCallTranscription: true,
      hasCallSummary: true,
      defaultCallLoggingEntityTypes: {
        HUBSPOT: ['contacts', 'deals'],
        SALESFORCE: [],
        PIPEDRIVE: ['contacts'],
      },
      integrationConfiguration: {
        HUBSPOT: { summaryAutoPushEnabled: false },
        SALESFORCE: { summaryAutoPushEnabled: true },
      },
    });
    expect(await marks()).toHaveLength(2);
  });

  test('Teams is connected and disconnected', connectAndDisconnectTeams);

  test('a Teams connection with too few rights asks to be made anew', async () => {
    const { teams, requests } = app.service;
    // Put straight into the service, so the page has no part in the change. The focus event below
    // plays the user's return to the window.
    teams.credentials.set('lena-brandt', { id: 'old', failed: false, scope: 'User.Read Presence.Read' });
    await visit('');
    await page.evaluate(() => window.dispatchEvent(new Event('focus')));
    await button('Reconnect').click();
    await page.waitForURL(/MICROSOFT_TEAMS\/detail/);

    // A removal that the server refuses must leave the connection standing, so the dialog still
    // says "connected" afterwards.
    const accept = requests.refuse('DELETE /api/v3/external-presence', 500);
    await button('Disconnect').click();
    await expect.poll(() => requests.received('DELETE /api/v3/external-presence')).toHaveLength(2);
    await seeHealth('connected');
    accept();

    await answerConsent('Reconnect', 'Allow');
    await seeHealth('connected');
    expect(await page.getByText('Microsoft Teams reconnection required').count()).toBe(0);
  });
});

describe('on the classic PBX', () => {
  signInForThese(EMILY);

  test('Teams is connected and disconnected through its connector', async () => {
    await connectAndDisconnectTeams();
    expect(app.service.documents.get('MicrosoftPresenceConnector/emily-carter')).toBeUndefined();
    // This PBX takes the other way: its connection is a document, removed by now, and the presence
    // API has not been called at all.
    expect(app.service.requests.received('/api/v3/external-presence')).toEqual([]);
  });

  test('the favourites of a CRM go with it', async () => {
    const crms = () =>
      app.service.documents.list('users/emily-carter/favorites').map(({ data }) => data.integrationName);
    expect(crms()).toContain('ZOHO');
    await openIntegration('Zoho CRM');
    await button('Disconnect').click();
    await button('Disconnect Zoho CRM').click();
    // Exactly the two favourites of the other source are left, so nothing beyond the CRM's own was
    // removed.
    await expect.poll(crms).toEqual(['PARLONA', 'PARLONA']);
  });

  test('inside the frame of a CRM, another one is connected with the keyboard alone', async () => {
    // Stands in for a CRM's page. The relative address in the iframe leads to the app on the same
    // origin, and a page of the same context shares the sign-in.
    await app.context.route('**/crm.html', (route) =>
      route.fulfill({
        contentType: 'text/html',
        body: '<iframe src="/#/main/contacts/dialogs/settings/integrations" width="520" height="640"></iframe>',
      }),
    );
    const crm = await app.context.newPage();
    await crm.goto(`${app.service.url}/crm.html`);
    const frame = crm.frameLocator('iframe');
    await frame.getByPlaceholder('Search for integration…').fill('goo');
    await crm.keyboard.press('ArrowDown');
    await crm.keyboard.press('Enter');
    const [consent] = await Promise.all([
      app.context.waitForEvent('page'),
      button('Connect to Google', frame).click(),
    ]);
    await button('Allow', consent).press('Enter');
    await frame.getByRole('heading', { name: 'Google connected' }).waitFor();
    await Promise.all([consent.close(), crm.close()]);
  });

  test('a plan without call logging offers the upgrade and locks the settings', async () => {
    app.service.documents.update('users/emily-carter', { plan: 'FREE' });
    await openIntegration('HubSpot');
    await answerConsent('Connect to HubSpot', 'Allow');
    await seeHealth('connected');
    await button('View options').waitFor();
    // Polled, because the lock has to follow from the plan even though the connection itself
    // works.
    await expect.poll(() => box('Contacts').isDisabled()).toBe(true);
  });
});
