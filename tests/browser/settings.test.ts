/*
 * Works through the settings dialog in a real browser, once as a user of the zel PBX and once as a
 * user of the classic one. Each group starts one app and shares it among its tests, so settings,
 * recorded keys and phone states carry over from one test to the next, and their order matters.
 * Scripts put into the page beforehand let the tests ask which sounds are audible, which
 * microphones are open and what a headset does. The outcome is checked there as well as in the
 * service's documents, requests and calls.
 */
import axe, { type AxeResults } from 'axe-core';
import { afterAll, beforeAll, describe, expect, test } from 'vitest';
import { cardOf } from './calls/pbxs';
import { EMILY, LENA, type RunningApp, signInAs, startApp } from './harness';
import { plugInHeadset } from './settings/plugInHeadset';
import { audibleSounds, meterMoves, openMicrophones, watchMedia } from './settings/watchMedia';

/**
 * Set anew by each group before its tests. The helpers below are functions so that they use the
 * app of the moment.
 */
let app: RunningApp;

const dialog = () => app.page.locator('#settings-dialog');
const entry = (name: string) => dialog().getByRole('link', { name, exact: true });
const toggle = (name: string | RegExp) => dialog().getByRole('switch', { name, exact: true });
/**
 * Searches the whole page, unlike the entries and switches above, because questions and the call
 * card lie outside the dialog.
 */
const button = (name: string | RegExp) => app.page.getByRole('button', { name, exact: true });
const see = (text: string | RegExp) => app.page.getByText(text).first().waitFor();

/**
 * Registers its hooks in the group that calls it, so the app lives exactly as long as that group.
 */
function signInFirst(user: string) {
  beforeAll(async () => {
    // Signing in waits until the scripts are added, since an init script only reaches documents
    // that are loaded after it.
    app = await startApp({ signIn: false });
    await app.context.addInitScript(watchMedia);
    await app.context.addInitScript(plugInHeadset);
    await signInAs(app.page, user);
    // The start goes on from route to route, and would lead away from one that a test has chosen.
    await app.page.goto('about:blank');
  });
  afterAll(() => app.close());
}

/** As a link from outside would. */
async function open(subPath: string) {
  // On a page that already runs the app only the hash changes, so the app isn't reloaded and a
  // running call goes on. After about:blank it is a full start.
  await app.page.goto(`${app.service.url}/#/main/contacts/dialogs/settings/${subPath}`);
  await dialog().waitFor();
}

async function close() {
  await dialog().getByRole('button', { name: 'Close', exact: true }).click();
  await dialog().waitFor({ state: 'detached' });
}

/**
 * The list of options is looked for in the whole page, not in the dialog. A select given as /./
 * stands for one with any name, which does where a screen has a single one.
 */
async function choose(select: string | RegExp, option: string | RegExp) {
  await dialog().getByRole('combobox', { name: select }).click();
  await app.page.getByRole('option', { name: option, exact: true }).first().click();
}

/** A screen takes its keys a moment after it shows. */
async function press(keys: string) {
  // The limit of five seconds lets the keys through even if the page never becomes idle.
  await app.page.evaluate(
    'new Promise((resolve) => requestIdleCallback(() => resolve(), { timeout: 5000 }))',
  );
  await app.page.keyboard.press(keys);
}

const recorder = () => app.page.getByRole('dialog', { name: 'Edit shortcut' });

/**
 * Leaves the recorder open after the keys, for combinations that it is expected to turn down.
 */
async function tryShortcut(row: string, keys: string) {
  await dialog().getByRole('listitem').filter({ hasText: row }).getByRole('button').first().click();
  await recorder().waitFor();
  await app.page.keyboard.press(keys);
}

/**
 * For keys that are accepted: the recorder then closes by itself, and its end shows that they were
 * taken.
 */
async function recordShortcut(row: string, keys: string) {
  await tryShortcut(row, keys);
  await recorder().waitFor({ state: 'detached' });
}

/**
 * The wait for the load starts together with the click, as a reload that came first would be
 * missed. The label can be given because it changes with the language.
 */
const confirmRestart = (label: string | RegExp = 'Save & restart') =>
  Promise.all([app.page.waitForEvent('load'), button(label).click()]);

const click2Dial = (phoneNumber: string) =>
  app.page.evaluate((payload) => postMessage({ type: 'click2Dial', payload }), { phoneNumber });

describe('on the zel PBX', () => {
  signInFirst(LENA);

  async function ring() {
    // The PBX can only ring an app that is registered, and after a restart that takes a moment.
    await expect.poll(() => app.service.zelPbx.isRegistered('w101')).toBe(true);
    const caller = await app.service.zelPbx.ring({ to: 'w101', from: '+4940555123', channelId: 'beratung' });
    await button(/^Accept/).waitFor();
    return caller;
  }
  /** Taking a call leads to the caller's history, which would close a dialog opened before that. */
  async function answer() {
    await button(/^Accept/).click();
    // First the address, then the caller's number on the page: only when both are there has the
    // navigation settled, and a dialog opened now will stay.
    await app.page.waitForURL(/\/inbox\//);
    await app.page
      .getByRole('main')
      .getByText(/555123/)
      .first()
      .waitFor();
  }
  const callButton = (name: string) => cardOf(app.page).getByRole('button', { name, exact: true });
  // Matches a time such as 00:07. Tests wait for it as the sign that the call is running, not
  // merely accepted.
  const callTimer = () =>
    cardOf(app.page)
      .getByText(/\d\d:\d\d/)
      .first();
  const callLog = () => app.page.getByRole('heading', { name: /^(Call Details|Active Call)/ }).first();
  // Undefined as soon as she has no part in a call, which is how tests see that one was declined,
  // ended or handed over.
  const ownLeg = () => app.service.zelPbx.findLeg(({ user }) => user === 'w101');
  async function hangUp() {
    // Also works after the call has ended by other means; then it only waits until the card has
    // left the screen.
    ownLeg()?.call.hangUp();
    await cardOf(app.page).waitFor({ state: 'detached' });
  }
  // Keeps what the browser has stored but starts the app afresh. The old registration has to lapse
  // first, or the second check would pass on it before the new page is ready.
  async function restart() {
    await app.page.goto('about:blank');
    await expect.poll(() => app.service.zelPbx.isRegistered('w101')).toBe(false);
    await app.page.goto(`${app.service.url}/#/main/contacts`);
    await expect.poll(() => app.service.zelPbx.isRegistered('w101')).toBe(true);
  }

  test('the dialog leads from page to page by keyboard, remembers where each was, and reads well', async () => {
    const { page } = app;
    const scrollArea = dialog().locator('[data-settings-dialog] > div');
    await open('phone');
    // A page for phones doesn't exist for her, so the address leads on to another one, and the
    // menu has no such entry.
    await page.waitForURL(/settings\/integrations$/);
    expect(await entry('Phones').count()).toBe(0);

    const crm = dialog().getByRole('button', { name: /^HubSpot.*connected/ });
    await crm.press('Enter');
    await dialog().getByRole('button', { name: 'Back' }).click();
    // Going back puts the focus on the entry that was opened, so that a keyboard user doesn't
    // start again at the top.
    await crm.and(page.locator(':focus')).waitFor();

    await entry('Preferences').press('Enter');
    // Opening a page by keyboard moves the focus into it, here to the chosen radio button, the one
    // of its group that Tab can reach.
    await dialog().locator('[role=radio][aria-checked=true][tabindex="0"]:focus').first().waitFor();
    // The entry before Labs is Shortcuts. Enter opens it, and the focus goes to its first control.
    await entry('Labs').press('Shift+Tab');
    await page.keyboard.press('Enter');
    await expect
      .poll(() => page.evaluate('document.activeElement.textContent'))
      .toBe('View keyboard shortcut help');
    // The browser reports scrolling later than it is set. The extra timeout lets the app's own
    // listeners for the same event run before the test goes on.
    await scrollArea.evaluate((area) => {
      area.scrollTop = 400;
      return new Promise((resolve) => area.addEventListener('scroll', () => setTimeout(resolve)));
    });

    // Defines axe in the page. It stays available while only the hash changes and would be gone
    // after a reload.
    await page.evaluate(axe.source);
    // Shortcuts comes last: it has to be back at 400 after four other pages that each began at 0.
    for (const name of ['Audio', 'Advanced', 'Profile', 'Preferences', 'Shortcuts']) {
      await entry(name).click();
      await dialog().getByRole('heading', { level: 2, name }).first().waitFor();
      await expect
        .poll(() => scrollArea.evaluate(({ scrollTop }) => scrollTop))
        .toBe(name === 'Shortcuts' ? 400 : 0);
      // The audio devices may still be on their way.
      await expect
        .poll(async () => {
          const { violations } = (await page.evaluate("axe.run('#settings-dialog')")) as AxeResults;
          // Turned into a flat list of rule and element, so that a failure names the place in the
          // markup.
          return violations.flatMap(({ id, nodes }) => nodes.map(({ html }) => `${id}: ${html}`));
        })
        .toEqual([]);
    }
    // As an accepted call changes the screen below.
    await page.goto(`${app.service.url}/#/main/channels/private/dialogs/settings/shortcuts`);
    // The address below the dialog is led on to an inbox, while the dialog stays open and keeps
    // its scroll position.
    await page.waitForURL(/\/inbox\/.*dialogs\/settings\/shortcuts$/);
    expect(await scrollArea.evaluate(({ scrollTop }) => scrollTop)).toBe(400);
    // Nothing had the focus before the dialog then.
    await page.reload();
    await dialog().locator(':focus').waitFor();
    await page.keyboard.press('Escape');
    await page.waitForURL(({ hash }) => !hash.includes('dialogs'));
    // With no earlier element to return to, the focus goes to the main content instead of getting
    // lost.
    await page.locator('#main-content:focus').waitFor();

    await open('profile');
    await expect.poll(() => page.evaluate('document.activeElement.ariaLabel')).toBe('Profile');
  });

  test('ringtone, second device and noise switches outlast a restart; devices change in a running call', async () => {
    const { page } = app;
    await open('audio');
    // The meter moving proves that the microphone is open, which makes the later check for none
    // open meaningful.
    await meterMoves(page);
    await choose('Ringtone', 'Organic');
    await toggle('Ringtone: activate an additional device').click();
    await choose('Additional audio device', 'Fake Audio Output 2');
    await toggle('Echo cancellation').click();
    await button('Play Audio on additional device').last().click();
    // The exact list shows that the trial sound comes from the second device alone.
    await expect.poll(() => audibleSounds(page)).toEqual(['organic.mp3 on Fake Audio Output 2']);
    await close();
    // Closing the dialog has to stop the trial sound and let go of the microphone that fed the
    // meter.
    await expect.poll(async () => [await openMicrophones(page), await audibleSounds(page)]).toEqual([[], []]);

    await restart();
    await ring();
    // A real ring, unlike the trial, sounds on both devices, and with the ringtone chosen before
    // the restart.
    await expect
      .poll(() => audibleSounds(page))
      .toEqual(['organic.mp3 on Fake Audio Output 2', 'organic.mp3 on Fake Default Audio Output']);
    await answer();
    // Taking the call silences both ringtones and leaves the voice, which goes to the default
    // device alone.
    await expect.poll(() => audibleSounds(page)).toEqual(['voice on Fake Default Audio Output']);

    await open('audio');
    await choose('Microphone', 'Fake Audio Input 1');
    await choose('Speaker', 'Fake Audio Output 1');
    await toggle('Mute ringtone').click();
    await close();
    // The voice moves to the new speaker within the running call; the one entry shows that it has
    // left the old one.
    await expect.poll(() => audibleSounds(page)).toEqual(['voice on Fake Audio Output 1']);
    // Echo cancellation was switched off before the restart, and the microphone opened in mid-call
    // still follows that. Noise suppression was left alone and stays on.
    await expect
      .poll(() => openMicrophones(page))
      .toMatchObject([{ name: 'Fake Audio Input 1', echoCancellation: false, noiseSuppression: true }]);
    await hangUp();

    await ring();
    // Joined to one text, so that a ringtone on either device is found. The ring has already shown
    // its button by then.
    expect((await audibleSounds(page)).join()).not.toContain('organic');
    await hangUp();
  });

  test('with noise cancellation a call sends the cleaned sound of whichever microphone, and leaves none open', async () => {
    const { page } = app;
    // For each sender of the newest connection: whether its track comes straight from a
    // microphone, and whether it is enabled. [false, true] means that processed sound is sent and
    // isn't muted.
    const sent = () =>
      page.evaluate(() =>
        peerConnections
          .at(-1)
          ?.getSenders()
          .map(({ track }) => track && [microphoneTracks.includes(track), track.enabled]),
      );
    // The energy adds up only while there is sound, so a value above 0 proves that the processed
    // track isn't silent.
    const sentEnergy = () =>
      page.evaluate(async () => {
        const stats = [...((await peerConnections.at(-1)?.getStats())?.values() ?? [])];
        return stats.find(({ type }) => type === 'media-source')?.totalAudioEnergy;
      });
    await open('audio');
    await toggle('Noise cancellation').click();
    await close();
    await ring();
    await answer();
    await expect.poll(sent).toEqual([[false, true]]);
    await expect.poll(sentEnergy).toBeGreaterThan(0);

    await open('audio');
    await choose('Microphone', 'Fake Audio Input 2');
    // The switch is turned back during the call. What is sent remains a processed track, now fed
    // by the newly chosen microphone, and the previous one has been closed.
    await toggle('Noise cancellation').click();
    await close();
    await expect.poll(() => openMicrophones(page)).toMatchObject([{ name: 'Fake Audio Input 2' }]);
    await expect.poll(sent).toEqual([[false, true]]);
    await hangUp();
    // The processing holds a microphone of its own accord, so the end of the call has to release
    // that too.
    await expect.poll(() => openMicrophones(page)).toEqual([]);
  });

  test('recorded keys decline, record and transfer a call, and reach the contacts', async () => {
    const { page } = app;
    await open('shortcuts');
    // Whoever presses the field twice hasn't chosen that key.
    await tryShortcut('Decline call', 'Enter');
    // Enter was not taken and the recorder is still open, so x becomes the key for declining.
    await page.keyboard.press('x');
    await recorder().waitFor({ state: 'detached' });
    await recordShortcut('Start/stop recording', 'Control+Alt+r');
    await recordShortcut('Transfer a call', 'Control+Alt+t');
    await recordShortcut('Add phone number', 'Control+Alt+p');
    await recordShortcut('Edit contact', 'Control+Alt+o');
    await close();

    await ring();
    await press('x');
    // The key has worked once her leg is gone at the PBX; the line after it waits for the card to
    // go as well.
    await expect.poll(ownLeg).toBeUndefined();
    await hangUp();

    await ring();
    await answer();
    await callTimer().waitFor();
    await press('Control+Alt+r');
    // The key only opens a question. The recording starts at the PBX after it is confirmed.
    await button('Start recording').click();
    await expect.poll(() => ownLeg()?.leg.recordings.size).toBe(1);

    await callButton('Transfer').click();
    await page.locator('#omnibar-input').fill('600');
    await page.getByRole('option', { name: '600' }).first().waitFor();
    await page.keyboard.press('Enter');
    // The transfer can be completed by key only when the second person has answered, which is read
    // from the PBX.
    await expect.poll(() => ownLeg()?.call.transfer?.legs.TARGET.isAnswered).toBe(true);
    // A trial click checks that the button could be clicked but doesn't do it: the app itself must
    // know of the answer before the key is pressed.
    await callButton('Conference').click({ trial: true });
    await press('Control+Alt+t');
    // A completed transfer takes her out of the call, while the other two may still be connected.
    // The next line ends or awaits the rest.
    await expect.poll(ownLeg).toBeUndefined();
    await hangUp();

    await press('Control+Alt+p');
    await page.waitForURL(/add-to-contact/);

    await restart();
    await page
      .getByRole('list', { name: 'Contacts' })
      .getByRole('button', { name: /Georg Winkler/ })
      .first()
      .press('Enter');
    await page.locator('[data-detail-page-layout]').waitFor();
    await press('Control+Alt+o');
    await page.getByRole('textbox', { name: 'First Name' }).waitFor();
    // Leaves the open form, so that the next test starts from the list of contacts.
    await restart();
  });

  test('recorded keys take and end a call, and the call’s screens open as switched', async () => {
    const { page } = app;
    await open('shortcuts');
    // These keys already belong to the omnibar. The recorder names the conflict and stays open, so
    // it has to be left with Escape.
    await tryShortcut('End call', 'Control+Alt+k');
    await see('Open omnibar uses this combination.');
    await page.keyboard.press('Escape');
    await recorder().waitFor({ state: 'detached' });
    await recordShortcut('End call', 'Control+Shift+Semicolon');
    await recordShortcut('Accept call', 'Shift+j');
    await entry('Advanced').click();
    // Turns the two screens of an accepted call round: the contact is no longer opened and the
    // call log is, as the checks after the call is taken show.
    await toggle('Open contact dialog').first().click();
    await toggle('Open the call log').first().click();

    await restart();
    await ring();
    // Recorded together with Shift, the key takes the call without it too.
    await press('j');
    await callLog().waitFor();
    await callTimer().waitFor();
    // The address is still the list of contacts: the call log opened without leading away from it.
    expect(page.url()).toMatch(/#\/main\/contacts$/);
    // Whoever writes the note keeps the keys.
    await page.locator('[contenteditable]:focus').waitFor();
    // A click on the heading takes the focus out of the note, after which the keys count as a
    // shortcut again.
    await callLog().click();
    await press('Control+Shift+Semicolon');
    await expect.poll(() => ownLeg() === undefined).toBe(true);
    await hangUp();
  });

  test('a headset paired here takes a call after a restart, and is let go when its keys are switched off', async () => {
    const { page } = app;
    await open('audio');
    await button('Pair HID device').click();
    // Waits until the paired headset is named in the select; a restart before that could lose the
    // pairing.
    await dialog().getByRole('combobox', { name: 'HID device' }).getByText('Headset Duo').waitFor();

    await restart();
    await ring();
    // The restart gave the page a new headset object, so a light that goes on shows that the app
    // found and opened it again unasked.
    await expect.poll(() => page.evaluate('headset.isLit')).toBe(true);
    await page.evaluate('headset.pressHook()');
    await button('Hangup call').waitFor();
    await open('audio');
    await toggle('Headset function keys').click();
    // The device is released during the call. The call itself goes on and is ended by the test.
    await expect.poll(() => page.evaluate('headset.opened')).toBe(false);
    await close();
    await hangUp();
  });

  test('Click2Dial calls at once through the chosen channel, and the call log opens after the call as switched', async () => {
    await restart();
    await open('advanced');
    await toggle(/^Always initiate Click2Dial/).click();
    // The channel chosen here is the one that the call card has to name, and it saves the question
    // that Click2Dial would otherwise ask.
    await choose(/./, /^Beratung/);
    await toggle('Automatically display the call log').click();
    await close();
    await click2Dial('600');
    await cardOf(app.page)
      .getByText(/Beratung/)
      .waitFor();
    await callTimer().waitFor();
    // Looked at only when the call is running, so the missing log isn't just one that has yet to
    // open.
    expect(await callLog().count()).toBe(0);
    // The call is ended at the PBX, and the log must then appear without any action in the app.
    ownLeg()?.call.hangUp();
    await callLog().waitFor();
  });

  test('theme, name format and order take effect; a language that the server refused is sent at the next start', async () => {
    const { page, service } = app;
    const radio = (name: string) => dialog().getByRole('radio', { name, exact: true });
    await restart();
    await open('preferences');
    await radio('Dark').click();
    await radio('Last name, first name').click();
    // Both choices above take effect with one restart.
    await confirmRestart();
    await see(/^Won't be applied to .*pipedrive/);
    await expect.poll(() => page.evaluate('getComputedStyle(document.body).colorScheme')).toBe('dark');

    await radio('Last name').click();
    await button('Cancel').click();
    // Cancelling puts the choice back, and the focus returns to the radio button that is chosen
    // again.
    await radio('First name').and(page.locator('[tabindex="0"]:focus')).waitFor();

    // Only the write of the user's document is refused, so the choice reaches the server and fails
    // there.
    const accept = service.requests.refuse('WRITE users/lena-brandt');
    await radio('Last name').click();
    await button('Save & restart').click();
    await see('Something went wrong');
    // A refused choice must not look as if it had been saved: the earlier one is selected again.
    // The same choice succeeds once writes are accepted.
    await expect.poll(() => radio('First name').isChecked()).toBe(true);
    accept();
    await radio('Last name').click();
    await confirmRestart();
    await close();
    await page.getByRole('tab', { name: 'internal' }).click();
    // Checks format and order at once: last names come first, and Adjei stands before Kruse. The s
    // flag lets the pattern reach across lines.
    await expect.poll(() => page.getByRole('main').innerText()).toMatch(/Adjei, Samuel.*Kruse, Henning/s);
    // By first name he would be many pages down.
    await Promise.all([
      page.waitForResponse(
        async (answer) =>
          answer.url().includes('contacts.list') &&
          !answer.url().includes('team') &&
          // The reload takes the answers of the old page away.
          (await answer.text().catch(() => '')).includes('Adjei'),
      ),
      page.reload(),
    ]);
    // The browser would ask about the call once more.
    await ring();
    await button(/^Accept/).click();
    await callTimer().waitFor();
    await open('profile');
    // The chosen name format applies to her own name too.
    await dialog().getByText('Brandt, Lena').waitFor();

    const languagePath = '/api/v3/users/w101/settings/language';
    await entry('Preferences').click();
    await choose('Language', 'German');
    // From here on the labels are German, which is why the next choice and its button are looked
    // for by their German names.
    await confirmRestart();
    const acceptLanguage = service.requests.refuse(`PUT ${languagePath}`);
    await choose('Sprache', 'Englisch');
    await confirmRestart(/^Speichern/);
    // The English label shows that the choice holds in this browser although the server has
    // refused it.
    await entry('Preferences').waitFor();
    acceptLanguage();
    // The refused request is among those counted here, so only what comes after it can prove that
    // the new start sends the language again.
    const sentBefore = service.requests.received(`PUT ${languagePath}`).length;
    await page.reload();
    await entry('Preferences').waitFor();
    await expect
      .poll(() => service.requests.received(`PUT ${languagePath}`).slice(sentBefore).at(-1)?.body)
      .toEqual({ language: 'en_GB' });
  });
});

describe('on the classic PBX', () => {
  signInFirst(EMILY);
  // Reads the phone as the server has it, for comparison with what the switch shows.
  const phone = (id: number) => app.service.documents.get(`users/emily-carter/phones/${id}`);

  test('a phone’s switch ends as the server has it, also after quick changes, a refusal and offline', async () => {
    const { page, context, service } = app;
    const sent = () => service.requests.received('PATCH /gateway/phone').map(({ body }) => body);
    // An address that names no existing phone leads to the list, from which a real one can be
    // opened.
    await open('phone/no-such-phone');
    await button(/^Workshop phone/).click();
    const release = service.requests.hold('PATCH /gateway/phone');
    await toggle('Connection').click();
    // The answer is held, so the one request on its way is the only thing that has happened at the
    // server so far.
    await expect.poll(sent).toHaveLength(1);
    release();
    await dialog().getByText('connected', { exact: true }).waitFor();

    const releaseAgain = service.requests.hold('PATCH /gateway/phone');
    // Three clicks on a connected phone mean off, on, off. While the first answer is held only one
    // more request goes out, and as it already asks for the final state, none follows: two
    // requests in all and the switch is off.
    await toggle('Connection').click({ clickCount: 3 });
    await expect.poll(sent).toHaveLength(2);
    releaseAgain();
    await dialog().getByText('disconnected', { exact: true }).waitFor();
    expect([sent().length, await toggle('Connection').isChecked()]).toEqual([2, false]);

    const accept = service.requests.refuse('PATCH /gateway/phone');
    await toggle('Connection').click();
    await see('Phone connection could not be changed. Please try again.');
    // The phone was disconnected before the attempt, so after the refusal the switch has to fall
    // back to off.
    await expect.poll(() => toggle('Connection').isChecked()).toBe(false);
    accept();

    await entry('Preferences').click();
    const offlineSwitch = toggle(/^Switch all registered VoIP phones offline/);
    await offlineSwitch.waitFor();
    await context.setOffline(true);
    // The switch may move at once, but without a connection it has to return to where it was,
    // along with a message.
    await offlineSwitch.click();
    await see('Something went wrong');
    await expect.poll(() => offlineSwitch.isChecked()).toBe(false);
    // Online again, this page could still deliver its write.
    await page.goto('about:blank');
    await context.setOffline(false);
  });

  test('opening Advanced keeps a Click2Dial phone that is offline; the last phone is disconnected after a question', async () => {
    const sender = dialog().getByRole('combobox');
    await open('advanced');
    await toggle(/^Always initiate Click2Dial/).click();
    await choose(/./, /Workshop phone/);
    await app.page.reload();
    // The phone was left disconnected by the test before. Its being offline must not make the
    // screen replace it with another sender.
    await expect.poll(() => sender.textContent()).toContain('Workshop phone');

    await entry('Phones').click();
    await button(/^Emily’s desk phone/).click();
    await toggle('Connection').click();
    // Cancelling the question changes nothing. The state at the server is read while the question
    // is open for the second time and must still be registered.
    await button('Cancel').click();
    await toggle('Connection').click();
    expect(phone(2011)?.state).toBe('REGISTER_SUCCESS');
    await button('Disconnect').click();
    await dialog()
      .getByText(/^No phone connected/)
      .waitFor();
    expect(app.service.documents.get('users/emily-carter')?.defaultPhoneId).toBe('');
    await close();
    const openPhones = button('Open phone settings');
    // Outside the dialog the app now points out that no phone is connected.
    await openPhones.waitFor();
    // A phone that has yet to connect for the first time isn't offline.
    const deskPhone = 'users/emily-carter/phones/2011';
    app.service.documents.update(deskPhone, { state: 'CREATED' });
    await openPhones.waitFor({ state: 'detached' });
    // A phone that was connected and no longer is brings the notice back, and its button leads to
    // the list of phones.
    app.service.documents.update(deskPhone, { state: 'UNREGISTER_SUCCESS' });
    await openPhones.click();
    await button(/^Workshop phone/).waitFor();

    // A colleague who calls her now doesn't reach her app.
    const { classicPbx, people } = app.service;
    const call = {
      phoneNumber: '+441174960201',
      senderPhoneNumber: '+441174960202',
      clientId: 'c',
      callId: 'c',
      sessionId: 's',
    };
    classicPbx.place(people.find(({ webUserId }) => webUserId === 'w202')!, call);
    // No leg for her is created when the call is placed, because no phone of hers is connected.
    expect(classicPbx.findLeg(({ person }) => person.webUserId === 'w201')).toBeUndefined();
  });

  test('the desktop app’s own settings reach the shell, and what the shell lacks is left out', async () => {
    const { page } = app;
    await page.addInitScript(() => {
      Object.defineProperty(navigator, 'userAgent', { value: 'Chrome/140 ParlonaDesktop/1.0' });
      // Collects the latest value that each setter was given, so that one comparison at the end
      // covers all of them.
      const told: Record<string, unknown> = {};
      const setters = [
        'setLaunchOnStartup',
        'setStartMinimized',
        'toggleGlobalShortcutsSetting',
        'setIncomingCallShortcuts',
        'togglePopoutCallWindowSetting',
      ];
      const desktopBridge = {
        platform: 'darwin',
        getLaunchOnStartup: async () => true,
        getStartMinimized: async () => true,
        getPopoutCallWindowSetting: async () => false,
        ...Object.fromEntries(
          setters.map((name) => [name, async (value: unknown) => Object.assign(told, { [name]: value })]),
        ),
      };
      Object.assign(window, { told, desktopBridge });
    });
    await open('preferences');
    // Opening may only have changed the hash of a running app. The reload is what makes the init
    // script run and the app see the bridge.
    await page.reload();
    const inBackground = toggle(/in the background$/);
    await expect.poll(() => inBackground.isChecked()).toBe(true);
    await toggle(/on system startup$/).click();
    // Starting in the background depends on starting with the system: with the one switched off,
    // the other shows off and can't be used, although the shell still answers true for it.
    await expect
      .poll(async () => [await inBackground.isChecked(), await inBackground.isEnabled()])
      .toEqual([false, false]);
    // Counted once the switches have reacted, so the page is complete and these two sections are
    // really left out.
    expect(
      await dialog()
        .getByText(/^(Appearance|Interface language)$/)
        .count(),
    ).toBe(0);
    await expect.poll(() => entry('Open Notification Settings').getAttribute('href')).toMatch(/^x-apple/);

    await entry('Advanced').click();
    await toggle('Pop Out Call Window').click();
    await entry('Shortcuts').click();
    await dialog()
      .getByRole('listitem')
      .filter({ hasText: 'Accept call' })
      .last()
      .getByRole('button')
      .first()
      .click();
    // The browser's name for the key is Meta; the shell is told Command instead, while Alt and
    // BracketLeft keep their names.
    await page.keyboard.press('Meta+Alt+BracketLeft');
    // Only the keys for accepting were recorded, yet the shell gets both shortcuts together, so
    // those for declining have to come along unchanged.
    await expect
      .poll(() => page.evaluate('told'))
      .toMatchObject({
        setLaunchOnStartup: false,
        togglePopoutCallWindowSetting: true,
        setIncomingCallShortcuts: { accept: 'Command+Alt+BracketLeft', decline: 'Command+Shift+KeyD' },
      });
  });
});
