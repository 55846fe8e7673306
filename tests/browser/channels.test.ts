/*
 * Drives the app in a browser and checks what its channels show and store: the members' presence,
 * waiting calls, settings and the sender number of the next call. A step typically changes
 * something in a page or in the service's documents, and the test waits for it to arrive on the
 * other side. Each block sets the shared `app` in its beforeAll, and the helpers read it when
 * called. The tests of a block run in order on the same pages and build on each other: Mats's
 * profile is closed by the queue call test, so those after it have Lena alone.
 */
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, describe, expect, test } from 'vitest';
import { classic } from './calls/pbxs';
import { EMILY, openAvatarMenu, openProfile, type RunningApp, signInAs, startApp } from './harness';

/**
 * The start of document paths, not the account object that the demo people export under the same
 * name.
 */
const NORDHAUS = 'Accounts/4712300';
const STATISTICS = '/api/v3/analytics/call-events/statistics';

let app: RunningApp;

/** Wrong clocks are common: his shows nothing that is reckoned from the service's times. */
const MATS_CLOCK_FAST_MS = 10 * 60_000;

/**
 * Runs inside the page, where it is sent as source text, so it can use nothing from this module
 * but its argument. The real Date stays in the closure, or `now` would call itself.
 */
function runFast(byMs: number) {
  const RealDate = Date;
  const now = () => RealDate.now() + byMs;
  globalThis.Date = new Proxy(RealDate, {
    // Only the current time is moved: at 12:00 `new Date()` gives 12:10, while a date built from a
    // given value stays as it is.
    construct: (_, values: []) => (values.length > 0 ? new RealDate(...values) : new RealDate(now())),
    get: (_, name) => (name === 'now' ? now : Reflect.get(RealDate, name)),
  });
}

const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name }).first();
/** Only the header's: a member's row is a button that says "Logged out" too, and may say so first. */
const dialInToggle = (page: Page, name: string) =>
  page.locator('[data-channel-header]').getByRole('button', { name, exact: true });
/**
 * Without a description the link is found in whatever state the channel is; with one, waiting for
 * the link also waits for that state.
 */
const channel = (page: Page, name: string, description?: RegExp) =>
  page.getByRole('link', { name, description });
/**
 * Both texts have to be in the same list item, so another member with that status doesn't count.
 */
const member = (page: Page, name: string, status: string) =>
  page.getByRole('main').getByRole('listitem').filter({ hasText: name }).filter({ hasText: status });
/**
 * Gives an unfinished assertion: the caller adds the matcher and awaits it. A document that
 * doesn't exist yet reads as undefined, and polling goes on.
 */
const storedIn = (path: string, field: string) => expect.poll(() => app.service.documents.get(path)?.[field]);

/**
 * Whether one of the user's connections has joined the hotline's channel. An event pushed before
 * that would not reach the page.
 */
const hearsFigures = (webUserId: string) =>
  app.service.push
    .members()
    .some(
      ({ person, channels }) =>
        person?.webUserId === webUserId && channels.includes('private-service-hotline'),
    );

async function choose(page: Page, option: string | RegExp) {
  await page.getByRole('combobox', { name: 'Caller ID' }).click();
  await page.getByRole('option', { name: option }).click();
}

/**
 * Enter is pressed only once an enabled option for the number is there. The number becomes a
 * regular expression, so it should consist of digits: a leading plus would be a syntax error.
 */
async function callFromOmnibar(page: Page, number: string) {
  await button(page, /Start call/).click();
  await page.getByRole('dialog').locator('input[role=combobox]').fill(number);
  await page
    .getByRole('option', { name: new RegExp(number), disabled: false })
    .first()
    .waitFor();
  await page.keyboard.press('Enter');
}

/**
 * Waits until the app itself shows that it is offline, since a shorter gap could pass unnoticed
 * and nothing would have to recover.
 */
async function goOfflineAndBack() {
  await app.context.setOffline(true);
  const offline = app.page.locator('[data-avatarmenu]').getByText('Offline');
  await offline.waitFor();
  await app.context.setOffline(false);
  await offline.waitFor({ state: 'detached' });
}

describe('on the zel PBX', () => {
  let lena: Page;
  let mats: Page;

  beforeAll(async () => {
    app = await startApp();
    lena = app.page;
    // A profile of his own keeps Mats's session apart from Lena's; two pages of one context would
    // share their storage. The clock is changed before his first page loads.
    const context = await openProfile(app.browser, {
      viewport: { width: 1440, height: 900 },
      locale: 'en-GB',
      permissions: ['microphone', 'notifications'],
    });
    await context.addInitScript(runFast, MATS_CLOCK_FAST_MS);
    mats = await context.newPage();
    await mats.goto(app.service.url);
    await signInAs(mats, 'Mats Olsen');
    await channel(lena, 'Service-Hotline').click();
    await member(lena, 'Mats Olsen', 'Available').waitFor();
  }, 120_000);
  afterAll(() => app.close());

  test('a colleague sees do-not-disturb, the status note and the dial-in', async () => {
    await openAvatarMenu(mats);
    await mats.getByRole('switch').click();
    await member(lena, 'Mats Olsen', 'Do not disturb').waitFor();
    await mats.getByRole('switch').click();

    const note = mats.getByRole('textbox', { name: 'Set status message' });
    // Twenty flags fill the note, and the x typed after them must not appear in the label. Each
    // flag is one symbol to the reader but four units of `length`, so a limit counted by `length`
    // would see 80.
    await note.fill('🇩🇪'.repeat(20));
    await note.press('x');
    await note.press('Enter');
    await member(lena, 'Mats Olsen', 'Available').getByLabel('🇩🇪'.repeat(20), { exact: true }).waitFor();
    await mats.keyboard.press('Escape');

    await channel(mats, 'Service-Hotline').click({ button: 'right' });
    await mats.getByRole('menuitem', { name: 'Log out of the Channel' }).click();
    await member(lena, 'Mats Olsen', 'Logged out').waitFor();
    await channel(mats, 'Service-Hotline', /Logged out/).click();
    await dialInToggle(mats, 'Logged Out').click();
    await member(lena, 'Mats Olsen', 'Available').waitFor();
  });

  test('the account menu opens though the presence goes away under the pressed mouse', async () => {
    const setStatus = (zelPbxStatus: string | null) =>
      app.service.documents.update(`${NORDHAUS}/webusers/w102`, { zelPbxStatus });
    const presence = mats.locator('[data-avatarmenu]').getByText('Available');
    // Measured while the text is still there, since a detached element has no box.
    const { x, y } = (await presence.boundingBox())!;
    await mats.mouse.move(x + 4, y + 4);
    await mats.mouse.down();
    // The pressed text leaves the page between press and release, so the mouse is released over
    // another element, and the menu has to open all the same.
    setStatus(null);
    await presence.waitFor({ state: 'detached' });
    await mats.mouse.up();
    await mats.getByRole('textbox', { name: 'Set status message' }).waitFor();
    setStatus('ONLINE');
    await mats.keyboard.press('Escape');
  });

  test('a refused switch goes back to what the server has, a refused note can be sent again', async () => {
    const { requests } = app.service;
    // Each refusal gives the function that ends it. The first concerns the switch, the second the
    // note, so the two failures can be told apart by the number of messages.
    const allow = [
      requests.refuse('PUT /api/v3/users/w102/presence', 503),
      requests.refuse(`WRITE ${NORDHAUS}/webusers`),
    ];
    await openAvatarMenu(mats);
    await mats.getByRole('switch').click();
    await mats.getByText('Something went wrong').first().waitFor();
    await expect.poll(() => mats.getByRole('switch').isChecked()).toBe(false);

    const note = mats.getByRole('textbox', { name: 'Set status message' });
    await note.fill('Lunch');
    await note.press('Enter');
    await expect.poll(() => mats.getByText('Something went wrong').count()).toBe(2);
    expect(await note.inputValue()).toBe('Lunch');
    expect(await mats.locator('[data-success]').count()).toBe(0);
    for (const end of allow) end();
    // The writes go through while the news of them is held back. "Lunch" and "Lunch until 2" are
    // both sent before the listener reports anything, and the late report must not overwrite the
    // "!" typed since.
    const release = requests.hold('NEWS');
    await note.press('Enter');
    // Sent and typed on before the listener has reported the first.
    await note.pressSequentially(' until 2');
    await note.press('Enter');
    await note.pressSequentially('!');
    // Waited for before the release, so that the second write is stored while the news is still
    // held.
    await storedIn(`${NORDHAUS}/webusers/w102`, 'statusNote').toBe('Lunch until 2');
    release();
    await member(lena, 'Mats Olsen', 'Available').getByLabel('Lunch until 2', { exact: true }).waitFor();
    await mats.locator('[data-avatarmenu]').getByLabel('Lunch until 2', { exact: true }).waitFor();
    expect(await note.inputValue()).toBe('Lunch until 2!');
    await mats.keyboard.press('Escape');
  });

  test('a queue call is pushed as waiting, shows in the presence, and ends in a follow-up', async () => {
    const { service } = app;
    await expect.poll(() => service.zelPbx.isRegistered('w102')).toBe(true);
    await expect.poll(() => hearsFigures('w101')).toBe(true);
    await lena.getByText('Team AHT').waitFor();
    // Refused only after the figures have loaded. From here on a fetch can't bring the waiting
    // call, so the number that Lena sees has to come from the pushed event.
    const endRefusal = service.requests.refuse(STATISTICS, 503);
    const caller = await service.zelPbx.ring({
      to: 'w102',
      from: '+4940555123',
      ownNumber: '+494066969120',
      channelId: 'service-hotline',
    });
    await channel(lena, 'Service-Hotline', /^Waiting Calls: 1, Open: \d/).waitFor();
    await member(lena, 'Mats Olsen', 'Ringing').waitFor();
    await button(mats, /Accept/).click();
    await member(lena, 'Mats Olsen', 'In a call').waitFor();
    // Changes the document directly, as if do-not-disturb had been switched elsewhere; the switch
    // in Mats's open menu has to follow.
    const setDnd = (isActive: boolean) =>
      service.documents.update(`${NORDHAUS}/webusers/w102`, { dnd: { isActive } });
    setDnd(true);
    await openAvatarMenu(mats);
    await mats.getByRole('switch', { checked: true }).waitFor();
    setDnd(false);
    await mats.getByRole('switch', { checked: false }).waitFor();
    await mats.keyboard.press('Escape');
    await channel(lena, 'Service-Hotline', /^Open/).waitFor();
    endRefusal();

    caller.hangUp();
    await member(lena, 'Mats Olsen', 'In follow-up').waitFor();
    const panel = mats.getByRole('region', { name: 'In follow-up' });
    // Mats's clock is ten minutes fast. Counted from the service's end time with that clock, a
    // follow-up of one minute would be over already, yet the timer has to start near 1:00.
    expect(await panel.getByRole('timer').textContent()).toMatch(/^(1:00|0:5\d)$/);
    // With the news held, the second press can't rely on a report of the first. Both still have to
    // add up, to about three minutes and not two; each request is awaited before the next press.
    const release = service.requests.hold('NEWS');
    for (const count of [1, 2]) {
      await panel.getByRole('button', { name: '1 minute' }).click();
      await expect
        .poll(() => service.requests.received('PUT /api/v3/users/w102/presence/activities/follow-up'))
        .toHaveLength(count);
    }
    release();
    await panel
      .getByText(/^(2:59|3:00)$/)
      .first()
      .waitFor();
    await panel.getByRole('button', { name: 'End' }).click();
    await member(lena, 'Mats Olsen', 'Available').waitFor();
    await panel.waitFor({ state: 'detached' });

    // The follow-up is over by now, so the only thing left to change his presence is that his last
    // page goes away.
    await mats.context().close();
    await member(lena, 'Mats Olsen', 'Offline').waitFor();
  });

  // The table is built before beforeAll has set `app`, so it holds functions that read it later.
  // The two numbers differ, so the badge of the first gap can't satisfy the second; 120 also shows
  // that the badge stops at "99+".
  test.each([
    { gap: 'a cut socket', waitingCalls: 7, badge: '7', interrupt: () => app.service.push.dropConnections() },
    { gap: 'a lost network', waitingCalls: 120, badge: '99+', interrupt: goOfflineAndBack },
  ])('the figures follow pushed events again after $gap', async ({ waitingCalls, badge, interrupt }) => {
    const { push, requests } = app.service;
    const countFetches = () =>
      requests.received(`${STATISTICS}/channel/today?channel=service-hotline`).length;
    // Taken before the interruption, so that only a fetch made after it counts as catching up.
    const before = countFetches();
    await interrupt();
    await expect.poll(countFetches).toBeGreaterThan(before);

    const event = { accountId: '4712300', channelId: 'service-hotline', updatedAt: 1, waitingCalls };
    // The refetch that catches up may overtake the first event.
    await expect
      .poll(() => {
        // Sent again at each look until the badge shows. The name and the badge are adjacent in
        // the text, as in "Service-Hotline7".
        push.trigger('private-service-hotline', 'waitingCalls', event);
        return channel(lena, 'Service-Hotline').textContent();
      })
      .toContain(`Service-Hotline${badge}`);
  });

  test('the next call carries the chosen sender number; a refused or short one is not taken', async () => {
    const { service } = app;
    const path = `${NORDHAUS}/channels/beratung`;
    // The dotted key changes one entry of the map and leaves the other members' numbers alone.
    service.documents.update(path, { 'senderNumbers.w101': 'anonymous' });
    await channel(lena, 'Beratung').click();
    await lena.getByRole('heading', { name: 'Beratung' }).waitFor();
    await button(lena, 'Open Channel Settings').click();
    const select = lena.getByRole('combobox', { name: 'Caller ID' });
    await select.getByText('Suppressed').waitFor();
    await lena.getByRole('row', { name: '040 66969101 Messestand' }).waitFor();

    // While writing is refused, the choice has to fall back to "Suppressed". The refusal ends
    // before the next choice, which is meant to be saved.
    const allow = service.requests.refuse(`WRITE ${path}`);
    await choose(lena, '040 66969101');
    await lena.getByText('Caller ID could not be set').first().waitFor();
    await select.getByText('Suppressed').waitFor();
    allow();

    await choose(lena, 'Custom caller ID');
    const field = lena.getByRole('textbox', { name: 'Custom caller ID' });
    await field.fill('12 3 45');
    await lena.getByText('Direct dials are not permitted').waitFor();
    // The listener may hear of the number after its answer; only then can a call carry it.
    const endDelay = service.requests.delay('NEWS', 2000);
    // Watched from within the page, since the mark stays for two seconds only.
    await Promise.all([
      lena.waitForFunction(() => document.body.textContent.includes('Settings saved')),
      field.fill('040 66969 777'),
    ]);
    // `count` doesn't wait, so the header must have the number by the time the page says that it
    // is saved.
    expect(await lena.locator('[data-channel-header]').getByText('040 66969777').count()).toBe(1);
    endDelay();
    // Stored with the country code and without spaces or plus: "040 66969 777" becomes
    // 494066969777. The entry of w102 has to survive the write.
    await storedIn(path, 'senderNumbers').toMatchObject({ w101: '494066969777', w102: '494066969100' });
    await lena.keyboard.press('Escape');
    await select.waitFor({ state: 'detached' });

    await expect.poll(() => service.zelPbx.isRegistered('w101')).toBe(true);
    await callFromOmnibar(lena, '600');
    const findLeg = () => service.zelPbx.findLeg(({ user }) => user === 'w101');
    // The leg exists only once the call has reached the PBX, so a missing one reads as undefined
    // and is looked for again. Its number has the plus that the stored one lacks.
    await expect.poll(() => findLeg()?.leg.number).toBe('+494066969777');
    // The call opens its thread, which must not overtake the next test's first click.
    await lena.waitForURL(/number\/600/);
    findLeg()?.call.hangUp();
  });

  test('a channel that does not ring in the app offers to, and the last channel and tab outlive a restart', async () => {
    const path = `${NORDHAUS}/channels/werkstatt/member-infos/w101`;
    // Leaves one other endpoint in the list. Activating has to add w101e0 behind it and not
    // replace it.
    app.service.documents.update(path, { endpointIds: ['w101e3'] });
    await channel(lena, 'Werkstatt').click();
    await button(lena, 'Activate incoming calls').click();
    await storedIn(path, 'endpointIds').toEqual(['w101e3', 'w101e0']);
    await lena.getByText('does not receive calls').waitFor({ state: 'detached' });

    await lena.getByRole('tab', { name: /Availability/ }).click();
    await member(lena, 'Lena Brandt', 'Available').waitFor();
    // The start address names neither channel nor tab, so both have to come from what the app has
    // kept.
    await lena.goto(app.service.url);
    await lena.waitForURL(/channels\/werkstatt\/availability/);
    await expect.poll(() => lena.title()).toBe('Werkstatt - Parlona App');
    await lena.keyboard.press('Control+Alt+1');
    await lena.waitForURL(/channels\/own-w101\/inbox/);
  });

  test('whoever is taken out of the open channel is led to the personal one, and its settings close', async () => {
    await channel(lena, 'Messe und Presse').click();
    await button(lena, 'Open Channel Settings').click();
    await lena.getByText('Incoming phone numbers').waitFor();
    // The new list leaves out w101, whose page has this very channel and its settings open.
    app.service.documents.update(`${NORDHAUS}/channels/messe`, { members: ['w102'] });
    await lena.waitForURL(/channels\/own-w101/);
    await lena.locator('[data-slide-over=open]').waitFor({ state: 'detached' });
  });

  test('among 200 channels and 2,000 colleagues, a changed presence redraws only what shows it', async () => {
    const { documents } = app.service;
    const colleague = { lastName: 'Extra', zelPbxStatus: 'ONLINE' };
    // Runs from w1000 to w2999, which makes 2,000 people. Each name has four digits, so none
    // contains another and "Anna1001" finds a single row. Each needs two documents, one for the
    // person and one for the membership in the channel.
    for (let index = 1000; index < 3000; index++) {
      documents.set(`${NORDHAUS}/webusers/w${index}`, { ...colleague, firstName: `Anna${index}` });
      const memberInfo = { accountId: '4712300', webuserId: `w${index}`, status: 'ONLINE', dialedIn: true };
      documents.set(`${NORDHAUS}/channels/werkstatt/member-infos/w${index}`, memberInfo);
    }
    const line = { type: 'acd', followUpTime: 0, members: ['w101'], senderNumbers: { w101: 'suppressed' } };
    for (let index = 0; index < 200; index++) {
      documents.set(`${NORDHAUS}/channels/extra-${index}`, { ...line, name: `Zone ${index}` });
    }
    // Takes effect with the reload: React looks for the hook when it loads, so adding it to the
    // running page would be too late.
    await lena.addInitScript(countRenders);
    await lena.reload();
    await channel(lena, 'Werkstatt').click();
    await member(lena, 'Anna1001', 'Available').waitFor();

    // The quietest of some changes: contacts and timers redraw now and then too.
    const counts: number[] = [];
    // Four times the same two states, flattened by one level to eight changes. They alternate, so
    // each update differs from the one before and has to be drawn.
    for (const [zelPbxStatus, label] of Array(4)
      .fill([
        ['BUSY', 'In a call'],
        ['DND', 'Do not disturb'],
      ])
      .flat()) {
      await lena.evaluate('renderCount = 0');
      documents.update(`${NORDHAUS}/webusers/w1001`, { zelPbxStatus });
      // The count is read only when the new label is on the page; before that the change might not
      // be drawn yet.
      await member(lena, 'Anna1001', label).waitFor();
      counts.push(await lena.evaluate<number>('renderCount'));
    }
    // Zero would mean that the counter isn't connected to React, and then the upper bound would
    // prove nothing.
    expect(Math.min(...counts)).toBeGreaterThan(0);
    expect(Math.min(...counts)).toBeLessThan(60);
  });
});

/** Counts the components that React renders, through the hook that it offers to developer tools. */
function countRenders() {
  type Fiber = { flags: number; alternate?: Fiber; child?: Fiber; sibling?: Fiber };
  const PERFORMED_WORK = 1;
  const count = (fiber: Fiber): number => {
    // The lowest bit is set on a component that rendered, so masking gives 1 or 0 for this fiber.
    let sum = fiber.flags & PERFORMED_WORK;
    // The same child as in the previous tree means that React skipped everything below. The flags
    // there are from an earlier commit, and walking on would count old renders again.
    if (fiber.child === fiber.alternate?.child) return sum;
    for (let child = fiber.child; child; child = child.sibling) sum += count(child);
    return sum;
  };
  const page = Object.assign(window, { renderCount: 0 });
  // React calls this after each commit, when `current` is already the tree just drawn.
  const onCommitFiberRoot = (_id: number, { current }: { current: Fiber }) => {
    page.renderCount += count(current);
  };
  // React connects only to a hook that says it supports fibers, and it passes the id from `inject`
  // back with each commit.
  Object.assign(window, {
    __REACT_DEVTOOLS_GLOBAL_HOOK__: { supportsFiber: true, inject: () => 1, onCommitFiberRoot },
  });
}

describe('on the classic PBX', () => {
  let releaseOwnInfos: () => void;

  beforeAll(async () => {
    // Started without signing in, so that the hold is in place before the first read of the member
    // infos.
    app = await startApp({ signIn: false });
    // The member list and the header have a listener each; here the header's is the late one.
    releaseOwnInfos = app.service.requests.hold('READ member-infos');
    await signInAs(app.page, EMILY);
    await channel(app.page, 'Office').click();
    await app.page.getByRole('tab', { name: /Availability/ }).click();
  }, 120_000);
  afterAll(() => app.close());

  test('busy logs out of the channels, and dialing in ends it', async () => {
    const { page } = app;
    await openAvatarMenu(page);
    await page.getByRole('switch', { name: 'Busy' }).click();
    await page.keyboard.press('Escape');
    await member(page, 'Emily Carter', 'Logged out').waitFor();
    // Until the header's listener has reported, the header must not offer a dial-in button,
    // although the list already says "Logged out". The release below makes the toggle appear.
    expect(await page.locator('[data-button^=dialInButton]').count()).toBe(0);
    releaseOwnInfos();
    await dialInToggle(page, 'Logged Out').click();
    await member(page, 'Emily Carter', 'Available').waitFor();
    await storedIn('users/emily-carter', 'isDnd').toBe(false);
  });

  test('the next call carries the caller id saved for the chosen phone', async () => {
    const { page, service } = app;
    // Gives w201 a saved number ending in 0120. The test then picks the one ending in 0110 for the
    // desk phone, so the leg's number tells which of the two was used.
    service.documents.update('Accounts/4498100/channels/office', { 'senderNumbers.w201': '441174960120' });
    await button(page, 'Open Channel Settings').click();
    await page.getByText('Your previously used caller ID in Office is 0117 496 0120.').waitFor();
    await page.getByRole('radio', { name: /desk phone/ }).click();
    await choose(page, /0117 496 0110 \(Estimates\)/);
    await button(page, 'Save').click();
    await page.locator('[data-channel-header]').getByText('0117 496 0110').waitFor();
    await page.getByRole('radiogroup').waitFor({ state: 'detached' });

    // A call can only be placed once the window's push connection is there, which is what ready
    // means on this PBX.
    await expect.poll(() => classic.isReady(service)).toBe(true);
    await callFromOmnibar(page, '600');
    await expect.poll(() => classic.getCall(service)?.leg.number).toBe('+441174960110');
    await storedIn('Accounts/4498100/webusers/w201', 'userStatus').toBe('IN_CALL');
  });
});
