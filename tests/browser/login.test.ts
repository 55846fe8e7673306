/*
 * Follows a login through its whole life: signing in and out, renewing tokens, failures and
 * outages, and the hand-over from a browser to the desktop shell. The tokens lie in localStorage
 * under `loginTokens`, so most renewal tests edit them there, reload, and wait for another access
 * token to appear. The service's own switches decide what the login server grants, and `refuse` or
 * `hold` disturb single requests until the function they return is called. `start` keeps the
 * running app in `app`, where the cleanup and the desktop helpers find it.
 */
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { Page } from 'playwright-core';
import { afterEach, expect, test } from 'vitest';
import { type Service, startService } from '@/service';
import {
  type AppOptions,
  followTokenAnswers,
  LENA,
  openProfile,
  type RunningApp,
  signInAs,
  signOut,
  startApp,
} from './harness';

let app: RunningApp;
/**
 * The second service of the offline test. It is not part of `app`, so the cleanup has to close it
 * separately.
 */
let restarted: Service | undefined;
const folder = mkdtempSync(join(tmpdir(), 'login-'));

const start = async (options?: AppOptions) => {
  app = await startApp(options);
  return app;
};
afterEach(async () => {
  // A test may have closed the service itself. A failure here must not keep the rest of the
  // cleanup from running.
  await app.close().catch(() => {});
  await restarted?.close();
  restarted = undefined;
  rmSync(folder, { recursive: true, force: true });
});

const channel = (page: Page, name: string) => page.getByRole('link', { name });
const loginButton = (page: Page) => page.getByRole('button', { name: 'Login' });
/**
 * Undefined when there is no login, which the renewal tests have to tell apart from a new token.
 */
const readAccessToken = (page: Page) =>
  page.evaluate(
    () => JSON.parse(localStorage.getItem('loginTokens') ?? '{}').accessToken as string | undefined,
  );
/**
 * Asks from the test and not from the page, so the answer shows what the server thinks of a token
 * that the app has already dropped.
 */
const askApi = (service: Service, token: string | undefined) =>
  fetch(`${service.url}/api/v3/users/w101/settings/language`, {
    headers: { authorization: `Bearer ${token}` },
  });

test('a login lasts until the user ends it, and then on the server too', async () => {
  const { page, service } = await start();
  await channel(page, 'Service-Hotline').waitFor();
  // Nothing that the login server passed along in the query may stay in the address.
  expect(new URL(page.url()).search).toBe('');

  await page.reload();
  await channel(page, 'Service-Hotline').waitFor();
  // Read before the sign-out, as the page no longer has it afterwards.
  const token = await readAccessToken(page);
  expect((await askApi(service, token)).status).toBe(200);

  await signOut(page);
  // A screen reader says what has the focus.
  await page.getByRole('heading', { name: 'Welcome to Parlona!' }).and(page.locator(':focus')).waitFor();
  await loginButton(page).waitFor();
  expect((await askApi(service, token)).status).toBe(401);

  await signInAs(page, 'Emily Carter');
  await page.getByRole('button', { name: 'Emily Carter, account menu' }).waitFor();
  expect(await channel(page, 'Service-Hotline').count()).toBe(0);
});

// Each case takes away some of the means by which a sign-out takes hold, and what is left has to
// be enough. Otherwise the next click on Login would bring the last user straight back.
test.each([
  [
    'the login server ends its session',
    ({ page }: RunningApp) => page.evaluate(() => localStorage.removeItem('asksForPassword')),
  ],
  [
    'the app asks it to forget its session',
    ({ service }: RunningApp) => void service.requests.refuse('POST /login/session/end', 404),
  ],
  [
    'the login server can end neither its session nor a token',
    async ({ page, service }: RunningApp) => {
      service.requests.refuse('POST /login/session/end', 404);
      // Passes the server's real configuration on without its revocation endpoint. A member that
      // is undefined drops out when the answer is turned into JSON.
      await page.route('**/openid-configuration', async (route) => {
        const response = await route.fetch();
        await route.fulfill({ json: { ...(await response.json()), revocation_endpoint: undefined } });
      });
      // Makes the page start again under the route set up above.
      await page.reload();
    },
  ],
])('after a sign-out the login page asks who is there: %s', async (_, leaveOnly) => {
  const { page } = await start();
  await channel(page, 'Service-Hotline').waitFor();
  await leaveOnly(app);
  await signOut(page);
  await loginButton(page).click();
  // Seeing another account on offer proves that the server asks, instead of going on with its old
  // session.
  await page.getByRole('button', { name: 'Emily Carter' }).waitFor();
});

/**
 * What a test overrides in the saved tokens. Members left out keep their saved value, the refresh
 * token among them.
 */
type Tokens = { accessToken?: string; expiresAt?: number };

/** In one step, or the old page would renew the login and take the new refresh token with it. */
const reloadWithTokens = (page: Page, changes: Tokens) =>
  page.evaluate((changed) => {
    const tokens = JSON.parse(localStorage.getItem('loginTokens')!);
    localStorage.setItem('loginTokens', JSON.stringify({ ...tokens, ...changed }));
    location.reload();
  }, changes);

// In the first case the page can see for itself that the token is over. In the second the expiry
// still looks good, so only the server's refusal can tell it.
test.each<[string, Tokens]>([
  ['has ended', { expiresAt: 0 }],
  ['has ended though a clock that was set back says otherwise', { accessToken: 'ended' }],
])('an access token that %s is renewed unseen', async (_, changes) => {
  const { page } = await start();
  await channel(page, 'Service-Hotline').waitFor();
  // When the test plants a token of its own, that is the one that has to go, so it is what the
  // poll compares with.
  const before = changes.accessToken ?? (await readAccessToken(page));
  await reloadWithTokens(page, changes);
  await expect.poll(() => readAccessToken(page)).not.toBe(before);
  await channel(page, 'Service-Hotline').waitFor();
  // A lost login would also differ from the old token, as undefined does, so the poll alone proves
  // too little.
  expect(await readAccessToken(page)).toBeDefined();
});

test('a page that is reloaded again and again renews nothing that is still good', async () => {
  const { page, service } = await start();
  const answers = followTokenAnswers(service);
  // Used as a sign that a reloaded page has got as far as using its token. Reloading earlier would
  // test less than a full start.
  const countSubscriptions = () => service.requests.received('POST /api/pusher/auth').length;
  for (let reloads = 0; reloads < 3; reloads++) {
    const before = countSubscriptions();
    await page.reload();
    await expect.poll(countSubscriptions).toBeGreaterThan(before);
  }
  // Three full starts, and the token endpoint was not asked once.
  expect(answers.count).toBe(0);
});

test('a login is renewed time and again, also with a refresh token that stays the same', async () => {
  const { page, service } = await start();
  // The server now sends no new refresh token. The second round shows that the app has kept the
  // old one through the first.
  service.login.replacesRefreshTokens = false;
  for (let renewals = 0; renewals < 2; renewals++) {
    await channel(page, 'Service-Hotline').waitFor();
    const before = await readAccessToken(page);
    await reloadWithTokens(page, { expiresAt: 0 });
    await expect.poll(() => readAccessToken(page)).not.toBe(before);
    expect(await readAccessToken(page)).toBeDefined();
  }
});

test('a reload in the middle of a slow renewal loses no login', async () => {
  const { page, service } = await start();
  await channel(page, 'Service-Hotline').waitFor();
  const before = await readAccessToken(page);
  const answers = followTokenAnswers(service);
  answers.areHeld = true;
  await reloadWithTokens(page, { expiresAt: 0 });
  // The reload has to come after the renewal has reached the server and before it is answered.
  await expect.poll(() => answers.count).toBe(1);
  await page.reload();
  // Longer than the app waits for most answers.
  await page.waitForTimeout(17_000);
  answers.release();
  await expect.poll(() => readAccessToken(page)).not.toBe(before);
  await channel(page, 'Service-Hotline').waitFor();
  expect(await readAccessToken(page)).toBeDefined();
  // Still one: the reloaded page took over the result of the renewal under way and did not send
  // another.
  expect(answers.count).toBe(1);
});

test('what a closed page has renewed is renewed again when the next one comes a day later', async () => {
  const { page } = await start();
  await channel(page, 'Service-Hotline').waitFor();
  const before = await readAccessToken(page);
  // The tokens as they were before the renewal, to be put back as if the page had closed without
  // saving the new ones.
  const yesterday = await page.evaluate(() => ({ ...localStorage }).loginTokens);
  await reloadWithTokens(page, { expiresAt: 0 });
  await expect.poll(() => readAccessToken(page)).not.toBe(before);
  // Builds the state of a day later: the old tokens are back in localStorage, and the renewal kept
  // in the cache has expired too. It returns the cached token, so that the test can rule it out.
  const renewed = await page.evaluate(async (loginTokens) => {
    const renewals = await caches.open('login-renewals');
    const last = await (await renewals.match('/last'))!.json();
    last.tokens.expiresAt = 0;
    await renewals.put('/last', Response.json(last));
    localStorage.setItem('loginTokens', JSON.stringify({ ...JSON.parse(loginTokens), expiresAt: 0 }));
    location.reload();
    return last.tokens.accessToken;
  }, yesterday);
  await expect.poll(() => readAccessToken(page)).not.toBe(before);
  // Neither the old token nor the cached one will do, so a third has to be fetched.
  expect(await readAccessToken(page)).not.toBe(renewed);
  await channel(page, 'Service-Hotline').waitFor();
});

test('a login that ends by itself after a sign-out has failed says so', async () => {
  const { page, service } = await start();
  await channel(page, 'Service-Hotline').waitFor();
  // Matches the start of the address, so none of the calls with which a sign-out ends the login
  // gets through.
  const recover = service.requests.refuse('POST /login/', 503);
  await signOut(page);
  await page.getByText('Something went wrong').waitFor();
  recover();
  // The failed sign-out has left the login alive. Now the server ends it, and the user has to be
  // told.
  service.login.endSessions('lena-brandt');
  await page.getByText('Session expired.').waitFor();
});

test('a reload in the middle of a sign-out is no expired login', async () => {
  const { page, service } = await start();
  await channel(page, 'Service-Hotline').waitFor();
  const confirm = service.requests.hold('POST /login/token/revocation');
  // Set up before the click, since the request may go out at once.
  const hasEnded = page.waitForRequest('**/login/token/revocation');
  await signOut(page);
  await hasEnded;
  // Reloads while the server has not yet confirmed the end of the token, which must look like a
  // sign-out and not like an expired login.
  await page.reload();
  await loginButton(page).waitFor();
  expect(await page.getByText('Session expired.').count()).toBe(0);
  // Lets the held request go before the cleanup.
  confirm();
});

test('a renewal that is answered after the sign-out leaves no token behind', async () => {
  const { page, service } = await start();
  await channel(page, 'Service-Hotline').waitFor();
  const answers = followTokenAnswers(service);
  answers.areHeld = true;
  await reloadWithTokens(page, { expiresAt: 0 });
  // The renewal is on its way by now, so its answer can arrive after the sign-out.
  await expect.poll(() => answers.count).toBe(1);
  await signOut(page);
  await loginButton(page).waitFor();
  answers.release();
  await signInAs(page, 'Emily Carter');
  await page.getByRole('button', { name: 'Emily Carter, account menu' }).waitFor();
  // Renewed tokens are kept in the cache under this address. The late answer must not put the last
  // user's there, where the next one's page could pick them up.
  expect(await page.evaluate(() => caches.match('/last'))).toBeUndefined();
});

test('a browser that refuses the app a shared worker renews the login all the same', async () => {
  const { page } = await start();
  await channel(page, 'Service-Hotline').waitFor();
  // Takes hold with the reload in `reloadWithTokens`. From then on, constructing a shared worker
  // throws, and the page has to renew without one.
  await page.addInitScript(() => {
    const refuse = () => {
      throw new DOMException('Access is denied for this document.', 'SecurityError');
    };
    Object.assign(window, { SharedWorker: refuse });
  });
  const before = await readAccessToken(page);
  await reloadWithTokens(page, { expiresAt: 0 });
  await expect.poll(() => readAccessToken(page)).not.toBe(before);
  expect(await readAccessToken(page)).toBeDefined();
});

test('a refused renewal leads back to the login, says so in each window and loses nothing', async () => {
  const { context, page, service } = await start();
  const other = await context.newPage();
  await other.goto(service.url);
  await channel(other, 'Service-Hotline').waitFor();
  service.login.refusesRefresh = true;
  await reloadWithTokens(page, { expiresAt: 0 });
  // The second window did nothing itself and still has to learn that the login is over.
  for (const window of [page, other]) await window.getByText('Session expired.').waitFor();
  await loginButton(page).waitFor();
  expect(await page.evaluate(() => localStorage.getItem('persist:lena-brandt'))).toContain('settings');

  service.login.refusesRefresh = false;
  // One click is enough: the login server's session is still there, so it does not ask who is
  // there as it does after a sign-out.
  await loginButton(page).click();
  await channel(page, 'Service-Hotline').waitFor();
});

test('live data goes on when the cloud ends its part of the login, also when signing in again fails at first', async () => {
  const { page, service } = await start({ signIn: false, storage: { debug: 'app' } });
  const hears = (text: string) => page.waitForEvent('console', (message) => message.text().includes(text));
  // The cloud's SDK renews a token five minutes before its end.
  Object.assign(service.cloudAuth, { tokenSeconds: 304, refusesRenewal: true });
  // Both waits begin before the sign-in, or a message logged early would be missed.
  const ended = hears('Could not subscribe to Channels');
  const failed = hears('The cloud sign-in failed, trying again');
  await signInAs(page, LENA);
  await channel(page, 'Service-Hotline').waitFor();
  // The next token lasts an hour, so the connection does not break again once it has recovered.
  service.cloudAuth.tokenSeconds = 3600;
  const recover = service.requests.refuse('/gateway/auth/firebase-token', 503);
  await Promise.all([ended, failed]);
  // Losing the cloud's part must not end the login itself.
  expect(await loginButton(page).count()).toBe(0);
  recover();
  // The new name can reach the page only if the live data is running again.
  service.documents.update('Accounts/4712300/channels/werkstatt', { name: 'Garage' });
  await channel(page, 'Garage').waitFor();
});

test('a sign-in that the service fails to complete is told once, and completed by the next start', async () => {
  const { page, service } = await start({ signIn: false });
  const recover = service.requests.refuse('/gateway/auth/firebase-token', 401);
  await loginButton(page).click();
  await page.getByRole('button', { name: 'Lena Brandt' }).click();
  await loginButton(page).waitFor();
  // The count shows that the failure is told once and not repeated.
  await expect.poll(() => page.getByText('An error has occurred.').count()).toBe(1);
  // The login server would lead back to the same account for ever.
  await loginButton(page).click();
  await page.getByRole('button', { name: 'Emily Carter' }).waitFor();
  recover();
  // A fresh start finishes the sign-in without another click, and for the user who was chosen at
  // first.
  await page.goto(service.url);
  await channel(page, 'Service-Hotline').waitFor();
});

test('a login server that gives no refresh token is told of in the log, with the way out', async () => {
  const { page, service } = await start({ signIn: false, storage: { debug: 'app' } });
  service.login.allowsOfflineAccess = false;
  // The log has to name the scope under which a login server hands out refresh tokens.
  const reason = page.waitForEvent('console', (message) => message.text().includes('offline_access'));
  await loginButton(page).click();
  await page.getByRole('button', { name: 'Lena Brandt' }).click();
  await reason;
  await page.getByText('An error has occurred.').waitFor();
});

test('without the service the app says that it is offline, and catches up by itself', async () => {
  // Keeps the documents in a folder, so that the second service can go on with them.
  const { page, service } = await start({ service: { keepIn: folder } });
  await channel(page, 'Service-Hotline').waitFor();
  await service.close();
  await page.getByText('You are offline.').waitFor();

  // The same port, because the open page goes on calling its old address.
  restarted = await startService({ port: service.port, keepIn: folder });
  const [hotline] = restarted.documents
    .list('Accounts/4712300/channels')
    .filter(({ data }) => data.name === 'Service-Hotline');
  // Changed before the page is seen to be back, so it has to fetch what it missed.
  restarted.documents.update(`Accounts/4712300/channels/${hotline!.id}`, { name: 'Night shift' });
  await channel(page, 'Night shift').waitFor();
  await page.getByText('You are offline.').waitFor({ state: 'detached' });
});

test('a channel that breaks its schema is left out with a warning that names it', async () => {
  const { page, service } = await start({ storage: { debug: 'zod' } });
  await channel(page, 'Service-Hotline').waitFor();
  const warning = page.waitForEvent('console', (message) =>
    message.text().includes('Channel broken has invalid format'),
  );
  // The name is a number, which breaks the schema. The warning has to name the channel by its id.
  service.documents.set('Accounts/4712300/channels/broken', { type: 'acd', members: ['w101'], name: 7 });
  await warning;
  await expect.poll(() => channel(page, 'Service-Hotline').count()).toBe(1);
});

/** A page in the desktop shell, and a browser that hands sign-ins over to it. */
async function startDesktop({ page, context, service }: RunningApp) {
  // A profile of its own shares no storage with the browser, so a sign-in can reach the shell only
  // through a link.
  const desktop = await openProfile(context.browser()!, { userAgent: 'Chrome/140 ParlonaDesktop/1.0' });
  await desktop.addInitScript(() => {
    const opened: string[] = [];
    const listeners: ((address: string) => void)[] = [];
    Object.assign(window, {
      opened,
      // Plays the system handing a link to the shell, by passing it to each listener that the app
      // has registered.
      follow: (address: string) => {
        for (const listener of listeners) listener(address);
      },
      desktopBridge: {
        platform: 'linux',
        osVersion: '1',
        // Records the address and opens nothing, so that a test can read where the shell wanted to
        // send the user.
        openExternal: (address: string) => opened.push(address),
        onDeepLink: (listener: (address: string) => void) => {
          listeners.push(listener);
          return () => listeners.splice(listeners.indexOf(listener), 1);
        },
      },
    });
  });
  const shell = await desktop.newPage();
  await shell.goto(service.url);
  await loginButton(shell).waitFor();

  const links: string[] = [];
  const devTools = await context.newCDPSession(page);
  await devTools.send('Page.enable');
  // The browser can't load an address with this scheme. The request for it is visible in the
  // DevTools protocol, which is why links are gathered there.
  devTools.on('Page.frameRequestedNavigation', ({ url }) => url.startsWith('parlona:') && links.push(url));
  return {
    shell,
    /** The link that the browser shows the shell once somebody has signed in there. */
    async handOver({ isAsked = true } = {}) {
      // The address that the shell opened last, if it has opened one. Otherwise the plain sign-in
      // address is used below, which carries no request of the shell.
      const asked = isAsked && (await shell.evaluate<string | undefined>('window.opened.at(-1)'));
      // Going by way of an empty page forces a full load, where a change after the # alone would
      // not.
      await page.goto('about:blank');
      const count = links.length;
      await page.goto(asked || `${service.url}/#/desktop-login`);
      // Compares with the number from before, so a link from an earlier hand-over isn't taken for
      // the new one.
      await expect.poll(() => links.length).toBeGreaterThan(count);
      await page.getByText('Login successful').waitFor();
      return links.at(-1)!;
    },
    follow: (link: string) =>
      shell.evaluate(
        (address) => (window as unknown as { follow(link: string): void }).follow(address),
        link,
      ),
  };
}

test('the desktop app takes a sign-in over from the browser, but only one that it asked for', async () => {
  const { service } = await start();
  const { shell, handOver, follow } = await startDesktop(app);
  // The shell has not opened anything yet, so this link answers no request and has to be turned
  // down.
  await follow(await handOver());
  await shell.getByText('An error has occurred.').waitFor();

  await loginButton(shell).click();
  expect(await shell.evaluate('window.opened')).toEqual([
    expect.stringContaining(`${service.url}/#/desktop-login`),
  ]);
  await follow(await handOver({ isAsked: false }));
  // The second message of this kind, one for each link turned down. Being in the page is enough,
  // as it need not be visible.
  await shell.getByText('An error has occurred.').nth(1).waitFor({ state: 'attached' });
  // Arrives while nobody is signed in and has to wait. After the sign-in the number stands in the
  // search field, with +49 turned into the leading 0.
  await follow('tel:+49401234567');
  await follow(await handOver());
  await expect.poll(() => shell.getByLabel('Search or start call').inputValue()).toBe('040 1234567');
});

test('whoever takes the desktop app over next finds nothing of the last user', async () => {
  const { page } = await start();
  const { shell, handOver, follow } = await startDesktop(app);
  await loginButton(shell).click();
  await follow(await handOver());
  // Leaves the shell on a channel of the first user, an address that the next one must not be
  // taken to.
  await channel(shell, 'Service-Hotline').click();
  await signOut(shell);

  await loginButton(shell).click();
  // The browser is still signed in, and still asks whether to open the desktop app, which keeps the mouse from the page.
  const handedOver = handOver();
  await page.getByRole('button', { name: 'Emily Carter' }).dispatchEvent('click');
  await follow(await handedOver);
  await channel(shell, 'Estimates').waitFor();
  expect(await channel(shell, 'Service-Hotline').count()).toBe(0);
  // The shell has moved on to the new user's own channel, and not back to the one that was open
  // before.
  await shell.waitForURL(/#\/main\/channels\/own-w201\/inbox/);
});
