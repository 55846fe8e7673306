/*
 * Checks that the microphone is asked for, and is running before a call sets up its connection,
 * under different states of the browser's permission. The first test starts the app without
 * permissions and keeps it in `app`; the others open further profiles in the same browser against
 * the same service, so they can't run without it. Scripts put into the page replace browser
 * methods, either to observe the order of events or to play a permission prompt that is still
 * open.
 */
import type { Page } from 'playwright-core';
import { afterAll, expect, test } from 'vitest';
import { cardOf, RUNNING_TIMER, zel } from './calls/pbxs';
import { openProfile, type RunningApp, signInAs, startApp } from './harness';

let app: RunningApp;
afterAll(() => app.close());

async function dial(page: Page) {
  await page.locator('#titlebar').getByRole('button', { name: 'Start call' }).click();
  await page.getByRole('combobox', { name: 'Search or start call' }).fill('600');
  // Asking for an enabled option makes the click wait until the number can be dialled.
  await page.getByRole('option', { name: 'Dial 600', disabled: false }).click();
}

/** Before the microphone runs, browsers may leave out the addresses that the call needs. */
async function callsWithMicrophoneFirst(page: Page): Promise<boolean> {
  // The patch goes in before dialling. Its promise is wrapped in an object because a bare one
  // would be awaited by `evaluateHandle` itself; this way the handle is there as soon as the patch
  // is.
  const gatheringBegins = page.evaluateHandle(() => {
    const { prototype } = RTCPeerConnection;
    const begin = prototype.setLocalDescription;
    const hasMicrophone = new Promise<boolean>((resolve) => {
      prototype.setLocalDescription = function (...description: unknown[]) {
        // Setting the local description starts the gathering of addresses, so the senders are
        // looked at just before the real method runs. Later calls change nothing, since a promise
        // resolves once.
        resolve(this.getSenders().some(({ track }) => track));
        return Reflect.apply(begin, this, description);
      };
    });
    return { hasMicrophone };
  });
  await dial(page);
  return (await gatheringBegins).evaluate(({ hasMicrophone }) => hasMicrophone);
}

test('who has granted nothing is asked for the microphone, again when a call needs it, and can then call', async () => {
  app = await startApp({ hasPermissions: false });
  const { page, service } = app;
  const notice = page.getByRole('status').filter({ hasText: 'permission to use your microphone' });
  // The first notice is closed unanswered, so the one that is clicked further down must have come
  // with the call.
  await notice.getByRole('button', { name: 'Close notification' }).click();
  await notice.waitFor({ state: 'detached' });
  await expect.poll(() => zel.isReady(service)).toBe(true);

  // This call is only there to bring the notice back; it is cancelled without having been
  // accepted.
  const missed = await zel.ring(service);
  await notice.getByRole('button', { name: 'Grant approval' }).click();
  await notice.waitFor({ state: 'detached' });
  missed.hangUp('cancelled');
  // The notice goes at the click; the browser's answer and its devices come later.
  await page.getByRole('button', { name: 'Select Microphone' }).click();
  // Browsers withhold device names until access is granted, so a named input shows that the answer
  // has arrived.
  await page.getByRole('menuitemradio', { name: /Input 1/ }).waitFor();
  await page.keyboard.press('Escape');

  expect(await callsWithMicrophoneFirst(page)).toBe(true);
  // Sound at the far end shows that the microphone's track really carries audio, not just that it
  // was attached.
  await expect.poll(() => service.zelPbx.partnersOf('w101')[0]?.hears.level).toBeGreaterThan(0.01);
  expect(await page.getByText('No microphone is connected').count()).toBe(0);
});

test('Firefox, which calls a permission for once granted, gets its microphone first, too', async () => {
  // Only the user agent says Firefox; the browser is the one that the first test launched.
  const userAgent = 'Mozilla/5.0 (X11; Linux x86_64; rv:153.0) Gecko/20100101 Firefox/153.0';
  const context = await openProfile(app.browser, { userAgent, locale: 'en-GB', permissions: ['microphone'] });
  const page = await context.newPage();
  await page.goto(app.service.url);
  await signInAs(page, 'Mats Olsen');
  await expect.poll(() => app.service.zelPbx.isRegistered('w102')).toBe(true);
  expect(await callsWithMicrophoneFirst(page)).toBe(true);
});

/** Firefox, after "Allow" for once and a reload: the permission counts as granted, and yet it asks again. */
const askAgain = () => {
  const { enumerateDevices, getUserMedia } = MediaDevices.prototype;
  let isAllowed = false;
  let allow = () => {};
  const answered = new Promise<void>((resolve) => {
    allow = resolve;
  });
  // Until the answer, devices are listed without their labels, as for a page that may not use them
  // yet.
  MediaDevices.prototype.enumerateDevices = async function () {
    const devices = await enumerateDevices.call(this);
    return isAllowed ? devices : devices.map(({ kind }) => ({ kind, deviceId: '' }) as MediaDeviceInfo);
  };
  // Requests made before the answer wait here. They then go to the real method, which the
  // profile's permission lets through.
  MediaDevices.prototype.getUserMedia = async function (constraints) {
    await answered;
    isAllowed = true;
    return getUserMedia.call(this, constraints);
  };
  // Puts the answer within reach of the test, which calls it by name from outside.
  Object.assign(window, { allow });
};

test('whoever dials while the browser still asks for the microphone is told so, and can call after the answer', async () => {
  const context = await openProfile(app.browser, { locale: 'en-GB', permissions: ['microphone'] });
  // Has to be registered before the page is opened, so that the app finds the replaced methods
  // from its first script on.
  await context.addInitScript(askAgain);
  const page = await context.newPage();
  await page.goto(app.service.url);
  await signInAs(page, 'Mats Olsen');
  await dial(page);
  const notice = page.getByRole('status').filter({ hasText: 'permission to use your microphone' });
  await notice.waitFor();
  await page.evaluate('allow()');
  await notice.waitFor({ state: 'detached' });
  // Dials anew: the timer is expected from an attempt made after the answer.
  await dial(page);
  await cardOf(page).getByText(RUNNING_TIMER).first().waitFor();
});
