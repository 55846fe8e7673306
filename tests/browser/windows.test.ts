/*
 * Plays two windows of one user against each other; they share a browser context, and with it
 * cookies and `localStorage`. Mostly `idle` signs out or lets the login expire, while `busy` holds
 * what mustn't get lost: a running call, a note, a half-filled form. `start` opens both and waits
 * for the inbox in each, and `afterEach` closes the app with them. The test of the slow call log
 * brings its own app and stores it in `app` for that purpose.
 */
import type { Page } from 'playwright-core';
import { afterEach, expect, test } from 'vitest';
import { DRAFT_EDITS, startAgent } from './callLogging/Agent';
import { cardOf, classic, RUNNING_TIMER, seeInbox, zel } from './calls/pbxs';
import { addCall, CALLER_THREAD, goTo, openDetail } from './eventDetail/fixtures';
import {
  type AppOptions,
  EMILY,
  followTokenAnswers,
  LENA,
  type RunningApp,
  signInAs,
  signOut,
  startApp,
} from './harness';

let app: RunningApp;
let idle: Page;
let busy: Page;

/** Two windows of one user. */
async function start(options?: AppOptions) {
  app = await startApp(options);
  idle = app.page;
  // The first window has its inbox before the second opens, so the second finds a login in the
  // shared storage and needn't sign in.
  await seeInbox(idle);
  busy = await app.context.newPage();
  await busy.goto(app.service.url);
  await seeInbox(busy);
}
afterEach(() => app.close());

const answer = (name: string) => idle.getByRole('dialog').getByRole('button', { name }).click();
/**
 * Takes just the window, so it can be handed to `map` as it is.
 */
const atLogin = (window: Page) => window.getByRole('main').getByText('Welcome').waitFor();

test.each([
  ['zel', zel],
  ['classic', classic],
])('a call on the %s PBX keeps its login until it is over, whatever another window does', async (_, pbx) => {
  await start({ user: pbx.user });
  // Both windows have to be known to the PBX before it rings, or the call might miss the busy one.
  await expect.poll(() => pbx.countWindows(app.service)).toBe(2);
  const caller = await pbx.ring(app.service);
  await cardOf(busy).getByRole('button', { name: 'Accept' }).click();
  await cardOf(busy).getByText(RUNNING_TIMER).waitFor();

  // Three attempts on the login follow while the call runs: a sign-out that is cancelled, an
  // emptied storage with a new sign-in, and an expired login that can't be renewed.
  await signOut(idle);
  await answer('Cancel');

  // The storage is shared, so this takes the stored login from the busy window too.
  await idle.evaluate(() => localStorage.clear());
  await idle.reload();
  await signInAs(idle, pbx.user);
  await seeInbox(idle);

  // Set before the login is made to expire, so that the reload below can't renew it.
  app.service.login.refusesRefresh = true;
  await idle.evaluate(() => {
    const tokens = JSON.parse(localStorage.getItem('loginTokens')!);
    localStorage.setItem('loginTokens', JSON.stringify({ ...tokens, expiresAt: 0 }));
  });
  await idle.reload();
  await idle.getByText('Session expired.').waitFor();
  await idle.getByRole('button', { name: 'Login' }).click();
  await atLogin(idle);
  await cardOf(busy).getByText(RUNNING_TIMER).waitFor();
  expect(caller.hasEnded).toBe(false);
  // Only the end of the call lets the busy window go to the login page.
  caller.hangUp();
  await atLogin(busy);
});

test('a sign-out asks before it takes an unsaved note from another window', async () => {
  await start();
  const call = addCall(app.service, {});
  await goTo(busy, CALLER_THREAD);
  await openDetail(busy, call);
  const note = busy.locator('[data-slide-over=open] [contenteditable=true]').first();
  await note.pressSequentially('Slate');
  await signOut(idle);
  await answer('Cancel');
  expect(await note.innerText()).toBe('Slate');
  await signOut(idle);
  await answer('Log out');
  await Promise.all([idle, busy].map(atLogin));
});

test('a half-typed contact outlasts its login, also when it is saved after that', async () => {
  await start();
  await goTo(busy, 'contacts');
  await busy.getByRole('button', { name: 'Create contact' }).click();
  const lastName = busy.getByLabel('Last Name');
  await lastName.fill('Sommer');
  const save = () => busy.getByRole('button', { name: 'Save' }).click();
  app.service.login.endSessions('lena-brandt');
  await busy.getByText('Session expired.').waitFor();
  await save();
  // The form goes and comes back. Without this first wait, the second would be content with the
  // old field, and the value would be read too early.
  await lastName.waitFor({ state: 'detached' });
  await lastName.waitFor();
  expect(await lastName.inputValue()).toBe('Sommer');

  await idle.getByRole('button', { name: 'Login' }).click();
  await signInAs(idle, 'Lena Brandt');
  // The busy window recovers through the sign-in of the other one; nothing is pressed in it.
  await busy.getByText('Session expired.').waitFor({ state: 'detached' });
  await save();
  await busy.getByRole('heading', { name: 'Contact details' }).waitFor();
});

test('a login that expires takes no question away that somebody is typing', async () => {
  await start({ user: EMILY });
  await goTo(busy, 'dialogs/settings/ai-features/hasSmartAnswers/detail/complaint');
  const question = busy.getByRole('dialog').getByRole('textbox').last();
  await question.fill('Which');
  app.service.login.endSessions('emily-carter');
  // These 37 characters at 150 ms each take about five and a half seconds, so the login expires
  // while they are being typed.
  await question.pressSequentially(' order number does the customer have?', { delay: 150 });
  await busy.getByText('Session expired.').waitFor();
  expect(await question.inputValue()).toBe('Which order number does the customer have?');
});

test('a sign-out that the login server is slow to confirm is no expired login', async () => {
  await start();
  // Holds the answer back until `confirm` is called, which stretches the time between the sign-out
  // and its confirmation.
  const confirm = app.service.requests.hold('POST /login/token/revocation');
  // By then the service refuses the login.
  const hasEnded = idle.waitForRequest('**/login/token/revocation');
  await signOut(idle);
  await hasEnded;
  // Followed only from here, so that token answers from before the sign-out don't count.
  const answers = followTokenAnswers(app.service);
  await goTo(busy, 'contacts');
  await expect.poll(() => answers.count).toBeGreaterThan(0);
  // As long as an expired login would last.
  await busy.waitForTimeout(1500);
  confirm();
  await Promise.all([idle, busy].map(atLogin));
  for (const window of [idle, busy]) expect(await window.getByText('Session expired.').count()).toBe(0);
});

test('windows that renew their login at once use its refresh token only once', async () => {
  await start();
  const { service } = app;
  // Counts the push connections that listen to the hotline's channel; two of them mean that both
  // windows are connected.
  const countListeners = () =>
    service.push.members().filter(({ channels }) => channels.includes('private-service-hotline')).length;
  await expect.poll(countListeners).toBe(2);
  const answers = followTokenAnswers(service);
  const readEnd = (window: Page) =>
    window.evaluate<number>(() => JSON.parse(localStorage.getItem('loginTokens')!).expiresAt);
  await idle.evaluate(() => {
    const tokens = JSON.parse(localStorage.getItem('loginTokens')!);
    localStorage.setItem('loginTokens', JSON.stringify({ ...tokens, expiresAt: 0 }));
  });
  // The busy window has to see the expired entry before the connections drop, or it would come
  // back with a login that still looks valid.
  await expect.poll(() => readEnd(busy)).toBe(0);
  // Both windows lose their connection at the same moment and return with the same expired login,
  // so both want to renew it.
  service.push.dropConnections();
  await expect.poll(() => readEnd(busy)).toBeGreaterThan(0);
  await expect.poll(countListeners).toBe(2);
  // Counted last, after both windows are connected again: until then a second renewal could still
  // be on its way.
  expect(answers.count).toBe(1);
});

test('whoever signs in after an expired login starts anew in each window', async () => {
  await start();
  // Both windows leave the channels first, so that finding them there at the end means a new
  // start.
  for (const window of [idle, busy]) await goTo(window, 'contacts');
  app.service.login.endSessions('lena-brandt');
  for (const window of [idle, busy]) await window.getByText('Session expired.').waitFor();
  // With the cookies gone, nothing kept in them leads back to the old login, and somebody else can
  // sign in.
  await app.context.clearCookies();
  await signInAs(idle, 'Mats Olsen');
  for (const window of [idle, busy]) await window.waitForURL(/#\/main\/channels/);
});

test('a slow call log waits for its own user, and never goes out as the next one', async () => {
  const { agent, ...started } = await startAgent(zel);
  // The parentheses are needed, as a statement that begins with a brace would be read as a block.
  ({ app } = started);
  const call = await agent.takeCall();
  await agent.openLog(call);
  await agent.page.keyboard.type('Slate');
  const other = await app.context.newPage();
  await other.goto(app.service.url);
  await seeInbox(other);
  // The app gives an edit up after 20 seconds, so all that takes its time comes before.
  const release = app.service.requests.hold(DRAFT_EDITS);
  call.caller.hangUp();
  await agent.pushButton.click();
  await signOut(other);
  await other.getByRole('dialog').getByRole('button', { name: 'Log out' }).click();
  await atLogin(other);
  await signInAs(other, EMILY);
  // The held edit gets its answer only when another user is signed in, the moment at which it
  // could go out under the wrong name.
  release();
  await agent.page.getByRole('button', { name: 'Emily Carter, account menu' }).waitFor();
  await signOut(other);
  await atLogin(other);
  await signInAs(other, LENA);
  // The array has to match in length too, so the note was logged exactly once, after its own user
  // had returned.
  await expect.poll(() => agent.entriesOf(call)).toMatchObject([{ note: '<p>Slate</p>' }]);
});

test('ringing and theme change in all windows at once', async () => {
  await start();
  const open = (window: Page, page: string) => goTo(window, `dialogs/settings/${page}`);
  const mute = (window: Page) => window.getByRole('switch', { name: 'Mute ringtone', exact: true });
  await Promise.all([idle, busy].map((window) => open(window, 'audio')));
  await mute(idle).click();
  await expect.poll(() => mute(busy).isChecked()).toBe(true);
  await open(idle, 'preferences');
  await idle.getByRole('radio', { name: 'Dark', exact: true }).click();
  // Only the idle window was clicked; the busy one has to follow by itself.
  await expect.poll(() => busy.evaluate('getComputedStyle(document.body).colorScheme')).toBe('dark');
});
