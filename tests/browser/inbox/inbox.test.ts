/*
 * Tests the inbox of the built app: how calls are grouped into threads, how marks, filter and
 * counts agree, and what happens when answers are late, refused or cut off. One app is started for
 * the whole file, and the tests work on its single page, so each seeds the calls it needs and
 * undoes what it changes in the service or the network. Most of them seed through InboxDriver,
 * open the inbox, act on page or service, and poll until both show the expected ids. Where timing
 * matters, requests are held or refused by the service instead of being raced.
 */
import { setTimeout as sleep } from 'node:timers/promises';
import { afterAll, afterEach, beforeAll, expect, onTestFinished, test } from 'vitest';
import { setEventRetention } from '@/service';
import { getContacts } from '@/service/demo/contacts';
import { NORDHAUS } from '@/service/demo/people';
import { openProfile, type RunningApp, signInAs, startApp } from '../harness';
import { InboxDriver } from './InboxDriver';

/**
 * Two numbers are needed so that calls from either can be shown to fall into one thread.
 */
const CONTACT = getContacts(NORDHAUS.accountId).find(
  ({ source, phoneNumbers, firstName }) => source === 'HUBSPOT' && firstName && phoneNumbers.length === 2,
)!;
/**
 * Named by position: the first number counts as the office, the second as the mobile.
 */
const [OFFICE, MOBILE] = CONTACT.phoneNumbers.map(({ e164 }) => e164) as [string, string];
const CONTACT_ROUTE = `/contact/HUBSPOT_${CONTACT.id}`;
const STRANGER = '+4940555123';
const DAY_MINUTES = 24 * 60;

/**
 * Spread into a seeded call, these fields turn the default missed call into an answered one.
 */
const ANSWERED = { state: 'FINISHED', terminatedReason: 'HANGUP', establishedAt: new Date() };
/**
 * The key point contains markup that has to appear as plain text. The to-dos use their text as id
 * as well.
 */
const RESULTS = {
  callHeadline: { status: 'success', headline: 'Sample wall' },
  summary: { status: 'success', keyPoints: ['Panels of <60 cm <img src="/tracker.png">'] },
  actionItem: {
    status: 'success',
    items: ['Send samples', 'Draw the wall'].map((text) => ({ id: text, text, checked: false })),
  },
};

let app: RunningApp;
let inbox: InboxDriver;

beforeAll(async () => {
  app = await startApp();
  inbox = new InboxDriver(app.page, app.service, NORDHAUS.accountId, 'werkstatt');
});
// The tests share a page, so one that narrows the window would otherwise change the layout for
// those after it.
afterEach(() => app.page.setViewportSize({ width: 1440, height: 900 }));
afterAll(() => app.close());

const focusedId = () => app.page.evaluate(() => document.activeElement?.id);
const readClipboard = () => app.page.evaluate(() => navigator.clipboard.readText());
/**
 * The count is kept on the channel's own document, one level above its events, hence the path
 * without its last part.
 */
const openCount = () => app.service.documents.get(inbox.path.replace('/inbox-events', ''))?.unresolvedCalls;
const failureNotice = () => app.page.getByText('Something went wrong').first();

test('groups by partner, opens the first thread, and brings any thread back after a reload', async () => {
  // Both numbers of the contact share one row, so d is found in the thread of a and not in the
  // list. The anonymous calls and the one with an empty number stay separate. A call without an
  // end and one with an unknown direction aren't listed, while an unknown summary status does no
  // harm to e.
  inbox.seed({
    a: { from: OFFICE },
    b: { from: 'anonymous' },
    c: { from: '*21#' },
    d: { from: MOBILE, open: true },
    e: { from: 'anonymous', documentation: { summary: { status: 'from the future' } } },
    f: { from: '' },
    running: { from: STRANGER, call: { terminatedAt: null } },
    broken: { from: STRANGER, call: { direction: 'SIDEWAYS' } },
  });
  await inbox.open();
  await expect.poll(inbox.rowIds).toEqual(['a', 'b', 'c', 'e', 'f']);
  await expect.poll(inbox.threadIds).toEqual(['a', 'd']);
  expect(inbox.route()).toBe(CONTACT_ROUTE);
  await expect
    .poll(() => inbox.row('a').innerText())
    .toMatch(new RegExp(`${CONTACT.lastName}.*Missed call\\s+1$`, 's'));

  // The hash sign of *21# has to be encoded in the address. Calls without a usable number have no
  // partner to name, so their route carries the event's id.
  for (const [id, route] of Object.entries({ c: '/number/*21%23', e: '/anonymous/e', f: '/anonymous/f' })) {
    await inbox.row(id).click();
    await expect.poll(inbox.route).toBe(route);
    await app.page.reload();
    await expect.poll(inbox.threadIds).toEqual([id]);
    expect(inbox.route()).toBe(route);
  }
  // A number that belongs to a contact is replaced by the contact's own route.
  await inbox.open(`/number/${MOBILE}`);
  await expect.poll(inbox.route).toBe(CONTACT_ROUTE);
  await inbox.open('/contact/HUBSPOT_0');
  await inbox.thread.getByText('Contact not found').waitFor();
});

test('neither denies the calls nor the colleague that are still to come', async () => {
  const { documents, requests } = app.service;
  const owners = { ours: 'w102', theirs: 'w-left' };
  inbox.seed({ ours: { from: STRANGER }, theirs: { from: STRANGER } });
  // The driver writes an owner only for calls with documentation, so these are set afterwards.
  for (const [id, owner] of Object.entries(owners)) documents.update(`${inbox.path}/${id}`, { owner });
  // Holds the answer until the returned function is called. In between, an unknown owner may just
  // be one who hasn't been loaded yet.
  const sendColleagues = requests.hold(`READ Accounts/${NORDHAUS.accountId}/webusers`);
  await inbox.open(`/number/${STRANGER}`);
  // The page may already know the colleagues from before. After the reload it has to ask for them
  // and meets the held request.
  await app.page.reload();
  await expect.poll(inbox.threadIds).toEqual(['ours', 'theirs']);
  const leftNotice = inbox.thread.getByText('Deactivated user');
  // Checked after both events are shown, so the notice is really absent and not merely waiting for
  // its thread.
  expect(await leftNotice.count()).toBe(0);
  sendColleagues();
  await inbox.event('ours').getByText('Mats Olsen').waitFor();
  await inbox.event('theirs').getByText('Deactivated user').waitFor();

  // The same for calls: the contact has none in this seed, but the page can't know that before the
  // answer.
  const sendCalls = requests.hold(`READ ${inbox.path}`);
  await app.page.goto(`${app.service.url}/#/main/channels/werkstatt/inbox${CONTACT_ROUTE}`);
  await inbox.thread.getByText(CONTACT.lastName!).first().waitFor();
  const emptyNotice = inbox.thread.getByText('There are no calls with this contact yet');
  expect(await emptyNotice.count()).toBe(0);
  sendCalls();
  await emptyNotice.waitFor();
});

test('done and open agree between row, thread and the count of the channel', async () => {
  // Four calls start open. Marking the contact's thread as done settles b and c, which leaves d
  // and the unreadable one, so the channel counts 2 although the list can't show both.
  inbox.seed({
    a: { from: OFFICE },
    b: { from: MOBILE, open: true },
    c: { from: OFFICE, open: true },
    d: { from: STRANGER, open: true },
    unreadable: { from: STRANGER, open: true, call: { direction: 'SIDEWAYS' } },
  });
  await inbox.open();
  await inbox.thread.getByRole('button', { name: 'Mark done' }).click();
  await inbox.thread.getByRole('button', { name: 'Mark open' }).waitFor();
  await expect.poll(openCount).toBe(2);

  // The row stands for three calls, yet its action reopens just the newest of them.
  await inbox.useRowAction('a', 'Mark as open');
  await inbox.event('a').getByText('Open').waitFor();
  expect(['a', 'b', 'c'].map((id) => inbox.stored(id)?.unresolved)).toEqual([true, false, false]);

  // Under Open the thread still holds the contact's whole history, and gives way once it is done.
  await inbox.switchFilter();
  await expect.poll(inbox.rowIds).toEqual(['a', 'd']);
  await expect.poll(inbox.threadIds).toEqual(['a', 'b', 'c']);
  await inbox.event('a').getByText('Missed call').click({ button: 'right' });
  await app.page.getByRole('menuitem', { name: 'Mark as done' }).click();
  await expect.poll(inbox.threadIds).toEqual(['d']);

  // The count falls to 0 afterwards, so this also reaches the unreadable call that has no row.
  await app.page.locator('[data-menu-trigger=private-inbox-markAsResolved]').click();
  await app.page.getByRole('menuitem', { name: 'Mark all as done' }).click();
  await app.page.getByRole('dialog').getByRole('button', { name: 'Mark as done' }).click();
  await inbox.list.getByText('All calls handled').waitFor();
  await expect.poll(inbox.route).toBe('');
  await expect.poll(openCount).toBe(0);

  // A thread that is asked for widens the filter.
  await app.page.goto(
    `${app.page.url()}${CONTACT_ROUTE}`.replace('werkstatt/inbox', 'werkstatt/availability'),
  );
  // Once the list is gone, the rows read below must belong to the new visit.
  await inbox.list.waitFor({ state: 'detached' });
  await app.page.goto(app.page.url().replace('availability', 'inbox'));
  await expect.poll(inbox.rowIds).toEqual(['a', 'd']);
  expect([await inbox.filter.textContent(), inbox.route()]).toEqual(['All', CONTACT_ROUTE]);
  await inbox.switchFilter();
  await inbox.list.getByText('All calls handled').waitFor();
  // The second way to ask for a thread: here the inbox stays open and only its route changes.
  await app.page.goto(`${app.service.url}/#/main/channels/werkstatt/inbox/number/${STRANGER}`);
  await expect.poll(inbox.threadIds).toEqual(['d']);
  await expect.poll(inbox.rowIds).toEqual(['a', 'd']);
});

test('a colleague sees a call marked done; a mark that is refused or made offline is told', async () => {
  const viewport = { width: 1440, height: 900 };
  // A context of its own gives the colleague a separate login and lets one side go offline without
  // the other.
  const context = await openProfile(app.browser, { viewport, locale: 'en-GB' });
  onTestFinished(() => context.close());
  const page = await context.newPage();
  await page.goto(app.service.url);
  await signInAs(page, 'Mats Olsen');
  // Both drivers name the same channel and service, so one seed serves the two pages.
  const own = new InboxDriver(app.page, app.service, NORDHAUS.accountId, 'beratung');
  const his = new InboxDriver(page, app.service, NORDHAUS.accountId, 'beratung');
  own.seed({ a: { from: STRANGER, open: true } });
  await Promise.all([own.open(), his.open()]);
  const toggle = (of: InboxDriver, name: string) => of.thread.getByRole('button', { name });
  // The locator includes the count in the link's description. It therefore stops matching as soon
  // as the count is no longer 1.
  const hisBadge = page.getByRole('link', { name: 'Beratung', description: 'Open: 1' });
  await hisBadge.waitFor();

  await toggle(own, 'Mark done').click();
  await toggle(his, 'Mark open').waitFor();
  await his.row('a').locator('[data-inbox-badge]').waitFor({ state: 'detached' });
  await hisBadge.waitFor({ state: 'detached' });

  // The service is shared, so the refusal is also lifted when the test fails before it gets to
  // allow.
  const allow = app.service.requests.refuse(`WRITE ${own.path}`);
  onTestFinished(allow);
  await toggle(own, 'Mark open').click();
  await failureNotice().waitFor();
  allow();
  await context.setOffline(true);
  await toggle(his, 'Mark open').click();
  await page.getByText('Something went wrong').waitFor();
  // Neither the refused mark nor the offline one has reached the store.
  expect(own.stored('a')?.unresolved).toBe(false);
  // The notice would pass for a later test's.
  await app.page.reload();
});

test('a late lookup shows no row of the channel or filter before', async () => {
  // Each channel gets numbers of its own, so a row's id tells which channel and filter it belongs
  // to.
  inbox.seed({ done: { from: '+4940555201' }, open: { from: STRANGER, open: true } });
  const other = new InboxDriver(app.page, app.service, NORDHAUS.accountId, 'einkauf');
  other.seed({ foreign: { from: '+4940555202' } });
  // Keeps the phone number lookup pending while the channel and then the filter change, so its
  // answer arrives for a list that has moved on.
  const release = app.service.requests.hold('/pendrel/contacts.getPhoneNumberMap');
  onTestFinished(release);
  await other.open();
  await other.row('foreign').waitFor();

  // Watches from within the page, as a wrong row might be visible too briefly for a poll. The
  // handle keeps the set reachable while the observer goes on filling it.
  const seen = await app.page.evaluateHandle(() => {
    const sights = new Set<string>();
    new MutationObserver(() => {
      const where = `${document.querySelector('main h1')?.textContent} ${document.querySelector('[data-button=inbox-filter]')?.textContent}`;
      for (const row of document.querySelectorAll('[data-list-item-inbox-event-testid] button[id]'))
        sights.add(`${where} ${row.id}`);
    }).observe(document.body, { childList: true, subtree: true, characterData: true });
    return sights;
  });
  await app.page.getByRole('navigation').getByText('Werkstatt').click();
  await inbox.row('done').waitFor();
  await inbox.filter.click();
  release();
  await expect.poll(inbox.rowIds).toEqual(['open']);
  const sights = await seen.evaluate((all) => [...all]);
  // Under All both calls may appear, under Open just the open one. A line such as Werkstatt All
  // foreign or Werkstatt Open done would mean that a row had outlived its channel or filter.
  expect(sights.filter((sight) => sight.startsWith('Werkstatt')).sort()).toEqual([
    'Werkstatt All done',
    'Werkstatt All open',
    'Werkstatt Open open',
  ]);
});

test('a CRM that doesn’t answer and one that is down leave their calls to their numbers, and a third alone', async () => {
  const contactsOf = (crm: string) =>
    getContacts(NORDHAUS.accountId)
      .filter(({ source, phoneNumbers }) => source === crm && phoneNumbers.length > 0)
      .slice(-4);
  // Up to four contacts from the end of each CRM. With four each, c0 to c3 belong to the one that
  // is held and c4 to c7 to the one that is refused, so c1 matches held[1] and c5 matches
  // refused[1].
  const [held, refused] = [contactsOf('HUBSPOT'), contactsOf('PIPEDRIVE')];
  const calls = [...held, ...refused].map(({ phoneNumbers }, index) => [
    `c${index}`,
    { from: phoneNumbers[0]!.e164 },
  ]);
  const { requests } = app.service;
  // Two kinds of failure side by side: the first CRM gives no answer for now, the second answers
  // at once with 503.
  const answer = requests.hold('/pendrel/contacts.get?integrationName=HUBSPOT');
  const recover = requests.refuse('/pendrel/contacts.get?integrationName=PIPEDRIVE', 503);
  onTestFinished(() => {
    answer();
    recover();
  });
  inbox.seed({ ...Object.fromEntries(calls), colleague: { from: '+494066969202' } });
  await inbox.open();
  // The colleague's name needs neither CRM and must not wait for them.
  await inbox.row('colleague').getByText('Mats Olsen').waitFor();
  const nameIn = (id: string, { lastName, name }: (typeof held)[number]) =>
    inbox.row(id).getByText((lastName ?? name)!);
  for (const id of ['c0', 'c4']) {
    await inbox.row(id).click();
    await expect.poll(inbox.threadIds).toEqual([id]);
  }
  // The opened threads may have got their contacts by the number.
  expect([await nameIn('c1', held[1]!).count(), await nameIn('c5', refused[1]!).count()]).toEqual([0, 0]);
  // From here the names have to arrive by themselves, without a reload or another click.
  answer();
  recover();
  await nameIn('c1', held[1]!).waitFor();
  await nameIn('c5', refused[1]!).waitFor();
});

test('offline and in an outage, a call that can be read in the inbox can be opened', async () => {
  // Two of the calls are anonymous, so they don't share a thread and each has a row to click.
  inbox.seed({ newest: { from: STRANGER }, held: { from: 'anonymous' }, unseen: { from: 'anonymous' } });
  await inbox.open();
  // Goes the user's way: the row opens the thread, the event in it opens the details. Closing them
  // at the end clears the way for the next call.
  const showDetail = async (id: string) => {
    await inbox.row(id).click();
    await inbox.event(id).getByText('Missed call').click();
    const detail = app.page.locator('[data-slide-over=open]');
    await detail.getByRole('row', { name: /^State/ }).waitFor();
    await detail.getByRole('button', { name: 'Close', exact: true }).click();
  };
  // The page gets the detail's own files.
  await showDetail('newest');
  // Holds the read of this single document. The details have to appear from what the inbox already
  // has.
  const answer = app.service.requests.hold(`READ ${inbox.path}/held`);
  await showDetail('held');
  answer();
  await app.context.setOffline(true);
  onTestFinished(() => app.context.setOffline(false));
  // This call hasn't been opened before, so nothing but the list and its thread can have brought
  // its data.
  await showDetail('unseen');
});

test('a call that is slow to load has the focus once it is there', async () => {
  inbox.seed({ listed: { from: STRANGER, open: true }, done: { from: STRANGER } });
  await inbox.open();
  await inbox.switchFilter();
  const call = inbox.event('done').getByText('Missed call');
  await call.waitFor();
  // The list has only the open call. The other comes from this worker, which is busy for longer than the details stay empty.
  const relay = app.page.workers().find((worker) => worker.url().includes('firestoreWorker'))!;
  // Not awaited here, because the click has to happen while the worker is busy.
  const work = relay.evaluate(() => {
    // An empty loop blocks the worker's thread for three seconds. A timer would leave it free to
    // answer.
    for (const end = performance.now() + 3000; performance.now() < end; );
  });
  await call.click();
  await work;
  const details = app.page.locator('[data-slide-over=open]');
  await details.getByRole('row', { name: /^State/ }).waitFor();
  // The focus may be on any element inside the details, as long as it has moved there.
  await details.locator(':focus').waitFor();
});

test('listens again after the database has refused', async () => {
  inbox.seed({ a: { from: STRANGER } });
  const allow = app.service.requests.refuse(`READ ${inbox.path}`);
  // Listening starts before the inbox is opened, or the message could pass unnoticed.
  const refusal = app.page.waitForEvent('console', (line) =>
    line.text().startsWith('Could not subscribe to InboxEvents'),
  );
  // Isn't awaited yet: open waits until the list is no longer busy, and the refusal may keep it
  // so.
  const opening = inbox.open();
  await refusal;
  allow();
  await opening;
  await expect.poll(inbox.rowIds).toEqual(['a']);
});

test('a long thread grows as it is scrolled and stays live; a scrolled list tells of new calls', async () => {
  const many = (count: number, from: (index: number) => string) =>
    Array.from({ length: count }, (_, index) => from(index));
  // Gives 90 calls: c0 to c59 come from one number and form the long thread, c60 to c89 come from
  // 30 different ones. Under Open that makes 31 rows, one for c0 and 30 for the others.
  const numbers = [...many(60, () => STRANGER), ...many(30, (index) => `+49405553${10 + index}`)];
  inbox.seed(
    Object.fromEntries(
      numbers.map((from, index) => [`c${index}`, { from, open: index === 0 || index >= 60 }]),
    ),
  );
  await inbox.open();
  await inbox.switchFilter();
  await expect
    .poll(async () => {
      // Scrolling to the last event makes the thread load more, so this repeats until all 60 are
      // there.
      await inbox.thread.locator('[data-thread-event]').last().scrollIntoViewIfNeeded();
      return (await inbox.threadIds()).length;
    })
    .toBe(60);
  // Changes the oldest call of the thread, which was loaded last, to show that later portions are
  // kept up to date as well.
  app.service.documents.update(`${inbox.path}/c59`, {
    documentation: { callHeadline: RESULTS.callHeadline },
  });
  await inbox.event('c59').getByText('Sample wall').waitFor();

  // Only who closes a call's details by keyboard is led back to the call.
  const details = app.page.locator('[data-slide-over=open]');
  // The bottom edge of the newest call lies above the window once the thread has been scrolled
  // down to the oldest.
  const isFirstInView = () => inbox.event('c0').evaluate((event) => event.getBoundingClientRect().bottom > 0);
  for (const [close, isLeftThere] of [
    [() => details.getByRole('button', { name: 'Close', exact: true }).first().click(), true],
    [() => app.page.keyboard.press('Escape'), false],
  ] as const) {
    await inbox.event('c59').getByText('Missed call').click();
    await details.locator(':focus').waitFor();
    // Moves away from the call whose details are open. Whether c0 is still in view after closing
    // tells if the thread was scrolled back.
    await inbox.event('c0').scrollIntoViewIfNeeded();
    await close();
    await inbox.event('c59').locator(':focus').waitFor();
    expect(await isFirstInView()).toBe(isLeftThere);
  }

  // The list keeps just part of its 31 rows in the document, so a row further down must be
  // scrolled to before it can be found.
  expect((await inbox.rowIds()).length).toBeLessThan(20);
  const placeOf = (id: string) => inbox.row(id).evaluate((row) => row.getBoundingClientRect().top);
  // The focused row is scrolled out of view next, so the list has to keep its place without
  // relying on it.
  await app.page.locator('#c0').focus();
  await inbox.row('c0').evaluate((row) => row.closest('ol')!.parentElement!.scrollTo(0, 1200));
  await inbox.row('c75').waitFor();
  const middle = await placeOf('c75');
  // Takes three rows away above the one in view. The set size goes from 31 to 30, 29 and 28, and
  // waiting for each number ensures that the list has dealt with the change before the place is
  // compared.
  for (const [index, id] of ['c60', 'c61', 'c62'].entries()) {
    app.service.documents.update(`${inbox.path}/${id}`, { unresolved: false });
    await inbox
      .row('c75')
      .and(app.page.locator(`[aria-setsize="${30 - index}"]`))
      .waitFor();
  }
  expect(await placeOf('c75')).toBe(middle);

  await expect
    .poll(async () => {
      // Pages down by keyboard until the last row has been rendered.
      await app.page.keyboard.press('PageDown');
      return inbox.row('c89').count();
    })
    .toBe(1);
  await inbox.row('c89').evaluate((row) => row.scrollIntoView());
  const place = await placeOf('c89');
  // The new call belongs at the top, out of view. The rows being read must not shift, and the
  // button is what tells of it.
  inbox.add('new', { from: OFFICE, open: true });
  const newEvents = inbox.list.getByRole('button', { name: 'New events' });
  await newEvents.waitFor();
  expect(await placeOf('c89')).toBe(place);
  await newEvents.click();
  await newEvents.waitFor({ state: 'detached' });
  expect((await inbox.rowIds())[0]).toBe('new');
});

/**
 * Reads the row marked as current, which shows whether a click has opened another thread.
 */
const openedRow = () =>
  app.page.locator('li[data-current]').getAttribute('data-list-item-inbox-event-testid');

/**
 * As soon as the other row has come or gone, by a hand on its way. From within the page, as a busy machine would be late with a
 * real click.
 */
const clickOnce = (change: 'comes' | 'goes', id: string, hitId: string) =>
  app.page.evaluate(
    async ([change, id, hitId]) => {
      // With comes, this is true once the row exists; with goes, once it is absent or inert.
      const hasChanged = () => !!document.querySelector(`li:not([inert]) #${id}`) === (change === 'comes');
      // Looks again on every frame, so the click follows the change as closely as the page allows.
      while (!hasChanged()) await new Promise(requestAnimationFrame);
      const hit = document.getElementById(hitId)!;
      // Aims at the place where the hit row is now, after the list has moved.
      const place = { bubbles: true, clientY: hit.getBoundingClientRect().top };
      // The movement of 80 pixels stands for the hand still on its way, and the detail of 1 marks
      // a click by mouse rather than by keyboard.
      hit.dispatchEvent(new PointerEvent('pointermove', { ...place, movementY: 80 }));
      hit.dispatchEvent(new MouseEvent('click', { ...place, detail: 1 }));
    },
    [change, id, hitId] as const,
  );

test('a click that was meant for a row that has just moved away hits no other one', async () => {
  const { mouse } = app.page;
  // Presses where the pointer already is. A locator's click would move the mouse first and spoil
  // the case.
  const click = async () => {
    await mouse.down();
    await mouse.up();
  };
  const numbers = Array.from({ length: 6 }, (_, index) => `+4940555${100 + index}`);
  inbox.seed(Object.fromEntries(numbers.map((from, index) => [`r${index}`, { from, open: true }])));
  await inbox.open();
  await inbox.switchFilter();
  const placeOf = (id: string) => inbox.row(id).evaluate((row) => row.getBoundingClientRect().top);
  const top = await placeOf('r0');
  await inbox.row('r1').click();
  await expect.poll(openedRow).toBe('r1');
  // The new call pushes the rows down by one, so r2 arrives where r3 was. The stray click hits r2
  // and must leave r1 open.
  await inbox.row('r3').hover();
  // Started before the call is added and awaited after it, since it waits in the page for that
  // very change.
  const strayClick = clickOnce('comes', 'new', 'r2');
  inbox.add('new', { from: OFFICE, open: true });
  await strayClick;
  // That nothing opens can't be polled for, so a wrongly accepted click gets this time to take
  // effect.
  await sleep(300);
  expect(await openedRow()).toBe('r1');
  await expect.poll(() => placeOf('new')).toBe(top);
  // The next one is meant for what is there now.
  await click();
  await expect.poll(openedRow).toBe('r2');

  // Whoever marks one after the other as done needn't move the mouse, and doesn't hold it quite still either.
  const place = await placeOf('r0');
  await inbox.row('r0').hover();
  // Measured once: each finished row makes way for the next, whose button then lies at the same
  // spot.
  const button = (await inbox.row('r0').getByRole('button', { name: 'Mark as done' }).boundingBox())!;
  for (const [index, id] of ['r0', 'r1', 'r2'].entries()) {
    await expect.poll(() => placeOf(id)).toBe(place);
    // Shifts by a pixel per round, here and after the click, like a hand that is nearly still.
    // These small moves must not cause the clicks to be dropped.
    await mouse.move(button.x + 5 + index, button.y + 5);
    // Else it would be a double-click.
    await sleep(300);
    await click();
    await mouse.move(button.x + 6 + index, button.y + 5);
  }
  await expect.poll(inbox.rowIds).toEqual(['new', 'r3', 'r4', 'r5']);
});

test.each([
  [
    'a colleague who marks a row done that was clicked before',
    async () => {
      // This click on r2 comes before the colleague's mark. When r2 then goes, r3 moves up under
      // the pointer and must not take the stray click.
      await inbox.useRowAction('r2', 'Copy phone number');
      await inbox.row('r2').hover();
      const strayClick = clickOnce('goes', 'r2', 'r3');
      app.service.documents.update(`${inbox.path}/r2`, { unresolved: false });
      await strayClick;
    },
  ],
  [
    'the second of two callers',
    async () => {
      await inbox.row('r3').hover();
      // The first caller is waited for and the mouse is placed anew on r1. The second then pushes
      // r0 to that spot, so having dealt with one arrival must not let the next one through.
      inbox.add('first', { from: OFFICE, open: true });
      await inbox.row('first').waitFor();
      await inbox.row('r1').hover();
      const strayClick = clickOnce('comes', 'second', 'r0');
      inbox.add('second', { from: STRANGER, open: true });
      await strayClick;
    },
  ],
])('%s leads no click astray', async (_name, clickAstray) => {
  const numbers = Array.from({ length: 5 }, (_, index) => `+4940555${100 + index}`);
  inbox.seed(Object.fromEntries(numbers.map((from, index) => [`r${index}`, { from, open: true }])));
  await inbox.open();
  await inbox.switchFilter();
  // Opens the last row, which none of the stray clicks aims at, so any effect of theirs would
  // show.
  await inbox.row('r4').click();
  await expect.poll(openedRow).toBe('r4');
  await clickAstray();
  await sleep(300);
  expect(await openedRow()).toBe('r4');
});

test('the keyboard leads into a thread and back, in two columns and in one', async () => {
  const { keyboard } = app.page;
  // True for the region itself as well as for anything inside it.
  const isInThread = () => inbox.thread.evaluate((thread) => thread.contains(document.activeElement));
  inbox.seed({
    a: { from: OFFICE, open: true },
    b: { from: STRANGER, open: true },
    c: { from: '102', open: true },
  });
  await inbox.open();
  await app.page.locator('#b').press('Enter');
  await expect.poll(isInThread).toBe(true);
  // In two columns Escape takes just the focus back to the row. The thread stays open, as the
  // route shows.
  await keyboard.press('Escape');
  expect(await focusedId()).toBe('b');
  await expect.poll(inbox.route).toBe(`/number/${STRANGER}`);

  await inbox.switchFilter();
  await app.page.locator('#b').focus();
  // Two tabs lead from the row to its button for marking as done. The row of b then leaves the
  // list, and the focus has to pass to its neighbour c instead of being lost.
  for (const key of ['Tab', 'Tab', 'Enter']) await keyboard.press(key);
  await expect.poll(inbox.rowIds).toEqual(['a', 'c']);
  expect(await focusedId()).toBe('c');
  // The button goes with its thread, but the focus stays in the region.
  await inbox.thread.getByRole('button', { name: 'Mark done' }).press('Space');
  await expect.poll(inbox.rowIds).toEqual(['c']);
  await expect.poll(isInThread).toBe(true);

  // Narrow enough for a single column, where list and thread take turns and opening the inbox
  // opens no thread by itself.
  await app.page.setViewportSize({ width: 520, height: 640 });
  await inbox.open();
  expect(inbox.route()).toBe('');
  await app.page.locator('#b').press('Enter');
  await inbox.list.waitFor({ state: 'hidden' });
  await expect.poll(isInThread).toBe(true);
  await keyboard.press('Escape');
  await expect.poll(focusedId).toBe('b');
  expect(inbox.route()).toBe('');
  // A call meanwhile has moved the row to the top.
  await keyboard.press('Enter');
  await expect.poll(isInThread).toBe(true);
  // A newer call from the same number: the row now carries the id b2, so the focus has to return
  // to that one rather than to b.
  inbox.add('b2', { from: STRANGER });
  await inbox.event('b2').waitFor();
  await keyboard.press('Escape');
  await expect.poll(focusedId).toBe('b2');
  // Enter would open a neighbour's thread if the focus didn't go along.
  await app.page.locator('#c').focus();
  inbox.add('c2', { from: '102' });
  await expect.poll(focusedId).toBe('c2');
  // A thread that goes by itself leads to the row that has moved up.
  inbox.add('e', { from: MOBILE, open: true });
  // A day old, so d ranks below c. Under Open the order is e, c, d, and d moves up when c is done.
  inbox.add('d', { from: STRANGER, open: true, minutesAgo: DAY_MINUTES });
  await inbox.switchFilter();
  await app.page.locator('#c').press('Enter');
  await inbox.thread.getByRole('button', { name: 'Mark done' }).press('Space');
  await expect.poll(focusedId).toBe('d');
  await inbox.switchFilter();
  await app.page.setViewportSize({ width: 1440, height: 900 });
  // Back in two columns the first thread opens by itself. The newest call is e, which comes from
  // the contact's mobile.
  await expect.poll(inbox.route).toBe(CONTACT_ROUTE);
});

test('AI results are shown as text, copied, pushed, and ticked without undoing each other', async () => {
  // Both results are still pending, so the event shows a notice until the update below brings the
  // real ones.
  const waiting = { transcription: { status: 'loading' }, summary: { status: 'waiting' } };
  inbox.seed({ talk: { from: OFFICE, call: ANSWERED, documentation: waiting } });
  // Reads the ticks from the store and not from the page, where they could be shown before they
  // are saved.
  const storedTicks = () =>
    (inbox.stored('talk')!.documentation as typeof RESULTS).actionItem.items.map(({ checked }) => checked);
  await inbox.open();
  const event = inbox.event('talk');
  await event.getByText('The conversation is being transcribed').waitFor();
  app.service.documents.update(`${inbox.path}/talk`, { documentation: RESULTS });
  await event.getByText('<img src="/tracker.png">').waitFor();
  await event.getByRole('button', { name: 'Copy' }).first().click();
  await expect
    .poll(readClipboard)
    .toMatch(/^ - Panels of <60 cm <img src="\/tracker.png">\n\n\[Created with Parlona AI]/);

  // Both ticks are made before either is stored. If the second were written from a list without
  // the first, one of them would be lost.
  const release = app.service.requests.hold(`WRITE ${inbox.path}`);
  await event.getByRole('checkbox', { name: 'Send samples' }).click();
  await event.getByRole('checkbox', { name: 'Draw the wall' }).click();
  release();
  await expect.poll(storedTicks).toEqual([true, true]);

  const allow = app.service.requests.refuse(`WRITE ${inbox.path}`);
  onTestFinished(allow);
  // The box is ticked at this point, so the refused click would untick it. After the failure it
  // has to be ticked again.
  await event.getByRole('checkbox', { name: 'Send samples' }).click();
  await failureNotice().waitFor();
  await event.getByRole('checkbox', { name: 'Send samples', checked: true }).waitFor();
  allow();

  await event.getByRole('button', { name: 'Push to CRM' }).click();
  await event.getByRole('button', { name: 'Pushed' }).waitFor();
  await event.locator('[data-crm-tag=none]').getByText('1').waitFor();
  // Looks at what the CRM has received, as the button's label alone wouldn't prove that.
  expect(JSON.stringify(app.service.pendrel.crms.callEntries('talk'))).toContain('Panels of');
});

test('HTML in a note, summary, subject or to-do neither runs, loads nor widens the thread', async () => {
  // Combines an image with a script handler, a style that would hide the main area, and 200
  // letters without a break to test the width.
  const html = `<img src="/tracker.png" onerror="document.title='run'"><style>main{display:none}</style>${'W'.repeat(200)}`;
  const documentation = {
    callHeadline: { status: 'success', headline: html },
    summary: RESULTS.summary,
    actionItem: { status: 'success', items: [{ id: 'a', text: html, checked: false }] },
  };
  inbox.seed({ hostile: { from: STRANGER, call: ANSWERED, documentation } });
  // The call log lies beside the events in the same channel. Its note and summary are meant to
  // hold HTML, unlike the texts above, and the 60 nested lists would each add an indent.
  app.service.documents.set(inbox.path.replace('inbox-events', 'call-logs/hostile'), {
    note: { content: `<p>Noted</p>${html}` },
    summary: { content: `${html}${'<ul><li>'.repeat(60)}Summed up` },
  });
  await app.page.setViewportSize({ width: 520, height: 640 });
  await inbox.open(`/number/${STRANGER}`);
  // Waits until the note is visible, which it couldn't be if the style had been applied.
  await inbox.event('hostile').getByText('Noted').waitFor();
  expect(await app.page.locator('main :is(img[src*=tracker], style)').count()).toBe(0);
  const scroller = inbox.thread.locator('[data-scroll-container-testid]');
  // Zero means that nothing sticks out sideways, even in the narrow window.
  expect(await scroller.evaluate((each) => each.scrollWidth - each.clientWidth)).toBe(0);
});

test('a subject and an event are deleted after asking, and a refusal is told', async () => {
  inbox.seed({ talk: { from: STRANGER, call: ANSWERED, documentation: RESULTS }, older: { from: STRANGER } });
  await app.page.reload();
  await inbox.open();
  // Waits at the end until the dialog is gone, so the next round can't press a button of the old
  // one.
  async function choose(item: string, action: string) {
    await inbox.event('talk').getByText('Incoming call').click({ button: 'right' });
    await app.page.getByRole('menuitem', { name: item }).click();
    await app.page.getByRole('dialog').getByRole('button', { name: action }).click();
    await app.page.getByRole('dialog').waitFor({ state: 'detached' });
  }
  await choose('Delete subject', 'Delete');
  // Without its subject the row falls back to the kind of call.
  await inbox.row('talk').getByText('Incoming call').waitFor();

  // Events are deleted through the HTTP interface and not by a database write, so the refusal
  // names method and path.
  const allow = app.service.requests.refuse('DELETE /api/v3/channels/werkstatt/events');
  await choose('Delete event', 'Delete event');
  await failureNotice().waitFor();
  allow();
  await inbox.thread.getByRole('button', { name: '040 555123' }).click();
  const lastName = app.page.getByRole('textbox', { name: 'Last Name' });
  // Leaves a half-typed name in the contact form. Deleting an event of the same thread must not
  // reset it.
  await lastName.fill('Half a wo');
  await choose('Delete event', 'Delete event');
  await expect.poll(inbox.threadIds).toEqual(['older']);
  expect(await lastName.inputValue()).toBe('Half a wo');
  await app.page.getByRole('button', { name: 'Cancel' }).click();
});

test('a forwarded call is followed into its channel, a transferred one offers its target', async () => {
  const target = new InboxDriver(app.page, app.service, NORDHAUS.accountId, 'einkauf');
  // The caller's call isn't the newest in the target channel. Following the link must therefore
  // open the thread of there, not simply the first one.
  target.seed({ first: { from: OFFICE }, there: { from: STRANGER } });
  // The three calls share a number and so one thread, which offers all their targets side by side.
  // The one that went to another user's private channel can't be followed.
  inbox.seed({
    forwarded: { from: STRANGER, call: { forwardingInfo: { type: 'CHANNEL', target: 'einkauf' } } },
    locked: { from: STRANGER, call: { forwardingInfo: { type: 'CHANNEL', target: 'own-w102' } } },
    transferred: {
      from: STRANGER,
      call: { ...ANSWERED, transferTarget: { type: 'external', remotePhoneNumber: '4940555777' } },
    },
  });
  await inbox.open();
  await expect
    .poll(() => inbox.thread.getByRole('button', { name: /private channel/ }).isDisabled())
    .toBe(true);
  await inbox.thread.getByRole('button', { name: /transferred to/ }).click();
  await expect
    .poll(() => app.page.getByRole('dialog').locator('input[role=combobox]').inputValue())
    .toBe('040 555777');
  // Going back leaves the dialog, which would otherwise cover the next button.
  await app.page.goBack();
  await inbox.thread.getByRole('button', { name: /forwarded to.*Einkauf/ }).click();
  await expect.poll(target.threadIds).toEqual(['there']);
});

test('retention limits list, thread and count', async () => {
  // The setting applies to the shared service, so it is reset even if the test fails.
  onTestFinished(() => setEventRetention(app.service.documents, 'unlimited'));
  // At 29 and 31 days the calls lie on either side of the 30-day limit. The older one is open, so
  // the count has to drop with it.
  inbox.seed({
    young: { from: STRANGER, minutesAgo: 29 * DAY_MINUTES },
    old: { from: STRANGER, open: true, minutesAgo: 31 * DAY_MINUTES },
  });
  await inbox.open();
  await expect.poll(inbox.threadIds).toEqual(['young', 'old']);
  setEventRetention(app.service.documents, '30-days');
  // The hint takes the place of a row and carries an id of its own, so it turns up among the row
  // ids.
  await expect.poll(inbox.rowIds).toEqual(['young', 'event-retention-hint']);
  await expect.poll(inbox.threadIds).toEqual(['young']);
  await expect.poll(openCount).toBe(0);
  setEventRetention(app.service.documents, 'never');
  await inbox.list.getByText('Events are not being stored').waitFor();
});
