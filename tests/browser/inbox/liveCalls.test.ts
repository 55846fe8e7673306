/*
 * Plays live calls through a real browser page and checks three things against each other: the
 * rows of the inbox, the thread beside them and the documents stored in the service. The whole set
 * runs once for each of two PBXs. Within a run the tests share one app and one driver, so each
 * test seeds its own documents before it opens the inbox, then rings, and ends its calls before
 * the next test begins. Most expectations poll, because page and store follow the PBX with a
 * delay.
 */
import { afterAll, beforeAll, describe, expect, test } from 'vitest';
import { getContacts } from '@/service/demo/contacts';
import { cardOf, classic, zel } from '../calls/pbxs';
import { type RunningApp, startApp } from '../harness';
import { InboxDriver } from './InboxDriver';

describe.each([
  { ...zel, kind: 'zel', channelId: 'werkstatt', ownNumber: '+494066969150', caller: '+4940555123' },
  { ...classic, kind: 'classic', caller: '+441174960999' },
])('on the $kind PBX', ({ user, uid, accountId, channelId, ownNumber, caller, ...pbx }) => {
  let app: RunningApp;
  let inbox: InboxDriver;

  beforeAll(async () => {
    app = await startApp({ user });
    inbox = new InboxDriver(app.page, app.service, accountId, channelId);
  });
  afterAll(() => app.close());

  // Polls until the PBX reports ready before placing the call. The returned leg is the caller's
  // side, which the test must hang up itself.
  const ring = async (from: string) => {
    await expect.poll(() => pbx.isReady(app.service)).toBe(true);
    return pbx.ring(app.service, { from, ownNumber, channelId });
  };
  const accept = () => app.page.getByRole('button', { name: 'Accept' }).click();
  // Gives the first stored document whose id is not listed, so a test must name every id it
  // already knows. It reads the store once without waiting, and throws if there is no new document
  // yet.
  const newId = (...known: string[]) =>
    app.service.documents.list(inbox.path).find(({ id }) => !known.includes(id))!.id;
  // Resolves at once when there is no Mute button, so it only tells the end of a call that has
  // been connected before.
  const callIsOver = () => app.page.getByRole('button', { name: 'Mute' }).waitFor({ state: 'detached' });

  test('an accepted call takes over its row, settles the open calls, and is summarised', async () => {
    inbox.seed({ other: { from: 'anonymous', open: true }, missed: { from: caller, open: true } });
    await inbox.open();
    // Focus is put on the row that is about to be replaced, to check below that it moves to the
    // new call's row instead of being lost.
    await app.page.locator('#missed').focus();
    const leg = await ring(caller);
    const id = newId('other', 'missed');
    await expect.poll(inbox.rowIds).toEqual([id, 'other']);
    await inbox.row(id).locator('button:focus').waitFor();
    await inbox.row(id).locator('[data-inbox-badge]').waitFor();
    await inbox.row(id).getByText('incoming, Ringing').waitFor();

    await accept();
    await inbox.row(id).getByText('incoming, call connected').waitFor();
    await inbox.row(id).locator('[data-inbox-badge]').waitFor({ state: 'detached' });
    await expect.poll(inbox.threadIds).toEqual([id, 'missed']);
    await expect.poll(() => inbox.stored(id)?.owner).toBeTruthy();
    // Whether the running call is open shows only at its end, so the one before is marked.
    await inbox.thread.getByRole('button', { name: 'Mark open' }).click();
    await inbox.event('missed').getByText('Open').waitFor();
    // Undoes the marking as open above, so that the earlier call is settled again for the final
    // check of the store.
    await inbox.thread.getByRole('button', { name: 'Mark done' }).click();
    await inbox.event(id).getByText('Incoming call').click();
    const log = app.page.locator('[data-slide-over=open]');
    await log.getByRole('textbox', { name: /note/ }).waitFor();
    // Without exact, the name would also match longer labels that contain "Close".
    await log.getByRole('button', { name: 'Close', exact: true }).click();
    leg.hangUp();
    await inbox.event(id).getByRole('heading', { name: 'Summary' }).waitFor();
    expect(await inbox.rowIds()).toEqual([id, 'other']);
    // The anonymous call stays unresolved: the accepted call settles only the one from the same
    // caller.
    expect([id, 'missed', 'other'].map((each) => inbox.stored(each)?.unresolved)).toEqual([
      false,
      false,
      true,
    ]);
  });

  test('a call leaves the thread of its caller where it has been scrolled to', async () => {
    const ids = Array.from({ length: 18 }, (_, index) => `call-${index}`);
    inbox.seed(Object.fromEntries(ids.map((id) => [id, { from: caller }])));
    await inbox.open();
    await inbox.row('call-0').click();
    await inbox.event('call-17').scrollIntoViewIfNeeded();
    // Rounding keeps fractions of a pixel from failing the comparison. The position is relative to
    // the viewport, so it changes if the thread scrolls or content above pushes the event.
    const getPlace = async () => Math.round((await inbox.event('call-17').boundingBox())!.y);
    const place = await getPlace();

    const leg = await ring(caller);
    // The 18 seeded calls plus the ringing one make 19. Measuring before the new event is in the
    // thread would prove nothing.
    await expect.poll(inbox.threadIds).toHaveLength(19);
    expect(await getPlace()).toBe(place);
    await accept();
    await app.page.getByRole('button', { name: 'Mute' }).waitFor();
    expect(await getPlace()).toBe(place);
    leg.hangUp();
    await callIsOver();
    await cardOf(app.page).waitFor({ state: 'detached' });
    expect(await getPlace()).toBe(place);
  });

  test('a call whose contact comes late stands in its thread, and settles the calls from their other number', async () => {
    const contact = getContacts(accountId).find(
      ({ isTeam, phoneNumbers }) => !isTeam && phoneNumbers.length === 2,
    )!;
    const [first, second] = contact.phoneNumbers.map(({ e164 }) => e164) as [string, string];
    inbox.seed({ missed: { from: second, open: true } });
    await inbox.open();
    // Must be held before the call rings, so that the call is accepted while its contact is still
    // unknown. Calling answer lets the lookup finish.
    const answer = app.service.requests.hold('/pendrel/contacts.listByPhoneNumber');
    const leg = await ring(first);
    const id = newId('missed');
    await accept();
    await expect.poll(() => inbox.stored(id)?.owner).toBeTruthy();
    answer();
    // The missed call came from the second number and the live one from the first, so only the
    // contact connects them.
    await expect.poll(() => inbox.stored('missed')?.unresolved).toBe(false);
    await inbox.row(id).click();
    await expect.poll(inbox.threadIds).toEqual([id, 'missed']);
    expect(inbox.route()).toBe(`/contact/${contact.source}_${contact.id}`);
    leg.hangUp();
    await callIsOver();
  });

  test('an anonymous call settles and replaces no other, and without AI gets no results', async () => {
    app.service.documents.update(`users/${uid}`, { hasCallTranscription: false, hasCallSummary: false });
    inbox.seed({ other: { from: 'anonymous', open: true } });
    await inbox.open();
    const leg = await ring('anonymous');
    const id = newId('other');
    await accept();
    // The seeded call is anonymous too, yet it stays out of this thread: a withheld number does
    // not identify a caller.
    await expect.poll(inbox.threadIds).toEqual([id]);
    expect(await inbox.rowIds()).toEqual([id, 'other']);
    await expect.poll(() => inbox.stored(id)?.owner).toBeTruthy();
    leg.hangUp();
    await callIsOver();
    await inbox.event(id).getByText('sec.').waitFor();
    expect([inbox.stored('other')?.unresolved, inbox.stored(id)?.documentation]).toEqual([true, undefined]);
  });

  test('a missed call is open, and still listed under Open after a call back in vain', async () => {
    const neverAnswers = '601';
    inbox.seed({});
    await inbox.open();
    await inbox.switchFilter();
    const leg = await ring(neverAnswers);
    const missed = newId();
    await inbox.row(missed).waitFor();
    leg.hangUp();
    await inbox.row(missed).getByText('Missed call').waitFor();

    await inbox.useRowAction(missed, 'Dial');
    // The expected value in the next line is computed just once, before its polling starts, so the
    // second document must already exist here.
    await expect.poll(() => app.service.documents.list(inbox.path)).toHaveLength(2);
    await expect.poll(inbox.rowIds).toEqual([newId(missed)]);
    await app.page.getByRole('button', { name: 'Hangup call' }).click();
    // While the call back runs, its row stands in for the missed call. Once it ends unanswered,
    // the missed call returns to the list.
    await expect.poll(inbox.rowIds).toEqual([missed]);
    await expect.poll(inbox.threadIds).toEqual([newId(missed), missed]);
    await inbox.row(missed).locator('button:focus').waitFor();
    await expect.poll(() => inbox.filter.textContent()).toBe('Open');
  });

  test('among the open calls the thread of the last call stays, until it is done or another is opened', async () => {
    const card = cardOf(app.page);
    const thread = `/number/${caller}`;
    inbox.seed({ missed: { from: caller, open: true }, other: { from: 'anonymous', open: true } });
    await inbox.open();
    await inbox.switchFilter();
    const leg = await ring(caller);
    await accept();
    const id = newId('missed', 'other');
    await expect.poll(inbox.threadIds).toEqual([id, 'missed']);
    await inbox.row('other').click();
    await expect.poll(inbox.threadIds).toEqual(['other']);
    await inbox.row(id).click();
    leg.hangUp();
    await card.waitFor({ state: 'detached' });
    // The ended call is no longer open and drops out of the filtered rows, while its thread stays
    // on display.
    await expect.poll(inbox.rowIds).toEqual(['other']);
    await expect.poll(inbox.threadIds).toEqual([id, 'missed']);
    expect([inbox.route(), await inbox.filter.textContent()]).toEqual([thread, 'Open']);

    // After a call back in vain the missed call is still there to be done.
    inbox.add('again', { from: caller, open: true });
    await inbox.row('again').waitFor();
    await inbox.thread.getByRole('button', { name: 'Dial' }).click();
    await card.getByRole('button', { name: 'Hangup call' }).click();
    await inbox.row('again').waitFor();
    await inbox.thread.getByRole('button', { name: 'Mark done' }).click();
    // With nothing open left in this thread, the view moves on to the remaining open call.
    await expect.poll(inbox.threadIds).toEqual(['other']);
    await card.waitFor({ state: 'detached' });
  });

  test('the voicemail of a short number that calls back joins the thread of the call to it', async () => {
    inbox.seed({ earlier: { from: '607' } });
    await inbox.open();
    await inbox.useRowAction('earlier', 'Dial');
    await app.page.getByRole('button', { name: 'Decline' }).click();
    await inbox.thread.getByText('you called me a moment ago').waitFor();
    // One row holds three events: the seeded call, the call dialled to 607, and the declined call
    // back that left the voicemail.
    expect([inbox.route(), (await inbox.rowIds()).length]).toEqual(['/number/607', 1]);
    expect(await inbox.threadIds()).toHaveLength(3);
  });
});
