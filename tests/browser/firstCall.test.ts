/*
 * Follows a new user through one long scenario against the built app: login, microphone
 * permission, audio setup, a call, a transfer that becomes a conference, and the hangup. Each step
 * relies on the state that the one before has left, so their order can't be changed. What the user
 * sees is read from the call card, what the user hears from the audio element that catchCallAudio
 * keeps on the window, and the state of the phone line from the service.
 */
import type { Page } from 'playwright-core';
import { afterEach, expect, test } from 'vitest';
import { cardOf } from './calls/pbxs';
import { watchCard } from './calls/watchCard';
import { LENA, type RunningApp, signInAs, startApp } from './harness';
import { setPermissions } from './settings/setPermissions';
import { measureSound } from './sipCalls/measureSound';

let app: RunningApp;
afterEach(() => app.close());

const card = () => cardOf(app.page);
const see = (text: string | RegExp) => card().getByText(text).first().waitFor();
const press = (name: string) => card().getByRole('button', { name, exact: true }).click();

/** Keeps hold of the element that plays the call, which is no part of the page. */
const catchCallAudio = () => {
  // The native method is kept before it is replaced, because the replacement still has to start
  // the sound with it.
  const { play } = HTMLMediaElement.prototype;
  HTMLMediaElement.prototype.play = function () {
    // Elements that play a file have no srcObject and are passed over. If several streams are
    // played, the last one is kept.
    if (this.srcObject) Object.assign(window, { callAudio: this });
    return play.call(this);
  };
};
const hearsSomebody = async (page: Page) => {
  // Looked up afresh for each measurement, since a later stream may have replaced the element.
  const element = await page.evaluateHandle('window.callAudio ?? null');
  const { level } = await page.evaluate(measureSound, element as never);
  return level > 0.01;
};

test('from the login to a call with a colleague, with a third party, and its end', async () => {
  app = await startApp({ signIn: false, hasPermissions: false, storage: { audioSetupCompleted: '' } });
  const { page, service } = app;
  // The login screen is already loaded here, so the script takes effect in the documents that the
  // sign-in loads afterwards.
  await page.addInitScript(catchCallAudio);
  // However late the remote configuration comes, the transfer is of the kind that the last run knew.
  await page.route(/firebase:fetch/, () => {});
  await signInAs(page, LENA);
  await page.getByRole('button', { name: /^Microphone/ }).click();
  await setPermissions(app, 'granted');
  await page.getByRole('button', { name: 'Next' }).click();
  await page.getByRole('button', { name: 'Save Preferences' }).click();
  // The registration follows the setup in its own time, and a call needs the line, hence the
  // polling before going on.
  await expect.poll(() => service.zelPbx.isRegistered('w101')).toBe(true);
  const expectShown = await watchCard(page);

  await page.getByRole('button', { name: 'Start call' }).first().waitFor();
  await page.keyboard.press('Control+Alt+k');
  await page.keyboard.type('mats');
  await page.getByRole('option', { name: /Mats Olsen/, disabled: false }).waitFor();
  await page.keyboard.press('Enter');
  await see('Mats Olsen');
  await expect.poll(() => hearsSomebody(page)).toBe(true);
  // The call has opened its thread, which lies in the personal channel.
  await page.waitForURL(/inbox\/contact/);
  await expect.poll(() => page.locator('[aria-current="page"]').textContent()).toMatch(/^Personal Channel/);

  await press('Transfer');
  await page.getByRole('combobox').fill('040 1234567');
  await page.getByRole('option', { name: /1234567/ }).waitFor();
  await page.keyboard.press('Enter');
  // Index 1 is the second partner. Until there is one, the expression is undefined and the poll
  // goes on.
  await expect.poll(() => service.zelPbx.partnersOf('w101')[1]?.isAnswered).toBe(true);
  await press('Swap: Mats Olsen, Hold');
  await press('Conference');
  await see(/^Conference: Mats Olsen, 040 1234567$/);
  await expect.poll(() => hearsSomebody(page)).toBe(true);

  await press('Hangup call');
  await expectShown('Participants were transferred');
  await card().waitFor({ state: 'detached' });
});
