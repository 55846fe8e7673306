/*
 * Puts an answered call through events that make the page redraw, navigate or lose a login, and
 * checks that the caller still hears sound. `EVENTS` maps the name of a test to what happens, and
 * each PBX goes through all of them in one app that is started once. Order therefore matters: an
 * event has to leave the app usable for the next one, as only the calls are cleared away between
 * the tests.
 */
import { afterAll, afterEach, beforeAll, describe, expect, test, vi } from 'vitest';
import { cardOf, classic, RUNNING_TIMER, seeInbox, zel } from './calls/pbxs';
import { type RunningApp, signInAs, startApp } from './harness';
import { expectSound } from './sipCalls/expectSound';

let app: RunningApp;
let userId: string;

const card = () => cardOf(app.page);
/**
 * Changes only the hash, so the page isn't loaded anew and the navigation alone can't end the
 * call.
 */
const goTo = (hash: string) => app.page.evaluate((path) => location.assign(`#${path}`), hash);

const getUser = () => app.service.documents.get(`users/${userId}`) as { plan: string; masterSipId: string };
const change = (path: string, fields: Record<string, unknown>) => app.service.documents.update(path, fields);

const CLOUD_SIGN_IN = 'POST /gateway/auth/firebase-token';

/** What happens around a call, on a page that has the call. */
const EVENTS: Record<string, () => Promise<unknown>> = {
  'another window chooses another language': async () => {
    const other = await app.context.newPage();
    await other.goto(app.service.url);
    await other.evaluate(() => localStorage.setItem('language', 'DE'));
    await other.close();
    // A change of the user's document draws everything anew.
    change(`users/${userId}`, { sortContactsBy: 'LAST_NAME' });
  },
  "the user's plan can't be read": async () => {
    change(`Plans/${getUser().plan}`, { quotas: [{ grant: 'CALL_BOOSTS', limit: null }] });
  },
  "the account's flags can't be read": async () => {
    change(`AccountFeatureFlags/${getUser().masterSipId}`, { hasZelPbx: 'maybe' });
  },
  'the cloud ends its part of the login and refuses to renew it': async () => {
    const { cloudAuth, requests } = app.service;
    const recover = requests.refuse(CLOUD_SIGN_IN, 503);
    // Both ways are closed at once: the gateway answers 503 and the renewal is refused. Both must
    // be opened again for the tests that follow.
    cloudAuth.refusesRenewal = true;
    await expect.poll(() => requests.received(CLOUD_SIGN_IN).length).toBeGreaterThan(1);
    cloudAuth.refusesRenewal = false;
    recover();
  },
  'the user goes back to the setup': async () => {
    await goTo('/setup/integrations');
    await app.page.waitForURL(/#\/main/);
  },
  'the address leads nowhere': async () => {
    await goTo('/desktop-login');
    await app.page.waitForURL(/#\/main/);
  },
  'the user stays after a reload by mistake': async () => {
    const question = app.page.waitForEvent('dialog');
    // The timer puts the reload off until `evaluate` has returned, which would else be held up by
    // the question that the next line answers.
    await app.page.evaluate(() => void setTimeout(() => location.reload()));
    await (await question).dismiss();
  },
  // The last one, since the sign-in ends with the call.
  'the login ends on the server': async () => {
    app.service.login.endSessions(userId);
    await app.page.getByText('Session expired.').waitFor();
  },
};

describe.each([
  ['zel', zel],
  ['classic', classic],
])('on the %s PBX a call goes on, with audio, when', (_kind, pbx) => {
  beforeAll(async () => {
    userId = pbx.uid;
    // Started without signing in, because the shorter token life has to be set before the first
    // token is given out.
    app = await startApp({ signIn: false });
    // The cloud's SDK renews a token five minutes before its end, so here every four seconds.
    app.service.cloudAuth.tokenSeconds = 304;
    await signInAs(app.page, pbx.user);
    await vi.waitUntil(() => pbx.isReady(app.service), { timeout: 60_000 });
    await seeInbox(app.page);
  });
  afterEach(async () => {
    // Spread into a new array first, so a call that leaves its list on hanging up can't disturb
    // the loop.
    for (const call of [...app.service.zelPbx.calls, ...app.service.classicPbx.calls]) call.hangUp();
    await card().waitFor({ state: 'detached' });
  });
  afterAll(() => app.close());

  test.each(Object.entries(EVENTS))('%s', async (_name, happen) => {
    const caller = await pbx.ring(app.service);
    await card().getByRole('button', { name: 'Accept', exact: true }).click();
    await card().getByText(RUNNING_TIMER).first().waitFor();
    await happen();
    // As long as it takes to hang up for whatever has been taken away.
    await new Promise((resolve) => setTimeout(resolve, 1500));
    await expectSound(() => caller.hears.level);
    await card().getByRole('button', { name: 'Hangup call' }).waitFor();
    expect(caller.hasEnded).toBe(false);
  });
});
