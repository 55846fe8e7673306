/*
 * Checks what the app shows from its start cache in localStorage while the cloud is silent, and
 * what has to wait for the server. The usual path is to start the app once so that the cache is
 * written, leave the page, change something on the server, and open the app with the cloud's
 * answers held back. The test looks at that state first and then releases the answers to see the
 * server's word win. Each test starts an app of its own, because the cache, the sign-in and the
 * documents are changed on the way.
 */
import { afterEach, expect, test } from 'vitest';
import {
  type AppOptions,
  EMILY,
  openAvatarMenu,
  type RunningApp,
  signInAs,
  signOut,
  startApp,
} from './harness';

/**
 * Held together with the account lookup, this keeps both the documents and the confirmation of the
 * user away from the page.
 */
const LISTENERS = '/google.firestore.v1.Firestore/Listen';
const ACCOUNT_LOOKUP = '/identitytoolkit.googleapis.com/v1/accounts:lookup';
const CREDENTIALS = 'GET /api/v3/devices/app/';
const LENAS_DOCUMENT = 'users/lena-brandt';

let app: RunningApp;
// The question mark covers a first start that failed, after which there is no app to close.
afterEach(() => app?.close());

/**
 * Gives null when there is no cache. It has to run on a page of the app, since the storage belongs
 * to that origin and about:blank has none.
 */
const readCache = () => app.page.evaluate(() => localStorage.getItem('startCache'));
const searchButton = () => app.page.getByRole('button', { name: /Start call/ });
const channel = (name: string) => app.page.getByRole('link', { name });

/**
 * Gives the page time to do what it shouldn't, so that a check for something absent means more
 * than having looked too early.
 */
const becomeIdle = () => app.page.evaluate(() => new Promise((resolve) => requestIdleCallback(resolve)));

/** Somebody has worked here, and closed the page. */
async function startAndLeave(options?: AppOptions) {
  app = await startApp(options);
  await searchButton().waitFor();
  // The cache may be written after the main view shows. Leaving before that would make the next
  // start an ordinary one without a cache.
  await expect.poll(readCache).not.toBeNull();
  // From a blank page the next visit is a full load. Going straight to another hash of the same
  // address would leave the old app running.
  await app.page.goto('about:blank');
  return app;
}

/** Opens the app while the cloud answers nothing; gives the function that lets it answer. */
async function openWithoutCloud(route = '') {
  // The holds are in place before the page is opened, or the first requests could slip through.
  const releases = [LISTENERS, ACCOUNT_LOOKUP].map((address) => app.service.requests.hold(address));
  await app.page.goto(`${app.service.url}/${route}`);
  // Until this function is called the requests stay open: the app sees a slow cloud, not a failed
  // one.
  return () => {
    for (const release of releases) release();
  };
}

test('the main view shows before the cloud answers; writes and settings wait for it', async () => {
  const { page, service } = await startAndLeave({ user: EMILY });
  const path = 'users/emily-carter';
  const sentLanguages = () => service.requests.received('PUT /api/v3/users/w201/settings/language');
  const settings = page.locator('#settings-dialog');
  // Changed while no page is open, so the server is ahead of the cache. The language part will
  // turn from de to en and the region AT has to survive.
  service.documents.update(path, { locale: 'de-AT' });
  // Runs before the app's own scripts, so the app starts with a language still waiting to be sent.
  await page.addInitScript(() => localStorage.setItem('unsentLanguage:w201', 'EN'));
  const answer = await openWithoutCloud();
  await openAvatarMenu(page);
  await page.getByRole('button', { name: 'Settings', exact: true }).click();
  await page.waitForURL(/dialogs\/settings/);
  await becomeIdle();
  // The address already names the settings, yet the dialog stays away and nothing is written as
  // long as only the cache is known.
  expect([await settings.count(), sentLanguages()]).toEqual([0, []]);

  answer();
  await settings.waitFor();
  await expect.poll(sentLanguages).toHaveLength(1);
  // The cache still had the system's language: only the server's document shows that it has to be written. The region
  // says how local numbers are dialled, which no browser knows.
  await expect.poll(() => service.documents.get(path)).toMatchObject({ locale: 'en-AT' });
});

test('whoever is quicker than the cloud is registered, and dials once the channels are there', async () => {
  const { page, service } = await startAndLeave();
  // The PBX has to notice first that the old page is gone, or its registration would be mistaken
  // for that of the new start.
  await expect.poll(() => service.zelPbx.isRegistered('w101')).toBe(false);
  const answer = await openWithoutCloud();
  await searchButton().click();
  await page.getByRole('combobox', { name: 'Search or start call' }).fill('600');
  await expect.poll(() => service.zelPbx.isRegistered('w101')).toBe(true);
  // The number is found but can't be called yet, as the channels come from the cloud, which the
  // missing link below confirms.
  await page.getByRole('option', { name: /600/, disabled: true }).first().waitFor();
  expect(await channel('Service-Hotline').count()).toBe(0);

  answer();
  // The search is still open with its text. The same option becomes enabled by itself after the
  // answer.
  await page.getByRole('option', { name: /600/, disabled: false }).first().click();
  await expect.poll(() => service.zelPbx.calls.size).toBe(1);
});

test('a start at which the SIP credentials cannot be had registers by itself later', async () => {
  const { page, service } = await startAndLeave();
  await expect.poll(() => service.zelPbx.isRegistered('w101')).toBe(false);
  const countAsked = () => service.requests.received(CREDENTIALS).length;
  // The first start has already asked for credentials, so only the requests beyond this count tell
  // of the refused start.
  const askedBefore = countAsked();
  const stopRefusing = service.requests.refuse(CREDENTIALS);
  await page.goto(service.url);
  // Four tries at the start, and four more when the telephony counts as lost.
  await expect.poll(countAsked).toBeGreaterThanOrEqual(askedBefore + 8);
  stopRefusing();
  // There is no reload and no click after the refusal ends, so the registration comes from the
  // app's own later try.
  await expect.poll(() => service.zelPbx.isRegistered('w101')).toBe(true);
});

test('the cache holds no secret, goes at logout, and shows to no other user', async () => {
  const { page, service } = await startAndLeave();
  // The credentials arrive together with a new last name, whose appearance in the cache shows that
  // this very document was taken over.
  service.documents.update(LENAS_DOCUMENT, {
    lastName: 'Berg',
    appExtension: { id: 'e1', username: 'sip-name', password: 'sip-secret' },
  });
  await page.goto(service.url);
  await expect.poll(readCache).toContain('Berg');
  const lenasCache = (await readCache())!;
  // Checked on a cache that surely stems from the document with the credentials. The name of the
  // channel has to be missing as well.
  expect(lenasCache).not.toMatch(/sip-|password|Service-Hotline/);

  await signOut(page);
  await page.getByRole('button', { name: 'Login' }).waitFor();
  expect(await readCache()).toBeNull();

  await signInAs(page, EMILY);
  await expect.poll(readCache).toContain('Carter');
  // Three caches that must not be shown to Emily: a whole one of another user, one that bears her
  // id but an incomplete user, and a text that isn't valid JSON.
  for (const cache of [lenasCache, '{"userId":"emily-carter","user":{"firstName":"Lena"}}', '{']) {
    await page.goto('about:blank');
    // Put in place before the app's scripts run, so it is the cache that the app finds at its
    // start.
    await page.addInitScript((text) => localStorage.setItem('startCache', text), cache);
    const answer = await openWithoutCloud('#/main');
    await expectLoadingScreen();
    answer();
    // A bad cache only costs the quick start: with the cloud's answer the app opens normally for
    // the signed-in user.
    await page.getByRole('button', { name: `${EMILY}, account menu` }).waitFor();
  }
});

test('only the server leads into the setup', async () => {
  const { page, service } = await startAndLeave();
  // A cached user doesn't suffice for an address inside the setup: the app waits on the loading
  // screen.
  let answer = await openWithoutCloud('#/setup/start');
  await expectLoadingScreen();
  // The page is left before the answers are released, so that they can't lead it anywhere or
  // change the cache for the second half.
  await page.goto('about:blank');
  answer();

  service.documents.update(LENAS_DOCUMENT, { onboarding: { completed: false, path: '' } });
  answer = await openWithoutCloud();
  // The cache still says that the setup is done, so the main view comes first and gives way when
  // the server says otherwise.
  await searchButton().waitFor();
  answer();
  await page.waitForURL(/#\/setup/);
  // Without a cache the next start can't show the main view to somebody whose setup isn't
  // finished.
  await expect.poll(readCache).toBeNull();
});

test('a user who was deleted meanwhile is signed out on the word of the server', async () => {
  const { page, service } = await startAndLeave();
  service.documents.delete(LENAS_DOCUMENT);
  const answer = await openWithoutCloud();
  await searchButton().waitFor();
  // Listening starts before the answer is released, as the reload could otherwise be over before
  // anybody waits for it.
  const reloaded = page.waitForEvent('load');
  answer();
  await reloaded;
  await page.getByRole('button', { name: 'Login' }).waitFor();
  expect(await readCache()).toBeNull();
});

test('a language that was chosen elsewhere meanwhile is taken at the start', async () => {
  const { page, service } = await startAndLeave();
  // Answered by the page itself: on a slow machine a real answer could come too late to count.
  await page.addInitScript(() => {
    // Keeps the original function, which the replacement calls for the other addresses. Looked up
    // later, it would be the replacement calling itself without end.
    const { fetch } = window;
    window.fetch = async (address, options) =>
      String(address).endsWith('/settings/language')
        ? Response.json({ language: 'de_DE' })
        : fetch(address, options);
  });
  // Returns as soon as the new document has begun to arrive; the wait for the German link below
  // covers the rest of the start.
  await page.goto(service.url, { waitUntil: 'commit' });
  await page.getByRole('link', { name: 'Kontakte' }).waitFor();
});

/** The page is idle once its first render is through, which would have shown whatever the cache leads to. */
async function expectLoadingScreen() {
  await becomeIdle();
  expect(await app.page.locator('#app-loading-spinner').isVisible()).toBe(true);
  expect(await app.page.locator('#root').innerText()).toBe('');
}

test('an address that names no page leads to the last one, with its dialog', async () => {
  const { page, service } = await startAndLeave();
  // The empty text stands for the bare address. The second round checks that the dialog's part is
  // carried over to the page that the app chooses.
  for (const dialog of ['', '/dialogs/settings/audio']) {
    await page.goto('about:blank');
    await page.goto(`${service.url}/#/main${dialog}`);
    // An open dialog hides the page behind it from the accessibility tree, so the tab has to be
    // looked for among hidden elements too.
    await page.getByRole('tab', { name: 'Inbox', includeHidden: true }).waitFor();
    await page.waitForURL(new RegExp(`#/main/channels/[^/]+/inbox${dialog}$`));
  }
});
