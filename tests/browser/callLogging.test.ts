/*
 * Drives a browser page against a service that the tests can also manipulate, and checks what a
 * call leaves behind: entries at the CRM, their notes, and tasks. A test takes a call through the
 * agent, types into whatever has the focus, ends the call and then polls the service for the
 * entries of that call. Faults are staged by holding, delaying or refusing requests, and the
 * function that each of these returns ends it. The tests of a block share one page and one
 * signed-in user, so what a test leaves open, unread or signed out is where the next one starts.
 */
import { afterAll, beforeAll, describe, expect, onTestFinished, test, vi } from 'vitest';
import { Client } from '../service/Client';
import { Agent, DRAFT_EDITS, startAgent, type TakenCall } from './callLogging/Agent';
import { cardOf, classic, RUNNING_TIMER, seeInbox, zel } from './calls/pbxs';
import { type RunningApp, signInAs, signOut } from './harness';

/**
 * The helpers below read this and the agent when they are called, not when they are defined. So
 * they follow when a block starts its own app, and when the last test puts another page in place.
 */
let app: RunningApp;
let agent: Agent;

const type = (text: string) => app.page.keyboard.type(text);
const press = (keys: string) => app.page.keyboard.press(keys);
/**
 * Also met when the log has not opened yet. Where a log is expected to come and go by itself, wait
 * for something in it first.
 */
const closed = () => agent.log.waitFor({ state: 'detached' });
/**
 * Reads once and does not wait. Call it after the entries have arrived, or wrap it in expect.poll.
 */
const tasksOf = ({ sessionId }: TakenCall) => app.service.pendrel.crms.tasks(sessionId);
/**
 * The matcher on the result must be awaited. With toMatchObject an array has to have the same
 * length, so one expected element also rules out a second entry. Polling ends at the first match,
 * though, so an entry that is doubled later goes unnoticed here; the counts of pushes are there
 * for that.
 */
const entries = (call: TakenCall) => expect.poll(() => agent.entriesOf(call));
const atContact = ({ contact }: TakenCall) => ({ id: contact.id, type: 'contacts', source: contact.source });
/**
 * The company's id is derived from the contact's: a contact "7" has the company "7-company" at the
 * same source. The spread has to come first, because the id and type after it replace those of the
 * contact.
 */
const atCompany = ({ contact }: TakenCall) => ({
  ...atContact({ contact } as TakenCall),
  id: `${contact.id}-company`,
  type: 'companies',
});
/**
 * Needs a contact with an organization, and relies on the click on Add to put the focus where the
 * name is typed. It only ticks the box: the caller still has to click Accept, which leaves room
 * for other steps in between.
 */
async function pickCompany({ contact }: TakenCall) {
  await agent.log.getByRole('button', { name: 'Add', exact: true }).click();
  await type(contact.organization!);
  await agent.log.getByRole('checkbox', { name: contact.organization! }).click();
}

/** At the latest until the end of the test, so that a failure stays its own. */
function refusePushes() {
  // Tests that end the refusal themselves end it a second time when they finish, so the returned
  // function must bear being called twice.
  const endRefusal = app.service.requests.refuse(DRAFT_EDITS);
  onTestFinished(endRefusal);
  return endRefusal;
}

/** For Lena's own channel. */
const threadOf = ({ contact: { source, id } }: TakenCall) =>
  `${app.service.url}/#/main/channels/own-w101/inbox/contact/${source}_${id}`;

/** The call has opened its thread. */
async function openDetail({ sessionId }: TakenCall) {
  // The event has to be in the thread that is on show. For a call that is not the latest one, go
  // to its thread first. Waiting for the note lets the caller click or type into it at once.
  await app.page.locator(`[data-thread-event="${sessionId}"]`).getByText('Incoming call').click();
  await agent.note.waitFor();
}

// The whole block runs once for each PBX, one after the other. Whatever differs between the two
// goes through the pbx object, so a test needs no branch of its own.
describe.each([
  ['zel', zel],
  ['classic', classic],
])('on the %s PBX', (_kind, pbx) => {
  beforeAll(async () => {
    ({ app, agent } = await startAgent(pbx));
  });
  afterAll(() => app.close());

  test('a call is logged by itself, and the same entry gets a note from the inbox', async () => {
    const call = await agent.takeCall();
    call.caller.hangUp();
    await entries(call).toMatchObject([{ entity: atContact(call), direction: 'IN', note: undefined }]);
    // Polled apart from the entry itself, so the summary may come later than the entry.
    await entries(call).toMatchObject([{ summary: expect.stringContaining('<li>') }]);
    expect(agent.pushesOf(call)).toHaveLength(1);
    expect(await agent.log.count()).toBe(0);

    await openDetail(call);
    expect(await agent.pushButton.count()).toBe(0);
    await pickCompany(call);
    await agent.log.getByRole('button', { name: 'Accept' }).click();
    await agent.note.click();
    await type('Added lat');
    // Follows the last letter without a pause, so a save that took an earlier state of the note
    // would lose letters here.
    await press('Control+Enter');
    await closed();
    // The one entry has become two, contact first and then company, and both carry the same note.
    await entries(call).toMatchObject([
      { entity: atContact(call), note: '<p>Added lat</p>' },
      { entity: atCompany(call), note: '<p>Added lat</p>' },
    ]);
  });

  test('what is entered during the call reaches a slow CRM once, with the last letter', async () => {
    const call = await agent.takeCall();
    // With slow saves, the letters typed last are still on their way when the log is asked to
    // push. That is the moment in which they could be lost.
    const endDelay = app.service.requests.delay(DRAFT_EDITS, 700);
    await agent.openLog(call);
    await type('Chose slate');
    await pickCompany(call);
    await agent.log.getByRole('button', { name: 'Accept' }).click();
    await agent.choose('Outcome', 'Connected');
    await agent.choose('Type', 'Email');
    // Half past midnight on the first days of a month shows a mix-up of time zones: one hour east
    // of UTC, this is still 23:30 on March 6 in UTC. The expected value below is built from local
    // time, with 2 for March because months count from zero, so the browser and the test process
    // must share a time zone.
    await agent.log.getByLabel('Date').fill('2099-03-07');
    await agent.log.getByLabel('Time').fill('00:30');
    await agent.log.getByLabel('Subject').fill('Confirm the slot');
    await agent.note.click();
    // The click may have put the caret anywhere in the text. End makes sure that what follows is
    // appended to it.
    await press('End');

    call.caller.hangUp();
    await agent.pushButton.waitFor();
    // She was writing when the call ended, so nothing counts down.
    expect(await agent.pushButton.textContent()).not.toMatch(/0:0/);
    await type(', wants deliv');
    // The second press comes while the first push may still be under way, and must not start
    // another. The count of pushes below proves it.
    await press('Control+Enter');
    await press('Control+Enter');
    await closed();
    endDelay();

    const texts = { note: '<p>Chose slate, wants deliv</p>', outcome: 'CONNECTED' };
    await entries(call).toMatchObject([
      { entity: atContact(call), ...texts },
      { entity: atCompany(call), ...texts },
    ]);
    // Two entries, but one push: the contact and the company travel together.
    expect(agent.pushesOf(call)).toHaveLength(1);
    expect(tasksOf(call)).toMatchObject([
      {
        type: 'EMAIL',
        title: 'Confirm the slot',
        content: expect.stringContaining(call.name),
        dueAt: new Date(2099, 2, 7, 0, 30).getTime(),
        integrationEntities: [atContact(call), atCompany(call)],
      },
    ]);
  });

  test('a log that was closed during the call is published with its note and task', async () => {
    const call = await agent.takeCall();
    await agent.openLog(call);
    // A task needs a type, and nobody has chosen one.
    await agent.log.getByLabel('Subject').fill('Call back');
    await agent.note.click();
    await type('Short note');
    // Closing takes two steps: the first Escape moves the focus from the note to the panel around
    // it, the second closes the panel. Without the wait between them, the second could still
    // arrive in the note.
    await press('Escape');
    await app.page.locator('[data-slide-over=open]:focus').waitFor();
    await press('Escape');
    await closed();
    call.caller.hangUp();
    await entries(call).toMatchObject([{ note: '<p>Short note</p>' }]);
    expect(tasksOf(call)).toMatchObject([{ type: 'CALL', title: 'Call back' }]);
  });

  test('the shortcut closes the log from its note, and opens it again with what was written', async () => {
    const call = await agent.takeCall();
    const hasCaret = () => agent.log.locator('[contenteditable="true"]:focus').waitFor();
    await press('Control+Alt+Shift+L');
    // Keys go to whatever has the focus, so typing before the caret is there would lose the first
    // letters.
    await hasCaret();
    await type('Moss');
    await press('Control+Alt+Shift+L');
    await closed();
    await press('Control+Alt+Shift+L');
    await hasCaret();
    expect(await agent.note.textContent()).toBe('Moss');
    call.caller.hangUp();
    await agent.pushButton.click();
    await closed();
  });

  test('a log has the caret after the question about the note of an older call', async () => {
    const older = await agent.takeCall();
    older.caller.hangUp();
    await openDetail(older);
    await agent.note.click();
    await type('Moss');
    const call = await agent.takeCall();
    const saveOlder = app.page.getByRole('dialog').getByRole('button', { name: 'Save & close' });
    // Both run side by side, because the new call's log has to wait for the answer to the question
    // about the older note. Awaiting openLog alone first could wait for a dialog that nobody
    // answers.
    await Promise.all([agent.openLog(call), saveOlder.click()]);
    // Typed without a click on purpose: the text arrives only if the new log took the caret after
    // the dialog had closed.
    await type('Slate');
    call.caller.hangUp();
    await agent.pushButton.click();
    await closed();
    await entries(older).toMatchObject([{ note: '<p>Moss</p>' }]);
    await entries(call).toMatchObject([{ note: '<p>Slate</p>' }]);
  });

  test('a call that is handed on is logged once, at the customer', async () => {
    const call = await agent.takeCall();
    await agent.openLog(call);
    await type('Handed on');
    await agent.card.getByRole('button', { name: 'Transfer', exact: true }).click();
    await app.page.getByRole('dialog').getByRole('combobox').fill('600');
    // Enter takes the option that is offered, so it must wait until one can be chosen.
    await app.page.getByRole('option', { name: '600', disabled: false }).first().waitFor();
    await press('Enter');
    await app.page.getByRole('dialog').waitFor({ state: 'detached' });
    // The target has to have answered before the agent leaves, or there would be nobody to hand
    // the caller to.
    await expect.poll(() => pbx.getCall(app.service)?.call.transfer?.legs.TARGET.isAnswered).toBe(true);
    await agent.card.getByRole('button', { name: /^(Connect|Transfer & leave)$/ }).click();
    await closed();
    // The caller is still on the line here. The entry has to come when the agent leaves the call,
    // not when the customer hangs up, and the hang-up at the end only cleans up.
    await entries(call).toMatchObject([
      { entity: atContact(call), state: 'CONNECTED', note: '<p>Handed on</p>' },
    ]);
    expect(agent.pushesOf(call)).toHaveLength(1);
    call.caller.hangUp();
  });

  test('a reload in mid-call and mid-word loses nothing', async () => {
    const call = await agent.takeCall();
    await agent.openLog(call);
    await agent.choose('Type', 'Call');
    await pickCompany(call);
    await agent.log.getByRole('button', { name: 'Accept' }).click();
    await agent.note.click();
    await type('Cut of');
    // Straight after the last letter, with no wait for a save, so the draft has to survive the
    // reload whether or not the service has it yet.
    await app.page.reload();
    call.caller.hangUp();
    await entries(call).toMatchObject([
      { entity: atContact(call), note: '<p>Cut of</p>' },
      { entity: atCompany(call), note: '<p>Cut of</p>' },
    ]);
    // The task is polled by itself, since it need not arrive together with the entries.
    await expect.poll(() => tasksOf(call)).toMatchObject([{ type: 'CALL' }]);
    // The reloaded page has to register with the PBX again, or the next test would ring in vain.
    await expect.poll(() => pbx.isReady(app.service)).toBe(true);
  });

  test('a refused push gets through after a reload, and its task is not doubled', async () => {
    const call = await agent.takeCall();
    await agent.openLog(call);
    await agent.choose('Type', 'Call');
    // Starts after the type has been chosen and before the note is written, so the task is already
    // set when the push fails.
    const endRefusal = refusePushes();
    await agent.note.click();
    await type('Outage');
    call.caller.hangUp();
    await agent.pushButton.click();
    await app.page.getByText('Data could not be saved.').waitFor();
    endRefusal();
    await app.page.reload();
    // Nobody clicks anything after the reload: the page has to remember the failed push and repeat
    // it by itself.
    await entries(call).toMatchObject([{ note: '<p>Outage</p>' }]);
    expect(tasksOf(call)).toHaveLength(1);
  });

  // Only the classic PBX has the request that is held, so that the other window still rings.
  test.skipIf(pbx === zel)('of two windows, the one that took the call logs it', async () => {
    const other = await app.context.newPage();
    onTestFinished(() => other.close());
    await other.goto(app.service.url);
    // Both windows must be registered before the call comes, otherwise it might ring in just one
    // of them.
    await expect.poll(() => pbx.countWindows(app.service)).toBe(2);
    await seeInbox(other);
    const otherCard = cardOf(other);
    const release = app.service.requests.hold('PATCH /gateway/call');
    // The two waits must overlap: the request stays held until the other window shows that it
    // rings. The release sits in finally, so that a window that never rings fails the test instead
    // of leaving the request held.
    const [call] = await Promise.all([
      agent.takeCall(),
      otherCard.getByRole('button', { name: 'Accept' }).waitFor().finally(release),
    ]);
    await otherCard.waitFor({ state: 'detached' });
    await agent.openLog(call);
    await agent.choose('Type', 'Call');
    await pickCompany(call);
    await agent.log.getByRole('button', { name: 'Accept' }).click();
    call.caller.hangUp();
    await agent.pushButton.click();
    await entries(call).toMatchObject([{ entity: atContact(call) }, { entity: atCompany(call) }]);
    expect(agent.pushesOf(call)).toHaveLength(1);
    expect(tasksOf(call)).toHaveLength(1);
  });

  test('a log whose window crashes in mid-call is sent by another, which left it alone before', async () => {
    const page = await app.context.newPage();
    onTestFinished(() => page.close());
    await page.goto(app.service.url);
    await expect.poll(() => pbx.countWindows(app.service)).toBe(2);
    await seeInbox(page);
    // An agent of its own for the second page. The helpers for typing use the shared page's
    // keyboard, which is why the text below goes through this page's own.
    const writer = new Agent(pbx, app.service, page);
    const call = await writer.takeCall();
    await writer.openLog(call);
    await page.keyboard.type('Cut of');
    const devTools = await app.context.newCDPSession(page);
    // Not awaited, because a page that has crashed can't be counted on to answer. The rejection is
    // swallowed, as it would otherwise surface as an unhandled error of the run.
    void devTools.send('Page.crash').catch(() => {});
    call.caller.hangUp();
    await entries(call).toMatchObject([{ entity: atContact(call), note: '<p>Cut of</p>' }]);
    // The count is taken at the service and covers all windows, so a push from each of the two
    // would show here as 2.
    expect(agent.pushesOf(call)).toHaveLength(1);
  });

  test('a push that an outage has stopped gets through by itself once that is over', async () => {
    const call = await agent.takeCall();
    // Refusing the health check as well is what makes the page consider itself offline, as opposed
    // to a push that merely fails.
    const endOutage = app.service.requests.refuse('GET /gateway/health');
    onTestFinished(endOutage);
    const endRefusal = refusePushes();
    call.caller.hangUp();
    const notice = app.page.getByText(`Call Log (${call.name})`);
    await notice.waitFor();
    await app.page.getByText('You are offline.').waitFor();
    // Pushes are let through before the health check, so the retry that follows the recovery can't
    // run into the refusal again.
    endRefusal();
    endOutage();
    await entries(call).toHaveLength(1);
    await notice.waitFor({ state: 'detached' });
  });

  test('a refused push is tried again before its user signs out, and its notice goes with them', async () => {
    const call = await agent.takeCall();
    const endRefusal = refusePushes();
    call.caller.hangUp();
    const notice = app.page.getByText(`Call Log (${call.name})`);
    await notice.waitFor();
    endRefusal();
    // Nobody signs in again afterwards, so this has to stay the last test of its block.
    await signOut(app.page);
    await app.page.getByRole('button', { name: 'Login' }).waitFor();
    await notice.waitFor({ state: 'detached' });
    await entries(call).toHaveLength(1);
  });
});

describe('the review after a call', () => {
  beforeAll(async () => {
    // With this setting a log opens after a call by itself and counts down on its push button, so
    // tests here have to stop the countdown, save, or wait for it to end.
    ({ app, agent } = await startAgent(zel, { reviewsEveryCall: true }));
  });
  afterAll(() => app.close());

  const countsDown = (from: RegExp) => agent.pushButton.getByText(from).waitFor();
  const channel = `Accounts/${zel.accountId}/channels/${zel.channelId}`;
  // Deletes the event through the API as another user. The wait afterwards matters: only when the
  // event has left this page's thread does the page know of the deletion.
  async function deleteElsewhere(sessionId: string) {
    const colleague = await Client.signIn(app.service, 'mats-olsen');
    await colleague.ask(`DELETE /api/v3/channels/own-w101/events/${sessionId}`);
    await app.page.locator(`[data-thread-event="${sessionId}"]`).waitFor({ state: 'detached' });
  }
  // Reads the stored document past the page. Undefined means that nothing has been written for the
  // call.
  const notesOf = (sessionId: string) => app.service.documents.get(`${channel}/call-logs/${sessionId}`);
  // While the countdown runs, the label starts with the time, so only a stopped one matches
  // exactly.
  const isPaused = () => agent.pushButton.getByText('Save & close', { exact: true }).waitFor();
  /** As soon as the note has the caret, from inside the page: a key from outside may come after the countdown. */
  const stopByWriting = (text: string) =>
    app.page.waitForFunction((text) => {
      const button = document.querySelector('[data-cy="push-to-crm-overlay"] button');
      const hasCaret = document.activeElement?.matches('[contenteditable="true"]');
      // Evaluated again and again in the page until it is truthy. The text comes last, so nothing
      // is inserted before the note has the caret and the button shows a time. execCommand returns
      // true once it has inserted the text, which ends the polling, so the text goes in once. It
      // also raises input events, which the editor needs in order to notice the change.
      return (
        hasCaret && button?.textContent?.startsWith('0:') && document.execCommand('insertText', false, text)
      );
    }, text);

  test('counts down, pushes, and asks how the call sounded', async () => {
    // Overwrites what earlier calls have left under this key, since the question is expected after
    // this very call.
    await app.page.evaluate(() => localStorage.setItem('call-rating-state', 'null'));
    const call = await agent.takeCall();
    // Watched from inside the page: a look from outside may come seconds late.
    const start = await app.page.evaluateHandle(() => ({
      time: new Promise((resolve) => {
        // The promise is wrapped in an object, because evaluateHandle would wait for a bare one,
        // and the caller hangs up only afterwards. The first time that appears settles it: "0:10"
        // is kept, and a later "0:09" changes nothing.
        new MutationObserver(() => {
          const time = document
            .querySelector('[data-cy="push-to-crm-overlay"] button')
            ?.textContent?.match(/^0:\d\d/);
          if (time) resolve(time[0]);
        }).observe(document.body, { subtree: true, childList: true, characterData: true });
      }),
    }));
    call.caller.hangUp();
    expect(await start.evaluate(({ time }) => time)).toBe('0:10');
    await app.page.waitForURL(new RegExp(`call-rating.*callId=${call.sessionId}`));
    await entries(call).toMatchObject([{ entity: atContact(call), state: 'CONNECTED' }]);
    expect(agent.pushesOf(call)).toHaveLength(1);
    await app.page.getByRole('dialog').waitFor();
    await press('Escape');
    await app.page.getByRole('dialog').waitFor({ state: 'detached' });
  });

  test('of an outgoing call that is too short reaches the CRM only when somebody saves it', async () => {
    const { page, service } = app;
    const setMinimum = (loggedCallDuration: number) =>
      service.documents.update(`users/${zel.uid}`, { loggedCallDuration });
    setMinimum(60);
    // Back to zero, or the short calls of the later tests would not be logged by themselves
    // either.
    onTestFinished(() => setMinimum(0));
    const outgoing = () => service.pendrel.crms.callEntries().filter(({ direction }) => direction === 'OUT');
    const callShortly = async () => {
      await page.getByRole('button', { name: /Start call/ }).click();
      await page.locator('#omnibar-input').fill('Dolores');
      await page.getByRole('option', { name: /Dolores Whitfield/, selected: true }).click();
      // A running timer shows that the call was connected, so it is its length that keeps it out
      // of the CRM.
      await agent.card
        .getByText(/00:\d\d/)
        .first()
        .waitFor();
      await agent.card.getByRole('button', { name: 'Hangup call' }).click();
      await agent.log.getByText('This call will not be automatically logged.').waitFor();
    };
    // The first of the two calls is left to close by itself, the second is saved by hand.
    await callShortly();
    await closed();
    await callShortly();
    await agent.pushButton.click();
    await expect.poll(outgoing).not.toEqual([]);
    // Counts calls, not entries, because one call may have several. Two ids would mean that the
    // call nobody saved got through as well.
    expect(new Set(outgoing().map(({ sessionId }) => sessionId)).size).toBe(1);
  });

  test('stops for somebody who writes, and asks before it loses a text', async () => {
    const call = await agent.takeCall();
    const endRefusal = refusePushes();
    call.caller.hangUp();
    await stopByWriting('Do not');
    await type(' lose this');
    await isPaused();
    await agent.log.getByRole('heading', { name: 'Call Details' }).waitFor();
    const close = agent.log.getByRole('button', { name: 'Close', exact: true });
    // Closing the log and signing out both have to ask first. Continue editing leaves everything
    // as it was, so the second way starts from the same state as the first.
    for (const leave of [() => close.click(), () => signOut(app.page)]) {
      await leave();
      await app.page.getByRole('button', { name: 'Continue editing' }).click();
      // The account menu may still be closing too.
      await expect.poll(() => app.page.getByRole('dialog').count()).toBe(0);
    }

    await agent.pushButton.click();
    await app.page.getByText('Data could not be saved.').waitFor();
    await expect.poll(() => agent.note.textContent()).toBe('Do not lose this');
    await agent.log.locator('[contenteditable="true"]:focus').waitFor();
    endRefusal();
    // Keeps the push under way while the log is closed. The text has already been handed over by
    // then, so this time no question may come.
    const release = app.service.requests.hold(DRAFT_EDITS);
    await agent.pushButton.click();
    await close.click();
    await closed();
    expect(await app.page.getByRole('dialog').count()).toBe(0);
    release();
    await entries(call).toMatchObject([{ note: '<p>Do not lose this</p>' }]);
    expect(app.page.url()).not.toContain('call-rating');
  });

  test('says when it will close, and stays for somebody who goes through it by keyboard', async () => {
    const call = await agent.takeCall();
    call.caller.hangUp();
    await agent.log.getByRole('alert').getByText('closes in 10 seconds').waitFor();
    await agent.log.locator('[contenteditable="true"]:focus').waitFor();
    // Moves the focus without changing the note, so it is the key that stops the countdown and not
    // an edit.
    await press('Shift+Tab');
    await isPaused();
    await agent.pushButton.press('Enter');
    await closed();
  });

  test("leads to the note with the Tab that stops it, from the ended call's card too", async () => {
    const call = await agent.takeCall();
    await agent.openLog(call);
    await agent.card.getByRole('button', { name: 'Hangup call' }).press('Enter');
    // Longer than for somebody who sees it at once.
    await countsDown(/^0:(20|1\d)/);
    await press('Tab');
    await type('Here');
    // The card goes away in the middle of the sentence. If it took the focus along, the second
    // half would be missing from the note.
    await agent.card.waitFor({ state: 'detached' });
    await type(' to stay');
    await agent.pushButton.click();
    await entries(call).toMatchObject([{ note: '<p>Here to stay</p>' }]);
  });

  test('leaves that Tab to the next call when one rings', async () => {
    const call = await agent.takeCall();
    call.caller.hangUp();
    await countsDown(/^0:/);
    // Takes the caret out of the note. From here Tab would lead back to it, as in the test before,
    // if no other call were ringing.
    await agent.log.locator('[contenteditable="true"]:focus').press('Escape');
    const next = await zel.ring(app.service);
    await agent.card.getByRole('button', { name: 'Decline' }).waitFor();
    await press('Tab');
    await isPaused();
    await agent.card.locator('section:focus').waitFor();
    next.hangUp();
    await agent.pushButton.click();
    await closed();
  });

  const hasCaret = () => agent.log.locator('[contenteditable="true"]:focus').waitFor();
  // The functions in the rows run only inside the test. The agent does not exist yet when the rows
  // are built, so they must not touch it earlier.
  test.each([
    ['at once', false, () => agent.log.waitFor()],
    ['when its note has the caret already', false, hasCaret],
    ['when its note has had the caret since the call', true, () => agent.pushButton.waitFor()],
  ])('leaves the keys to the next call that rings %s', async (_when, isOpenInCall, untilThen) => {
    const call = await agent.takeCall();
    if (isOpenInCall) await agent.openLog(call);
    call.caller.hangUp();
    await untilThen();
    await zel.ring(app.service);
    await agent.card.getByRole('button', { name: 'Accept', exact: true }).waitFor();
    await agent.note.waitFor();
    const timer = agent.card.getByText(RUNNING_TIMER);
    // Presses the key anew at each poll until the timer shows that the call was accepted, as the
    // first press may come too early. A press that went into the note instead would leave an "a"
    // there, which the next check rules out.
    await expect.poll(() => press('a').then(() => timer.count())).toBeGreaterThan(0);
    expect(await agent.note.textContent()).toBe('');
    await agent.card.getByRole('button', { name: 'Hangup call' }).click();
    await agent.pushButton.click();
    await closed();
  });

  test('keeps the field in sight in which somebody is writing when it comes, in a low window', async () => {
    const size = app.page.viewportSize()!;
    onTestFinished(() => app.page.setViewportSize(size));
    await app.page.setViewportSize({ width: 640, height: 400 });
    const call = await agent.takeCall();
    await agent.openLog(call);
    const field = agent.log.getByPlaceholder('Details about the task');
    await field.pressSequentially('Send');
    const showsWhole = () =>
      field.evaluate((element) => {
        // Probes what lies on top just inside the upper and lower edge. A field from 100 to 160 is
        // probed at 103 and 157. Something that covers it gives another element, and a point
        // outside the window gives null, so both count as not shown.
        const { x, top, bottom } = element.getBoundingClientRect();
        return [top, bottom].every(
          (y, end) => document.elementFromPoint(x + 9, y + (end ? -3 : 3)) === element,
        );
      });
    call.caller.hangUp();
    await agent.pushButton.waitFor();
    await expect.poll(showsWhole).toBe(true);
    // The layout changes twice, when the review comes and when the card leaves, so the field is
    // checked after each.
    await agent.card.waitFor({ state: 'detached' });
    await expect.poll(showsWhole).toBe(true);
    await agent.pushButton.click();
    await closed();
  });

  test('is pushed from its own window alone, and before its user signs out in another', async () => {
    const call = await agent.takeCall();
    call.caller.hangUp();
    await stopByWriting('Typed');
    await type(' last');
    const other = await app.context.newPage();
    onTestFinished(() => other.close());
    await other.goto(threadOf(call));
    const event = other.locator(`[data-thread-event="${call.sessionId}"]`);
    // The log is still being written in the first window. The click here may only turn the button
    // off, and the push itself is left to that window.
    await event.getByRole('button', { name: 'Push to CRM', disabled: false }).click();
    await event.getByRole('button', { name: 'Push to CRM', disabled: true }).waitFor();
    expect(agent.pushesOf(call)).toEqual([]);
    await signOut(other);
    await other.getByRole('dialog').getByRole('button', { name: 'Log out' }).click();
    await other.getByRole('button', { name: 'Login' }).waitFor();
    await entries(call).toMatchObject([{ note: '<p>Typed last</p>' }]);
    expect(agent.pushesOf(call)).toHaveLength(1);
    // Signing out in one window has ended the session in the other too. The next test needs a user
    // who is signed in, registered with the PBX and looking at the inbox.
    await signInAs(app.page, zel.user);
    await expect.poll(() => zel.isReady(app.service)).toBe(true);
    await seeInbox(app.page);
  });

  test('leaves nothing in the browser of somebody who signs out in mid-call', async () => {
    const call = await agent.takeCall();
    await agent.openLog(call);
    await type('Before I go');
    await signOut(app.page);
    await app.page.getByRole('dialog').getByRole('button', { name: 'Log out' }).click();
    await app.page.getByRole('button', { name: 'Login' }).waitFor();
    // Serializes the whole storage, so the text is found under whatever key it might have been
    // left.
    expect(await app.page.evaluate(() => JSON.stringify(localStorage))).not.toContain('Before');
    // The caller never hangs up here, so signing out alone has to bring the entry to the CRM.
    await entries(call).toMatchObject([{ note: '<p>Before I go</p>' }]);
    await signInAs(app.page, zel.user);
    await expect.poll(() => zel.isReady(app.service)).toBe(true);
    await seeInbox(app.page);
  });

  test('keeps what is added to its note on another computer, and puts nothing older in its place', async () => {
    const call = await agent.takeCall();
    await agent.openLog(call);
    const path = `${channel}/call-logs/${call.sessionId}`;
    const isStored = (content: string) =>
      expect.poll(() => app.service.documents.get(path)).toMatchObject({ note: { content } });
    // Changes the document past the page, as another computer would, and waits until the page
    // shows the news. Without that wait, the page might go on from the older state and the merge
    // would not be tested.
    const storeElsewhere = async (content: string, news: string) => {
      app.service.documents.update(path, { 'note.content': content });
      await app.page.locator('[data-thread-event]').getByText(news, { exact: true }).waitFor();
    };
    await type('H');
    await isStored('<p>H</p>');
    const release = app.service.requests.hold(DRAFT_EDITS);
    await type('er');
    // Makes sure that "Her" has been sent and is being held before the other change is stored, so
    // the two really cross.
    await expect
      .poll(() => app.service.requests.received(DRAFT_EDITS).at(-1)?.body)
      .toMatchObject({ note: '<p>Her</p>' });
    await storeElsewhere('<p>H</p><p>There</p>', 'There');
    release();
    // Both started from "H": here it became "Her", elsewhere a second line was added. The result
    // has to keep both changes, although the held request carried only the first line.
    await isStored('<p>Her</p><p>There</p>');

    call.caller.hangUp();
    await agent.pushButton.waitFor();
    await type('e');
    await isStored('<p>Here</p><p>There</p>');
    // The first line comes back in its older form, "Her", while this page already has "Here". The
    // own newer line has to stay, and only the second is taken over.
    await storeElsewhere('<p>Her</p><p>There, too</p>', 'There, too');
    await agent.pushButton.click();
    await entries(call).toMatchObject([{ note: '<p>Here</p><p>There, too</p>' }]);
  });

  test('has each line of its note once, also later, though the platform stores other tags than it gets', async () => {
    const { callLogs } = app.service.pendrel;
    // Bound before the spy takes its place, so the replacement can still call the real method
    // without calling itself.
    const edit = callLogs.edit.bind(callLogs);
    const cleaning = vi.spyOn(callLogs, 'edit').mockImplementation((person, { note, ...draft }) => {
      // Turns both tags of a pair, as "strong>" ends the opening and the closing one alike:
      // "<strong>Slate</strong>" becomes "<b>Slate</b>". Links keep nothing but their href.
      const cleaned = note?.replaceAll('strong>', 'b>').replaceAll(/<a [^>]*(href="[^"]*")[^>]*>/g, '<a $1>');
      // An edit that carries no note is passed on without one, so it does not touch the stored
      // note.
      edit(person, { ...draft, ...(cleaned && { note: cleaned }) });
    });
    onTestFinished(() => cleaning.mockRestore());
    const call = await agent.takeCall();
    await agent.openLog(call);
    await type('See www.example.com for it');
    await press('Enter');
    await press('Control+B');
    await type('Slate');
    const link = '<p>See <a href="http://www.example.com">www.example.com</a> for it</p>';
    const path = `${channel}/call-logs/${call.sessionId}`;
    await expect
      .poll(() => app.service.documents.get(path))
      .toMatchObject({ note: { content: `${link}<p><b>Slate</b></p>` } });
    // Typed once the stored note differs from what the editor sent. A page that took those tags
    // for somebody else's change would merge them in and repeat lines.
    await type(' grey');
    call.caller.hangUp();
    await agent.pushButton.click();
    await closed();
    await entries(call).toMatchObject([{ note: `${link}<p><b>Slate grey</b></p>` }]);

    await app.page.goto(threadOf(call));
    await openDetail(call);
    await agent.note.getByText('Slate grey').click();
    await press('End');
    await type(' it is');
    await agent.pushButton.click();
    await closed();
    await entries(call).toMatchObject([{ note: `${link}<p><b>Slate grey it is</b></p>` }]);
  });

  test("gives way to the next call's log, and a refused push leads back to it", async () => {
    const first = await agent.takeCall();
    await agent.openLog(first);
    first.caller.hangUp();
    await agent.pushButton.waitFor();
    // The first log has to give way while its push fails, so the text can be reached only through
    // the notice.
    const endRefusal = refusePushes();
    await type('First');
    const second = await agent.takeCall();
    await agent.openLog(second);
    await type('Second');
    await app.page.getByText(`Call Log (${first.name})`).waitFor();
    endRefusal();
    second.caller.hangUp();
    await agent.pushButton.click();
    await closed();

    await app.page.getByRole('button', { name: 'Show', exact: true }).click();
    await agent.note.getByText('First').waitFor();
    await agent.pushButton.click();
    await closed();
    await entries(first).toMatchObject([{ entity: atContact(first), note: '<p>First</p>' }]);
    await entries(second).toMatchObject([{ entity: atContact(second), note: '<p>Second</p>' }]);
  });

  test.each([
    ['once it is saved', () => agent.pushButton.click()],
    ['after a reload', () => app.page.reload()],
  ])(
    'of a call that a colleague has deleted reaches the CRM %s, with the right times',
    async (_when, end) => {
      const call = await agent.takeCall();
      call.caller.hangUp();
      await stopByWriting('Sl');
      await type('ate');
      await deleteElsewhere(call.sessionId);
      await end();
      await entries(call).toMatchObject([{ note: '<p>Slate</p>', direction: 'IN', state: 'CONNECTED' }]);
      const [entry] = agent.entriesOf(call);
      // Strictly later, so an entry that got the time of the push for both would fail. The event
      // that held the times has already been deleted.
      expect(entry!.endTime).toBeGreaterThan(entry!.startTime!);
      // Pushing must not bring the deleted call's document back.
      expect(notesOf(call.sessionId)).toBeUndefined();
      // After a reload the page has to register again before the next test can ring. When the log
      // was saved, this holds at once.
      await expect.poll(() => zel.isReady(app.service)).toBe(true);
      await seeInbox(app.page);
    },
  );

  describe('of a deleted call that no CRM gets', () => {
    async function reviewStranger(sessionId: string) {
      // Rings directly and not through takeCall, because the test wants to set the session id
      // itself.
      const caller = await zel.ring(app.service, { sessionId });
      await agent.card.getByRole('button', { name: 'Accept', exact: true }).click();
      // Hanging up before the answer would make it a missed call.
      await caller.answered;
      caller.hangUp();
      await stopByWriting('Moss');
    }
    const close = () => agent.log.getByRole('button', { name: 'Close', exact: true }).click();
    async function discard() {
      await close();
      await app.page.getByRole('button', { name: 'Discard changes' }).click();
      await closed();
    }
    const showAgain = () => app.page.getByRole('button', { name: 'Show', exact: true }).click();

    test('is written nowhere, and stays until its user discards it', async () => {
      await reviewStranger('stranger');
      await deleteElsewhere('stranger');
      await agent.log.getByText('Not Found').waitFor();
      await type(' green');
      expect(await agent.pushButton.count()).toBe(0);

      // Another call's log takes the place of this one and is saved in the usual way. The unsaved
      // text has to outlast that and come back through Show.
      const next = await agent.takeCall();
      await agent.openLog(next);
      next.caller.hangUp();
      await agent.pushButton.click();
      await closed();
      await showAgain();
      await agent.note.getByText('Moss green').waitFor();
      await discard();
      expect(notesOf('stranger')).toBeUndefined();
    });

    test('is not written later either, when it was deleted after a refused push', async () => {
      await reviewStranger('refused');
      const endRefusal = refusePushes();
      await type(' green');
      await close();
      await app.page.getByRole('dialog').getByRole('button', { name: 'Save & close' }).click();
      await app.page.getByText('Data could not be saved.').waitFor();
      // Deleted while the failed push is still waiting, so the retry meets a call that is gone. It
      // has to give up without writing the note.
      await deleteElsewhere('refused');
      endRefusal();
      await app.page.getByRole('button', { name: 'Try again' }).click();
      await app.page.getByRole('button', { name: 'Try again' }).waitFor({ state: 'detached' });
      await showAgain();
      await agent.log.getByText('Not Found').waitFor();
      await discard();
      expect(notesOf('refused')).toBeUndefined();
    });
  });

  test("stays away from somebody who types in an older call's note: the call is published at once", async () => {
    const older = await agent.takeCall();
    await agent.openLog(older);
    older.caller.hangUp();
    await agent.pushButton.click();
    await closed();
    const call = await agent.takeCall();
    await app.page.goto(threadOf(older));
    await openDetail(older);
    await agent.note.click();
    await type('In mid');
    call.caller.hangUp();
    // The call is published while the older note is half written. The rest of the word arrives
    // only if nothing has taken the caret meanwhile.
    await entries(call).toHaveLength(1);
    await type('-word and on');
    await agent.pushButton.click();
    await closed();
    await entries(older).toMatchObject([{ note: '<p>In mid-word and on</p>' }]);
  });

  test('in a contact center runs as long as the follow-up, and stops when that is extended', async () => {
    const call = await agent.takeCall('service-hotline');
    const avatar = app.page.locator('[data-avatarmenu]');
    await avatar.getByText('In a call').waitFor();
    call.caller.hangUp();
    // Between 0:30 and 0:59, well above the usual 0:10, so the time comes from the follow-up.
    await countsDown(/^0:[3-5]\d /);
    await avatar.getByText(/follow-up/i).waitFor();
    // Moves the end of the follow-up to two minutes from now, which has to stop the countdown that
    // was set for the earlier end.
    const zelPbxStatusValidUntil = new Date(Date.now() + 120_000);
    app.service.documents.update(`Accounts/${zel.accountId}/webusers/${zel.webUserId}`, {
      zelPbxStatusValidUntil,
    });
    await isPaused();
    await agent.pushButton.click();
    await entries(call).toHaveLength(1);
  });

  test('that a reload cuts off is pushed as it stands, and the inbox shows that the CRM fails', async () => {
    const call = await agent.takeCall();
    await agent.openLog(call);
    await agent.choose('Type', 'Email');
    await agent.note.click();
    call.caller.hangUp();
    await agent.pushButton.waitFor();
    await type('Before the reloa');
    // Entries fail from here on, while the task still gets through. That makes it possible to see
    // that the reload did push the log.
    app.service.pendrel.crms.failing.add(zel.crm);
    // The computer's clock is ten minutes slow.
    await app.page.evaluate(() => {
      // The changed clock is gone after the reload. Times that the old page took from it lie
      // 600,000 ms before those that the new page reads.
      const { now } = Date;
      Date.now = () => now() - 600_000;
    });
    await app.page.reload();
    await expect
      .poll(() => tasksOf(call))
      .toMatchObject([{ type: 'EMAIL', integrationEntities: [atContact(call)] }]);

    await openDetail(call);
    await agent.log.getByText('could not be pushed').waitFor();
    // The failed push must leave no entry, so the one that is expected below can only come from
    // the push by hand.
    expect(agent.entriesOf(call)).toEqual([]);
    app.service.pendrel.crms.failing.clear();
    await agent.pushButton.click();
    await entries(call).toMatchObject([{ entity: atContact(call), note: '<p>Before the reloa</p>' }]);
  });

  test("never opens in a CRM's frame: the call is published at once, with what was typed", async () => {
    const { context, service } = app;
    // Serves a page of the same origin whose only content is the app in a frame.
    await context.route('**/crm.html', (route) =>
      route.fulfill({
        contentType: 'text/html',
        body: '<iframe src="/" width="1200" height="800"></iframe>',
      }),
    );
    await app.page.close();
    // The old page has to be gone from the PBX first, or the wait for the new one would be met by
    // the old registration.
    await expect.poll(() => zel.isReady(service)).toBe(false);
    // The shared page and agent are replaced and not put back, so this test has to stay the last
    // one. The keyboard belongs to the page but reaches the focused frame, so the typing helpers
    // still work, while the agent needs the frame to find its elements.
    app.page = await context.newPage();
    await app.page.goto(`${service.url}/crm.html`);
    await expect.poll(() => zel.isReady(service)).toBe(true);
    agent = new Agent(zel, service, app.page, app.page.frameLocator('iframe'));

    const call = await agent.takeCall();
    await agent.openLog(call);
    await type('From the frame');
    call.caller.hangUp();
    await closed();
    await entries(call).toMatchObject([{ note: '<p>From the frame</p>' }]);
    expect(agent.pushesOf(call)).toHaveLength(1);
  });
});
