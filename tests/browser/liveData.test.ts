/*
 * Checks how the app's store follows the documents of the service, what of it the browser keeps,
 * and what happens when data is late, refused or unreachable. A test starts its own app, changes
 * documents or blocks requests on the service, and waits until the page or the saved store has
 * caught up. `refuse` and `hold` stay in force until the function they return is called. Where
 * waiting would take too long, the page gets a clock that the test moves forward.
 */
import { afterEach, expect, test } from 'vitest';
import { EMILY, LENA, type RunningApp, signInAs, signOut, startApp } from './harness';

const LISTENERS = '/google.firestore.v1.Firestore/Listen';
const HER_ACCOUNT = 'Accounts/4712300';

let app: RunningApp;
// The question mark covers a first start that failed and left `app` unset.
afterEach(() => app?.close());

/**
 * A complete channel with the signed-in user's phone as its member. Fields passed in come last and
 * win, which is also how a test builds an invalid one.
 */
const channel = (name: string, fields: object = {}) => ({
  name,
  type: 'acd',
  channelType: 'shared',
  followUpTime: 0,
  members: ['w101'],
  phoneNumbers: ['494066969199'],
  ...fields,
});
/**
 * Without the exact match, "Studio" would also find "Fotostudio".
 */
const showsChannel = (name: string, timeout?: number) =>
  app.page.getByRole('link', { name, exact: true }).waitFor({ timeout });

/** What the browser keeps of a user's store. */
const readSaved = (uid: string) =>
  app.page.evaluate((key) => {
    const members = JSON.parse(localStorage.getItem(key) ?? '{}') as Record<string, string>;
    // The store is wrapped twice: the entry is an object whose members are themselves JSON texts.
    // A missing entry gives an empty object, so callers can poll before anything is saved.
    return Object.fromEntries(Object.entries(members).map(([name, text]) => [name, JSON.parse(text)]));
  }, `persist:${uid}`);
/**
 * Gives undefined while no favourites are saved, and a poll simply tries again.
 */
const favoritesOf = async (uid: string) =>
  (await readSaved(uid)).favorites?.favorites.map(({ contactId }: { contactId: string }) => contactId);

/**
 * Counts from the moment of the call. It returns an object because a bare number would not show
 * later loads to the caller.
 */
function countLoads() {
  const loads = { count: 0 };
  app.page.on('load', () => loads.count++);
  return loads;
}

test('the store fills, follows every change at once, and outlives a restart', async () => {
  // Starts signed out, so that the documents and the refusal are in place before the app asks for
  // the first time.
  app = await startApp({ signIn: false });
  const { documents } = app.service;
  documents.set(`${HER_ACCOUNT}/channels/studio`, channel('Studio'));
  // Its members are a text instead of a list, so this channel has to be left out without harm to
  // the others.
  documents.set(`${HER_ACCOUNT}/channels/broken`, channel('Broken', { members: 'w101' }));
  documents.set('users/lena-brandt/favorites/f1', { contactId: '7', integrationName: 'HUBSPOT' });
  // What the server refuses at first is asked for again.
  const { requests } = app.service;
  const allow = requests.refuse(`READ ${HER_ACCOUNT}/channels`);
  await signInAs(app.page, LENA);
  // More than one request proves a second try while the first answer was still a refusal.
  await expect.poll(() => requests.received(`READ ${HER_ACCOUNT}/channels`).length).toBeGreaterThan(1);
  allow();
  await showsChannel('Studio');
  expect(await app.page.getByRole('link', { name: 'Broken' }).count()).toBe(0);
  // The saved id joins the source and the contact: HUBSPOT and 7 become HUBSPOT_7.
  await expect.poll(() => favoritesOf('lena-brandt')).toContain('HUBSPOT_7');

  documents.update(`${HER_ACCOUNT}/channels/studio`, { name: 'Fotostudio' });
  await showsChannel('Fotostudio', 10_000);

  const { deviceId, saved } = await readSaved('lena-brandt').then((state) => ({
    deviceId: state.devices.activeDeviceId,
    saved: JSON.stringify(state),
  }));
  // The whole store is searched as text, so a password is found however deep it sits.
  expect(saved).not.toContain('"password"');
  await app.page.reload();
  await showsChannel('Fotostudio');
  expect((await readSaved('lena-brandt')).devices.activeDeviceId).toBe(deviceId);

  // A move to the other PBX forgets the choices for each channel, but not which channels' calls reach the user.
  const isDialedIn = async () =>
    (await readSaved('lena-brandt')).account.channelSettings['service-hotline']?.dialedIn;
  await expect.poll(isDialedIn).toBe(true);
  documents.update('AccountFeatureFlags/4712300', { hasZelPbx: false });
  // Waits until the move itself has been saved. Without this, the check after it could pass on the
  // state from before the move.
  await expect
    .poll(() => readSaved('lena-brandt'))
    .toMatchObject({ accountFeatureFlags: { hasZelPbx: false } });
  await expect.poll(isDialedIn).toBe(true);
});

test('a start without the database logs nobody out and forgets nothing', async () => {
  app = await startApp();
  const { page, service } = app;
  service.documents.set(`${HER_ACCOUNT}/channels/studio`, channel('Studio'));
  await showsChannel('Studio');
  // Plants a choice for one channel straight in the saved store, with the member as text inside
  // the text, in the shape that `readSaved` takes apart.
  await page.evaluate(() => {
    const saved = JSON.parse(localStorage.getItem('persist:lena-brandt')!);
    saved.account = JSON.stringify({ channelSettings: { studio: { selectedPhoneId: 'p1' } } });
    localStorage.setItem('persist:lena-brandt', JSON.stringify(saved));
  });
  const before = await readSaved('lena-brandt');

  const ends = [LISTENERS, '/gateway/health'].map((address) => service.requests.refuse(address, 503));
  // Streams that are already open would outlast the refusal, so they are cut as well.
  service.dropConnections();
  await page.reload();
  // Counts only after the test's own reload, so any load seen from here on is the app's doing.
  const loads = countLoads();
  // By then the database client has given up, too, and takes every document for missing.
  await page.getByText(/You are offline/).waitFor();
  // Leaves time for a late reload or sign-out, which would otherwise come after the checks.
  await page.waitForTimeout(2000);
  expect(loads.count).toBe(0);
  expect(await page.getByRole('button', { name: 'Login' }).count()).toBe(0);

  for (const end of ends) end();
  await showsChannel('Studio');
  const after = await readSaved('lena-brandt');
  expect(after.account.channelSettings.studio).toMatchObject({ selectedPhoneId: 'p1' });
  expect(after.accountFeatureFlags).toEqual(before.accountFeatureFlags);
  expect(after.devices.activeDeviceId).toBe(before.devices.activeDeviceId);
});

test('after an outage every database client connects at once', async () => {
  app = await startApp({ signIn: false });
  const { page, service } = app;
  // Installed before the sign-in, so that the timers the app sets from then on follow this clock.
  await page.clock.install();
  await signInAs(page, LENA);
  await showsChannel('Service-Hotline');
  const NEXT_PING_MS = 10_000;
  // Each try jumps ahead by the time to the next ping, then looks whether the offline message is
  // there. That way the outage is noticed and ended without real waiting.
  const ping = (isAnswered: boolean) =>
    expect
      .poll(async () => {
        await page.clock.fastForward(NEXT_PING_MS);
        return (await page.getByText(/You are offline/).count()) === 0;
      })
      .toBe(isAnswered);
  const allow = service.requests.refuse('/gateway/health', 503);
  await ping(false);
  allow();
  // The page's own client and those of both workers each have a host name.
  const hosts = new Set<string>();
  page.on('request', (request) => {
    const { pathname, host, searchParams } = new URL(request.url());
    // Later requests of a running stream carry a SID, so one without it opens a new stream.
    const isNewStream = pathname.startsWith(LISTENERS) && !searchParams.has('SID');
    if (isNewStream) hosts.add(host);
  });
  await ping(true);
  // A set, so a client that connects twice counts once: three different hosts mean that all three
  // are back.
  await expect.poll(() => hosts.size).toBe(3);
});

test('the next user sees only their own data', async () => {
  app = await startApp();
  const { page, service } = app;
  service.documents.set('users/lena-brandt/favorites/f1', {
    contactId: 'HUBSPOT_7',
    integrationName: 'HUBSPOT',
  });
  await expect.poll(() => favoritesOf('lena-brandt')).toContain('HUBSPOT_7');
  // A second window follows without a reload.
  const other = await app.context.newPage();
  await other.goto(`${service.url}/#/main/channels/private/inbox/number/+493023125042`);
  await other.getByRole('link', { name: 'Service-Hotline' }).waitFor();

  await signOut(page);
  await page.getByRole('button', { name: 'Login' }).waitFor();
  await signInAs(page, EMILY);
  await page.getByRole('button', { name: `${EMILY}, account menu` }).waitFor();
  // Waits until the new user's own data is saved, since an empty store would pass the check on the
  // favourites too.
  await expect
    .poll(() => readSaved('emily-carter'))
    .toMatchObject({ accountFeatureFlags: { hasZelPbx: false } });
  expect(await favoritesOf('emily-carter')).not.toContain('HUBSPOT_7');
  await other.getByRole('link', { name: 'Estimates' }).waitFor();
  expect(await other.getByRole('link', { name: 'Service-Hotline' }).count()).toBe(0);
  // The address pointed to a conversation of the last user, and the window has to leave it.
  await other.waitForURL(/#\/main\/channels\/own-w201\/inbox/);
  await other.getByRole('button', { name: /Start call/ }).click();
  await other.keyboard.type('Brandt');
  await other.getByText('No results found').waitFor();
  // Her saved store stays under her own id, so signing out does not cost her anything.
  expect(await favoritesOf('lena-brandt')).toContain('HUBSPOT_7');
});

test('whoever is talked to needs no call back any more', async () => {
  app = await startApp();
  const { page, service } = app;
  const inbox = `${HER_ACCOUNT}/channels/beratung/inbox-events`;
  // An open call yields its id and any other an empty list, which `flatMap` drops, so the length
  // is the number of open calls.
  const openCalls = () =>
    service.documents.list(inbox).flatMap(({ id, data }) => (data.unresolved ? id : [])).length;
  const before = openCalls();
  // Two calls come from the number that rings below and one from another. Three are added and two
  // get settled, hence `before + 1`. The stored numbers lack the plus sign, which must not keep
  // them from matching.
  for (const [id, remotePhoneNumber] of Object.entries({
    m1: '4940555123',
    m2: '4940555123',
    m3: '4940555124',
  })) {
    service.documents.set(`${inbox}/${id}`, { call: { remotePhoneNumber }, unresolved: true });
  }
  // A call can reach the phone only once it is registered.
  await expect.poll(() => service.zelPbx.isRegistered('w101')).toBe(true);
  await service.zelPbx.ring({
    to: 'w101',
    from: '+4940555123',
    ownNumber: '+494066969100',
    channelId: 'beratung',
  });
  await page.getByRole('button', { name: 'Accept' }).click();
  await expect.poll(openCalls).toBe(before + 1);
});

test('whoever waits half a minute for their data is told so, and can sign out', async () => {
  app = await startApp({ signIn: false });
  const { page, service } = app;
  // Not released in this test, so the data stays incomplete for as long as the clock runs.
  service.requests.hold('READ Plans');
  await page.clock.install();
  await page.getByRole('button', { name: 'Login' }).click();
  await page.getByRole('button', { name: 'Lena Brandt' }).click();
  // The clock may move only when the app is already waiting, or the jump would pass before its
  // wait begins.
  await expect.poll(() => service.requests.received('READ Plans')).not.toEqual([]);
  const issue = page.getByText('There is an issue with your account.');
  // At 20 seconds there must be no message yet, and at 20 + 10 = 30 it has to be there.
  await page.clock.fastForward(20_000);
  expect(await issue.count()).toBe(0);
  await page.clock.fastForward(10_000);
  await issue.waitFor();
  await page.getByRole('button', { name: 'Log out' }).click();
  await page.getByRole('button', { name: 'Login' }).waitFor();
});

test('whoever has a browser that can open no database is told so, and not that it is their account', async () => {
  app = await startApp({ signIn: false });
  const { page } = app;
  // An init script takes effect with the next load, hence the reload. Replacing `open` on the
  // prototype makes it throw for every database the page tries to open.
  await page.addInitScript(() => {
    IDBFactory.prototype.open = () => {
      throw new DOMException('Internal error opening backing store', 'UnknownError');
    };
  });
  await page.reload();
  await page.getByRole('button', { name: 'Login' }).click();
  await page.getByRole('button', { name: 'Lena Brandt' }).click();
  await page.getByText("This browser can't store any data").waitFor();
  await page.getByRole('button', { name: 'Log out' }).click();
  await page.getByRole('button', { name: 'Login' }).waitFor();
});

test('a user who was deleted is signed out, once', async () => {
  app = await startApp();
  const loads = countLoads();
  app.service.documents.delete('users/lena-brandt');
  await app.page.waitForEvent('load');
  await app.page.getByRole('button', { name: 'Login' }).waitFor();
  // A sign-out that set off another would show as a second load within this time.
  await app.page.waitForTimeout(2000);
  expect(loads.count).toBe(1);
});
