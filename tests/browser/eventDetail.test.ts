/*
 * Drives the detail of a call in a real browser, comparing what the page shows with what the
 * service has stored or received. Each describe block starts one app through `start`, which fills
 * `app`, `page` and `service`; the helpers read these at call time, so they work on the app of the
 * block that is running. The first block plants stored calls with `addCall` and makes the service
 * refuse or hold requests to bring about failures and races. Its tests share one page, so each
 * leaves the detail to `afterEach` and has to undo other switches itself. The second block rings
 * real calls and runs once for each PBX.
 */
import { readFileSync } from 'node:fs';
import type { Locator, Page } from 'playwright-core';
import { afterAll, afterEach, beforeAll, describe, expect, onTestFinished, test, vi } from 'vitest';
import type { Service } from '@/service';
import { pitchOf } from '@/service/pbx/audio/voices';
import { TRIAL_NUMBERS } from '@/service/pbx/calls/numbers';
import { cardOf, classic, zel } from './calls/pbxs';
import {
  AI_RESULTS,
  addCall,
  CALLER,
  CALLER_THREAD,
  callLogPath,
  eventPath,
  goTo,
  openDetail,
  threadEvent,
  VOICEMAIL,
} from './eventDetail/fixtures';
import { LENA, openProfile, type RunningApp, signInAs, signOut, startApp } from './harness';

const FAILURE = /went wrong/;

/**
 * Assigned by `start` in `beforeAll`, so they are undefined while the describe blocks are being
 * collected. Use them inside tests, hooks or functions only.
 */
let app: RunningApp;
let page: Page;
let service: Service;

/**
 * A locator looks the element up anew at each use, so it stays valid when the detail closes and
 * another one opens.
 */
const detail = () => page.locator('[data-slide-over=open]');
/**
 * Without `exact`, Playwright matches part of a name, whatever its case, and one headline could
 * then find a section whose longer headline contains it.
 */
const section = (headline: string) =>
  detail()
    .locator('section')
    .filter({ has: page.getByRole('heading', { name: headline, exact: true }) });
/**
 * Counts down: a recording of 01:20 shows 00:50 once 30 seconds are behind it. Read it through
 * `expect.poll`, since a single read may come before the player has updated.
 */
const timeLeft = () => detail().locator('[data-recording-duration]').textContent();
const button = (name: string) => detail().getByRole('button', { name, exact: true });
/**
 * Dialogs are looked up in the whole page, not within `detail()`.
 */
const confirm = (name: string) => page.getByRole('dialog').getByRole('button', { name, exact: true }).click();
const clipboard = () => page.evaluate(() => navigator.clipboard.readText());

/**
 * Opens the first menu button within `place`, but looks for the entry in the whole page. Waiting
 * until the menu is gone keeps it out of the way of the next click, and lets two calls follow each
 * other directly.
 */
async function choose(place: Locator, entry: string) {
  await place.locator('[aria-haspopup=menu]').first().click();
  await page.getByRole('menuitem', { name: entry, exact: true }).click();
  await page.getByRole('menu').waitFor({ state: 'detached' });
}

/** A field of a document, by its dotted path. */
const stored = (path: string, field: string) =>
  field
    .split('.')
    .reduce<unknown>((value, key) => (value as Record<string, unknown>)?.[key], service.documents.get(path));

/**
 * Runs in the page, as IndexedDB belongs to its origin. The database must already exist with a
 * store called `items`: for an unknown name, `open` would create an empty database, `transaction`
 * would throw inside the handler, and the promise would stay pending.
 */
const countCachedFiles = (database: string) =>
  page.evaluate(
    (name) =>
      new Promise<number>((resolve) => {
        indexedDB.open(name).onsuccess = ({ target }) => {
          const opened = (target as IDBOpenDBRequest).result;
          const count = opened.transaction('items').objectStore('items').count();
          count.onsuccess = () => resolve(count.result);
          // Closing here doesn't cut off the count, as a connection closes only after its running
          // transactions. Left open, it could block a later upgrade or deletion of the database.
          opened.close();
        };
      }),
    database,
  );

async function download(place: Locator) {
  // The wait begins before the click, or a quick download could start unnoticed. It is awaited
  // only after the click, which is what sets it off.
  const started = page.waitForEvent('download');
  await choose(place, 'Download recording');
  const file = await started;
  // `path()` resolves once the download has finished, so the bytes are complete.
  return { name: file.suggestedFilename(), bytes: readFileSync(await file.path()) };
}

/**
 * Ends when the thread shows its first event, so that tests don't act on a page that is still
 * loading.
 */
async function start(user: string) {
  app = await startApp({ user });
  ({ page, service } = app);
  await page.locator('[data-thread-event]').first().waitFor();
}

describe('the detail of a stored call', () => {
  beforeAll(async () => {
    await start(LENA);
    service.documents.update('ExperimentalFlags/lena-brandt', { hasCallConversationShareStatistics: true });
    await goTo(page, CALLER_THREAD);
  });
  // Some tests close the detail themselves, so it is closed here only if still open. `count()`
  // doesn't wait, and the wait for `detached` is over at once when there is nothing to close.
  afterEach(async () => {
    if (await detail().count()) await detail().getByRole('button', { name: 'Close' }).first().click();
    await detail().waitFor({ state: 'detached' });
  });
  afterAll(() => app.close());

  // Puts a call into the service and opens it. The tab is chosen only after the details have
  // appeared. `fields` are for the event outside its documentation, such as `unresolved`; the
  // returned id leads to the stored documents through `eventPath` and `callLogPath`.
  async function open(documentation: object, tab?: 'Callwise', fields?: object) {
    const id = addCall(service, documentation, fields);
    await openDetail(page, id);
    await section('Details').waitFor();
    if (tab) await detail().getByRole('tab', { name: tab }).click();
    return id;
  }

  test('a recording is fetched once, plays as soon as it is there, seeks by keyboard, and is deleted only with its file', async () => {
    const files = '/api/v3/channel-files/recording/call_recorder';
    // The first fetch has to fail for the detail to offer another try. The refusal is lifted
    // before that is clicked.
    const stopRefusingDownload = service.requests.refuse(`GET ${files}`);
    const id = await open({ automaticRecording: { status: 'success' } });
    await button('Try again').waitFor();
    stopRefusingDownload();
    // With the answer held back, Play is pressed while there is no sound yet. The Pause button
    // after the release shows that the wish to play was remembered.
    const release = service.requests.hold(`GET ${files}`);
    await button('Try again').click();
    await button('Play').click();
    release();
    await button('Pause').click();
    // Some of the recording may have played before the pause, so the slider goes back to the
    // start, where the full 01:20 remains.
    await detail().getByRole('slider').press('Home');
    await expect.poll(timeLeft).toBe('01:20');

    await page.keyboard.press('Escape');
    await detail().waitFor({ state: 'detached' });
    await openDetail(page, id);
    await expect.poll(timeLeft).toBe('01:20');
    // The two are the refused request and its retry. Opening the detail a second time has added
    // none.
    expect(service.requests.received(`GET ${files}`)).toHaveLength(2);

    const waveform = detail().getByRole('slider');
    // Page Up skips 30 seconds, from 01:20 left to 00:50, and the left arrow goes back 5, to
    // 00:55. Starting from a known position is what makes these exact values possible.
    await waveform.press('PageUp');
    await expect.poll(timeLeft).toBe('00:50');
    await waveform.press('ArrowLeft');
    await expect.poll(timeLeft).toBe('00:55');
    await waveform.press('Space');
    await button('Pause').waitFor();
    // It plays on when the evening brings the other theme.
    await page.emulateMedia({ colorScheme: 'dark' });
    await expect.poll(timeLeft).toBe('00:53');
    // Reaching the end rewinds: the full length is shown again, and Play is offered instead of
    // Pause.
    await waveform.press('End');
    await expect.poll(timeLeft).toBe('01:20');
    await button('Play').waitFor();

    // When the file can't be deleted, the event must go on saying `success`; otherwise the
    // recording would vanish from the detail while its file still exists.
    const stopRefusing = service.requests.refuse(`DELETE ${files}`);
    await choose(section('Automatic recording'), 'Delete recording');
    await confirm('Delete');
    await page.getByText(FAILURE).waitFor();
    expect(stored(eventPath(id), 'documentation.automaticRecording.status')).toBe('success');
    stopRefusing();
    await choose(section('Automatic recording'), 'Delete recording');
    await confirm('Delete');
    await section('Automatic recording').waitFor({ state: 'detached' });
    // The copy kept in the browser must go along with the file on the server.
    expect(await countCachedFiles('ZelPbxRecordingDB')).toBe(0);
  });

  test('one recording plays at a time, and none into a call', async () => {
    // Where the caller's history opens, the detail gives way to it.
    await goTo(page, `${CALLER_THREAD}/dialogs/settings/advanced`);
    // Nothing in this test sets the switch back, so don't count on its default in the tests that
    // follow.
    await page.getByRole('switch', { name: 'Open contact dialog' }).first().click();
    await goTo(page, CALLER_THREAD);
    await page.locator('#settings-dialog').waitFor({ state: 'detached' });
    await open({ automaticRecording: { status: 'success' }, manualRecording: { status: 'success' } });
    // The label of this one button tells the state: Pause while the recording plays, Play while it
    // doesn't. `names` reads both labels, the automatic recording first.
    const card = (headline: string) => section(headline).getByRole('button', { name: /^(Play|Pause)$/ });
    const names = () =>
      Promise.all(
        ['Automatic recording', 'Manual recording'].map((name) => card(name).getAttribute('aria-label')),
      );
    await card('Automatic recording').click();
    await expect.poll(names).toEqual(['Pause', 'Play']);
    await card('Manual recording').click();
    await expect.poll(names).toEqual(['Play', 'Pause']);

    // Ringing alone leaves the sound on; only accepting the call stops it. The check in between
    // waits for the card first, or it could pass before the call has reached the page.
    const caller = await zel.ring(service);
    await cardOf(page).getByText('Decline').waitFor();
    expect(await names()).toEqual(['Play', 'Pause']);
    await page.getByRole('button', { name: 'Accept' }).click();
    await expect.poll(names).toEqual(['Play', 'Play']);
    caller.hangUp();
    // The page is shared, so the call has to be gone before the next test begins.
    await cardOf(page).waitFor({ state: 'detached' });
  });

  test('a voicemail plays from the thread on the chosen speaker, is marked read, and leaves nothing when deleted', async () => {
    // Notes on the body which speaker a media element is sent to, then hands over to the real
    // method. It is a `function`, not an arrow, because `this` has to be the media element.
    await page.evaluate(() => {
      const { setSinkId } = HTMLMediaElement.prototype;
      HTMLMediaElement.prototype.setSinkId = function (id) {
        document.body.dataset.speaker = id;
        return setSinkId.call(this, id);
      };
    });
    await page.getByRole('button', { name: 'Select speaker' }).click();
    await page.getByRole('menuitemradio', { name: /Output 2/ }).click();
    await page.keyboard.press('Escape');
    const speakerId = await page.evaluate(async () => {
      const devices = await navigator.mediaDevices.enumerateDevices();
      // Choosing the speaker may itself have called `setSinkId`. Clearing the note makes sure that
      // the value compared later comes from playing the voicemail.
      delete document.body.dataset.speaker;
      return devices.find(({ label }) => label.endsWith('Output 2'))?.deviceId;
    });
    const id = addCall(service, VOICEMAIL);
    await threadEvent(page, id).getByRole('button', { name: 'Play voicemail', exact: true }).click();
    await button('Pause').waitFor();
    // Whoever starts a sound can stop it with the next key.
    await page.keyboard.press('Enter');
    await button('Play').waitFor();
    expect(await page.locator('body').getAttribute('data-speaker')).toBe(speakerId);
    await threadEvent(page, id).getByRole('button', { name: 'Play voicemail', exact: true }).click();
    const marks = () =>
      service.requests.received(`PATCH /api/v3/channels/beratung/voicemail/${id}`).map(({ body }) => body);
    // Play was pressed twice in the thread, and each press sends its own mark. Stopping with Enter
    // adds none.
    await expect.poll(marks).toEqual([{ markAsRead: true }, { markAsRead: true }]);
    expect((await download(section('Voicemail'))).name).toMatch(/^voicemail_\d{4}-\d+-\d+_\d+-\d+\.mp3$/);

    await choose(section('Voicemail'), 'Delete voicemail transcript');
    await confirm('Delete');
    await detail().getByText('Please call me back.').waitFor({ state: 'detached' });
    // Deleting the transcript has removed only the text; the event and its sound are still there
    // until this step.
    await choose(detail().locator('header').first(), 'Delete event');
    await confirm('Delete event');
    await threadEvent(page, id).waitFor({ state: 'detached' });
    await section('Voicemail').waitFor({ state: 'detached' });
    // Deleting the whole event also has to clear the cached sound, which playing and downloading
    // needed.
    expect(await countCachedFiles('VoicemailRecordingDB')).toBe(0);
  });

  test('a call that is opened before the CRM has named its caller can still be logged there', async () => {
    // While the contacts are held back, the caller has no name from the CRM. `open` has waited for
    // the details by the time the association is counted, so the 0 isn't just that of an empty
    // panel.
    const release = service.requests.hold('/pendrel/contacts');
    await goTo(page, `channels/beratung/inbox/number/${CALLER.phoneNumbers[0]!.e164}`);
    await open({});
    expect(await section('Association').count()).toBe(0);
    release();
    await section('Association').waitFor();
  });

  test('a note survives a refused push and its call being done, and is pushed in mid-word, with a colleague’s text', async () => {
    const filter = page.locator('[data-button=inbox-filter]');
    // This call stays unresolved throughout, so one is left when the call under test is marked
    // done.
    addCall(service, {}, { unresolved: true });
    // Toggled again at the end of the test, since the page is shared with the tests that follow.
    await filter.click();
    await goTo(page, CALLER_THREAD);
    const id = await open({}, undefined, { unresolved: true });
    const note = section('Note').locator('[contenteditable=true]');
    await note.click();
    await page.keyboard.type('Moss green');
    // Selects the line just typed, so that Bold covers all of it. The `<strong>` then shows that
    // formatting survives too, not only the words.
    await page.keyboard.press('Shift+Home');
    await page.getByRole('button', { name: 'Bold' }).click();
    // The editor takes the focus back a frame later.
    await note.and(page.locator(':focus')).waitFor();
    await note.press('Escape');
    await page.getByRole('toolbar').waitFor({ state: 'detached' });

    // A colleague's text arrives in the store while the user's own is still unsaved. Saving must
    // join the two instead of replacing either.
    service.documents.set(callLogPath(id), {
      owner: 'w101',
      note: { content: '<p>Theirs</p>' },
      summary: { content: '', included: false },
    });
    service.documents.update(eventPath(id), { unresolved: false });
    // Escape turns the question down, whichever button has the focus. The detail has to stay open
    // with its note, as the next step closes it by its own button.
    await page.getByRole('dialog').getByRole('button', { name: 'Save & close' }).press('Escape');
    await page.getByRole('dialog').waitFor({ state: 'detached' });
    await button('Close').click();
    const stopRefusing = service.requests.refuse('POST /pendrel/call-log-drafts.edit');
    await confirm('Save & close');
    await page.getByRole('dialog').waitFor({ state: 'detached' });
    stopRefusing();
    // The push was refused, so the editor must still hold the text exactly as it was.
    expect(await note.innerHTML()).toBe('<p><strong>Moss green</strong></p>');

    await note.click();
    await page.keyboard.press('End');
    await page.keyboard.type(', sl');
    // Saves straight after the last key, with no pause for the editor to settle. The result has
    // the user's paragraph first, with `, sl` inside the bold text, and the colleague's after it.
    await page.keyboard.press('Control+Enter');
    await expect
      .poll(() => stored(callLogPath(id), 'note.content'))
      .toBe('<p><strong>Moss green, sl</strong></p><p>Theirs</p>');
    await detail().waitFor({ state: 'detached' });
    await filter.click();
    await goTo(page, CALLER_THREAD);
  });

  test('of two computers that save the same note at the same moment, neither loses its text', async () => {
    // A profile of its own stands for the second computer: the two windows share the user, but no
    // browser storage. `onTestFinished` closes it even if the test fails.
    const context = await openProfile(app.browser);
    onTestFinished(() => context.close());
    const other = await context.newPage();
    await other.goto(service.url);
    await signInAs(other, LENA);
    await goTo(other, CALLER_THREAD);
    const id = addCall(service, {});
    const texts = ['Moss green', 'Slate'];
    for (const [index, window] of [page, other].entries()) {
      await openDetail(window, id);
      await window.locator('[data-slide-over=open] [contenteditable=true]').pressSequentially(texts[index]!);
    }
    // Both saves must be under way before either is answered. Without the hold, the second window
    // could see the first one's text in time, and there would be no conflict to test.
    const release = service.requests.hold('POST /pendrel/call-log-drafts.edit');
    for (const window of [page, other]) await window.keyboard.press('Control+Enter');
    const sent = () => JSON.stringify(service.requests.received('POST /pendrel/call-log-drafts.edit'));
    for (const text of texts) await expect.poll(sent).toContain(`<p>${text}</p>`);
    release();
    for (const window of [page, other]) {
      // Chained filters ask for both texts in the same event, in whatever order they were joined.
      const [first, second] = texts.map((hasText) => ({ hasText }));
      await threadEvent(window, id).filter(first).filter(second).waitFor();
    }
  });

  test('a call that a colleague marks done doesn’t interrupt the writing of its note', async () => {
    const filter = page.locator('[data-button=inbox-filter]');
    addCall(service, {}, { unresolved: true });
    await filter.click();
    await goTo(page, CALLER_THREAD);
    const id = await open({}, undefined, { unresolved: true });
    await section('Note').locator('[contenteditable=true]').pressSequentially('Moss');
    // The voicemail comes in the same update as the done mark, so its section shows when the page
    // has taken in both.
    service.documents.update(eventPath(id), {
      unresolved: false,
      'documentation.voicemail': VOICEMAIL.voicemail,
    });
    await section('Voicemail').waitFor();
    // Typed without clicking the note again: the words arrive only if the editor has kept its
    // focus and its caret through the update.
    await page.keyboard.type(' green or slate');
    await page.keyboard.press('Control+Enter');
    await expect.poll(() => stored(callLogPath(id), 'note.content')).toBe('<p>Moss green or slate</p>');
    await detail().waitFor({ state: 'detached' });
    await filter.click();
    await goTo(page, CALLER_THREAD);
  });

  test('an unsaved note outlasts the deletion of another call and a sign-out, and goes with its own', async () => {
    // A second call in the same thread, to be deleted while the note of the open one is unsaved.
    const other = addCall(service, {});
    await open({});
    const note = section('Note').locator('[contenteditable=true]');
    await note.pressSequentially('Slate');
    await threadEvent(page, other).getByText('Incoming call').click({ button: 'right' });
    await page.getByRole('menuitem', { name: 'Delete event' }).click();
    await confirm('Delete event');
    await page.getByRole('dialog').waitFor({ state: 'detached' });
    await signOut(page);
    // Turns the sign-out down, after which the focus is back on the avatar menu and the note still
    // there.
    await page.getByRole('dialog').getByRole('button', { name: 'Save & close' }).press('Escape');
    await page.locator('[data-avatarmenu]:focus').waitFor();
    expect(await note.innerText()).toBe('Slate');
    // `dispatchEvent` returns false when a listener has called `preventDefault`, which is how a
    // page asks before it is left. Only a cancelable event can report that. True therefore means
    // that unsaved text is being guarded.
    const asksBeforeReload = () =>
      page.evaluate(() => !dispatchEvent(new Event('beforeunload', { cancelable: true })));
    await expect.poll(asksBeforeReload).toBe(true);

    await choose(detail().locator('header').first(), 'Delete event');
    await confirm('Delete event');
    await detail().waitFor({ state: 'detached' });
    // With its call deleted, the note is gone as well, and nothing may hold the user back any
    // longer.
    await expect.poll(asksBeforeReload).toBe(false);
  });

  test.each(['Discard', 'Save & close'])(
    '%s in the question about an unsaved note leads back to its call',
    async (answer) => {
      // Whichever way the question is answered, the keyboard focus has to land on the event in the
      // thread, so that keyboard users don't lose their place.
      const id = await open({});
      await section('Note').locator('[contenteditable=true]').pressSequentially('Slate');
      await button('Close').click();
      await confirm(answer);
      await threadEvent(page, id).locator(':focus').waitFor();
    },
  );

  test('a note outlasts an event that can’t be read, and is neither saved nor lost when a colleague deletes the call', async () => {
    const id = await open({});
    await section('Note').locator('[contenteditable=true]').pressSequentially('Moss');
    // Kept so that the event can be made readable again after the next update has put a word where
    // a date belongs.
    const { startedAt } = stored(eventPath(id), 'call') as { startedAt: Date };
    service.documents.update(eventPath(id), { 'call.startedAt': 'soon' });
    service.documents.update(eventPath(id), { 'call.startedAt': startedAt, documentation: VOICEMAIL });
    // Shows that the page has read the repaired event. Typing then goes on without a click, as the
    // editor must have outlived the unreadable moment.
    await section('Voicemail').waitFor();
    await page.keyboard.type(' green');

    service.documents.delete(eventPath(id));
    await detail().getByText('Not Found').waitFor();
    // The call can no longer take the note, but its text can still be copied out.
    await section('Note').getByRole('button', { name: 'Copy' }).click();
    await expect.poll(clipboard).toBe('Moss green');
    await button('Close').click();
    await confirm('Discard changes');
    await detail().waitFor({ state: 'detached' });
    // Neither the deletion nor the discarding may have written a draft for a call that no longer
    // exists.
    expect(service.documents.get(callLogPath(id))).toBeUndefined();
  });

  test('an edited summary is pushed from its menu, also after a refusal', async () => {
    const id = await open(AI_RESULTS, 'Callwise');
    const record = { owner: 'w101', id: CALLER.id, type: 'contacts', source: CALLER.source };
    service.documents.set(`${callLogPath(id)}/entities/caller`, record);
    await section('Summary').getByRole('textbox').pressSequentially('Edited');
    const stopRefusing = service.requests.refuse('POST /pendrel/call-log-drafts.edit');
    const sent = () => service.requests.received('POST /pendrel/call-log-drafts.edit').length;
    // Other tests of this block post to the same address of the same service, so only a rise above
    // this count shows a new push.
    const sentBefore = sent();
    await choose(section('Summary'), 'Push to CRM');
    // The refusal may end only after the push has arrived; lifted earlier, it could let the first
    // push through.
    await expect.poll(sent).toBeGreaterThan(sentBefore);
    stopRefusing();
    await choose(section('Summary'), 'Push to CRM');
    await section('Summary').getByText('Pushed').waitFor();
    await detail().locator('[data-cy=push-to-crm-overlay]').waitFor({ state: 'detached' });
    expect(stored(callLogPath(id), 'summary.content')).toContain('Edited');
  });

  test('the AI results are shown as text, ticked, copied, reformatted and deleted', async () => {
    const id = await open(
      { transcription: { status: 'loading' }, summary: { status: 'waiting' } },
      'Callwise',
    );
    await detail().getByText('The conversation is being transcribed…').waitFor();
    // Replaces the whole documentation, as when the results come in while the user is looking on.
    service.documents.update(eventPath(id), { documentation: AI_RESULTS });
    // The summary contains characters that look like markup. Finding them by text proves that they
    // are shown literally and that no image is made of them.
    await section('Summary').getByText('Panels of <60 cm <img src="/tracker.png">').waitFor();
    expect(await section('Talk Ratio').innerText()).toMatch(/75%\s+25%[\s\S]+You/);
    await section('Transcript').getByLabel('Lena Brandt at 01:05').waitFor();

    for (const checkbox of await section('Todos').getByRole('checkbox').all()) await checkbox.click();
    await expect
      .poll(() => stored(eventPath(id), 'documentation.actionItem.items'))
      .toMatchObject([{ checked: true }, { checked: true }]);

    await choose(section('Summary'), 'Copy');
    // The `s` flag lets the dot cross line breaks, so the pattern spans the whole summary, from
    // its first bullet to the closing line with the link.
    await expect
      .poll(clipboard)
      .toMatch(/^ - One sample wall first\n.+tracker.png">\n\n\[Created with Parlona AI\]\(/s);
    await section('Summary').getByRole('textbox').pressSequentially('Edited');
    // Formatting anew discards the edit just typed, which is why it asks first. Afterwards the
    // summary reads exactly as it was delivered.
    await choose(section('Summary'), 'Create text');
    await confirm('Update formatting');
    await expect
      .poll(() => section('Summary').getByRole('textbox').innerText())
      .toBe(AI_RESULTS.summary.text);

    await choose(section('Summary'), 'Delete');
    await confirm('Delete');
    await detail().getByText('Summary was deleted.').waitFor();
    // The order matters for the messages: the first names the summary alone, the second both.
    await choose(section('Transcript'), 'Delete');
    await confirm('Delete');
    await detail().getByText('Summary and transcript were deleted.').waitFor();
  });

  test('smart answers are made for a set and appended to the stored note, one after the other', async () => {
    const id = addCall(service, AI_RESULTS);
    service.documents.set(callLogPath(id), {
      owner: 'w101',
      note: { content: '<p>Mine</p>' },
      summary: { content: '', included: false },
    });
    await openDetail(page, id);
    await detail().getByRole('tab', { name: 'Callwise' }).click();
    await button('Smart Answers').click();
    await detail().getByRole('combobox').click();
    await page.getByRole('option', { name: 'Complaint' }).click();
    const answer = (title: string) => detail().getByRole('article').filter({ hasText: title });
    await answer('Fault').getByText('Can we see one wall first?').waitFor();

    // The second answer is copied without waiting for the first to be stored. The expected text
    // has the old note first, then Fault, then Order, so neither copy may overwrite what was
    // there.
    await choose(answer('Fault'), 'Copy to note');
    await choose(answer('Order'), 'Copy to note');
    await expect.poll(() => stored(callLogPath(id), 'note.content')).toMatch(/^<p>Mine<\/p>.+Fault.+Order/);
    await choose(answer('Fault'), 'Delete');
    await answer('Fault').getByText('Not created').waitFor();

    await detail().locator('header button').first().click();
    await section('Transcript').waitFor();

    // Enters and leaves the answers while reading the event is held up. The late reply must not
    // disturb the view that the user has moved on to.
    const release = service.requests.hold(`READ ${eventPath(id)}`);
    await button('Smart Answers').click();
    await detail().locator('header button').first().click();
    release();
    await detail().getByRole('tab', { name: 'Call details' }).click();
    await section('Association').waitFor();
  });

  test('answers that the platform is slow to take stay in the note that the user goes on with', async () => {
    const items = [
      { questionId: 'q', question: 'Fault', title: 'Fault', answer: 'A crack.', status: 'success' },
    ];
    const id = addCall(service, { ...AI_RESULTS, smartAnswers: { status: 'success', setId: 'x', items } });
    service.documents.set(callLogPath(id), {
      owner: 'w101',
      note: { content: '<p>Before</p>' },
      summary: { content: '', included: false },
    });
    await openDetail(page, id);
    await detail().getByRole('tab', { name: 'Callwise' }).click();
    await button('Smart Answers').click();
    // Keeps the copied answer on its way while the user returns to the note, types and saves. Both
    // are released together, and the stored note must begin with `Before and mine` and have the
    // answer after it.
    const release = service.requests.hold('POST /pendrel/call-log-drafts.edit');
    await choose(detail().getByRole('article').filter({ hasText: 'A crack.' }), 'Copy to note');
    await detail().locator('header button').first().click();
    await detail().getByRole('tab', { name: 'Call details' }).click();
    await detail().getByRole('textbox').getByText('Before').click();
    await page.keyboard.press('End');
    await page.keyboard.type(' and mine');
    await page.keyboard.press('Control+Enter');
    release();
    await detail().waitFor({ state: 'detached' });
    expect(stored(callLogPath(id), 'note.content')).toMatch(/^<p>Before and mine<\/p>.+A crack/);
  });

  test('conversation starters are pinned and deleted one by one', async () => {
    const id = await open(AI_RESULTS, 'Callwise');
    const items = () => stored(eventPath(id), 'documentation.smallTalk.items');
    await button('Conversation starters').click();
    await detail().getByText('Holiday').waitFor();
    // With writes held, the second pin is clicked before the first is stored. Both must end up
    // pinned, so the later write may not carry the old state of the other item.
    const release = service.requests.hold('WRITE Accounts/');
    for (const pin of await button('Pin').all()) await pin.click();
    release();
    await expect.poll(items).toMatchObject([{ pinned: true }, { pinned: true }]);

    await button('Delete').first().click();
    // Escape must leave the starter alone; only the second round confirms.
    await page.getByRole('dialog').press('Escape');
    await page.getByRole('dialog').waitFor({ state: 'detached' });
    await button('Delete').first().click();
    await confirm('Delete');
    // `toMatchObject` also compares the length of an array, so exactly one starter is left.
    await expect.poll(items).toMatchObject([{ topic: 'Holiday' }]);
  });
});

// The same tests run against both kinds of PBX; what differs between them comes in through the
// destructured object.
describe.each([
  ['zel', zel],
  ['classic', classic],
])('a real call on the %s PBX', (_kind, { user, accountId, channelId, isReady, ring }) => {
  const card = () => cardOf(page);
  const press = (name: string) => card().getByRole('button', { name, exact: true }).click();

  // Searches the call's data as text, without the leading plus, so `+4940555120` is found with or
  // without it. Undefined until the call has been stored, which is why callers poll.
  const findCallFrom = (number: string) =>
    service.documents
      .list(`Accounts/${accountId}/channels/${channelId}/inbox-events`)
      .find(({ data }) => JSON.stringify(data.call).includes(number.slice(1)));

  // Reads the clock on the card, so 1:05 gives 65. The card must be showing a time, or the match
  // is null and this throws.
  async function secondsOnCard() {
    const [, minutes, seconds] = /(\d+):(\d\d)/.exec(
      await card()
        .getByText(/\d:\d\d/)
        .first()
        .innerText(),
    )!;
    return Number(minutes) * 60 + Number(seconds);
  }

  async function openCallFrom(number: string) {
    // The event is opened only once the call has an end; before that, its documentation may still
    // change.
    await expect
      .poll(() => findCallFrom(number)?.data.call)
      .toMatchObject({ terminatedAt: expect.any(Date) });
    const { id } = findCallFrom(number)!;
    await goTo(page, `channels/${channelId}/inbox/number/${number}`);
    await openDetail(page, id);
  }

  beforeAll(async () => {
    await start(user);
    // The PBX may need longer than the page to get ready, and a call must not be rung before that.
    await vi.waitUntil(() => isReady(service), { timeout: 60_000 });
  });
  afterAll(() => app.close());

  test('that is declined leaves a voicemail', async () => {
    await ring(service, { from: TRIAL_NUMBERS.leavesVoicemail });
    await press('Decline');
    await openCallFrom(TRIAL_NUMBERS.leavesVoicemail);
    await section('Voicemail')
      .getByText(/you called me a moment ago/)
      .waitFor();
    await expect.poll(timeLeft).toBe('00:11');
    await page.keyboard.press('Escape');
  });

  test('can be heard again as far as it was recorded', async () => {
    const from = '+4940555120';
    const caller = await ring(service, { from });
    await press('Accept');
    await press('Record');
    await page.getByRole('button', { name: 'Start recording' }).click();
    // Recording has begun only when the event says so, not when the button is clicked.
    await expect
      .poll(() => JSON.stringify(findCallFrom(from)?.data.documentation))
      .toMatch(/ecording":{"status":"loading"/);
    const recordedFrom = await secondsOnCard();
    // Lets more than two seconds go by on the call's own clock, so there is enough sound to
    // measure.
    await expect.poll(secondsOnCard).toBeGreaterThan(recordedFrom + 2);
    caller.hangUp();
    await page.getByRole('button', { name: /Save & close/ }).waitFor({ state: 'detached' });
    await card().getByRole('button', { name: 'Record' }).waitFor({ state: 'detached' });
    await openCallFrom(from);
    // Accepts 00:03 but not 00:00: the recording must not be empty, though its exact length
    // depends on timing.
    await expect.poll(timeLeft).toMatch(/00:(?!00)/);

    const { bytes } = await download(section('Manual recording'));
    const callerShare = await page.evaluate(
      async ([file, hz]) => {
        // This context only decodes. `decodeAudioData` resamples to the context's rate, so the
        // 16,000 samples a second used below hold whatever rate the file has.
        const sound = await new OfflineAudioContext(1, 1, 16_000).decodeAudioData(
          Uint8Array.from(file).buffer,
        );
        const samples = sound.getChannelData(0);
        // Measures how much of one frequency is in the sound, like a single step of a Fourier
        // transform. At 400 Hz a wave spans 40 samples, so the phase at sample 40 is one full
        // turn. Taking sine and cosine together makes the result independent of where in its wave
        // the tone starts.
        const strengthAt = (frequency: number) => {
          const phase = (index: number) => (2 * Math.PI * frequency * index) / 16_000;
          const sum = (wave: (angle: number) => number) =>
            samples.reduce((total, sample, index) => total + sample * wave(phase(index)), 0);
          return Math.hypot(sum(Math.sin), sum(Math.cos));
        };
        // Set against a frequency 75 Hz higher, the strength no longer depends on how loud or long
        // the recording is. A ratio near 1 would mean that the caller's tone doesn't stand out.
        return strengthAt(hz) / strengthAt(hz + 75);
      },
      [[...bytes], pitchOf(from)] as const,
    );
    expect(callerShare).toBeGreaterThan(5);

    await choose(section('Manual recording'), 'Delete recording');
    await confirm('Delete');
    await section('Manual recording').waitFor({ state: 'detached' });
  });
});
