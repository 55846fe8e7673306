/*
 * Drives the omnibar of a running app by keyboard and mouse, and judges the outcome by the numbers
 * that the service's PBX was asked to call. One app is started for all the tests and shared, so
 * whatever a test holds back, refuses or switches offline has to be undone before the next one
 * starts. Between tests the calls are ended and the call card has to be gone. A check that nobody
 * was called comes after a visible sign that the page has dealt with the keys, because an empty
 * list of calls is also what a slow page would show.
 */
import { afterAll, afterEach, beforeAll, expect, test } from 'vitest';
import { cardOf } from './calls/pbxs';
import { type RunningApp, startApp } from './harness';

/**
 * The same keys open the omnibar and close it, so a helper that presses them relies on knowing
 * which of the two is due.
 */
const OMNIBAR_KEYS = 'Control+Alt+k';
const LENA = 'w101';

let app: RunningApp;
beforeAll(async () => {
  app = await startApp();
  // The shortcut of the first test would go nowhere before the main view is up.
  await app.page.getByRole('button', { name: 'Start call' }).waitFor();
});
afterAll(() => app.close());
afterEach(async () => {
  // Hang up first, then wait: with a call still running the card would never go, and the next test
  // would find its options disabled.
  hangUp();
  await cardOf(app.page).waitFor({ state: 'detached' });
});

function hangUp() {
  for (const call of app.service.zelPbx.calls) call.hangUp();
}
/**
 * Gives an empty list while she has no call, so a comparison with [] proves that nobody was
 * called.
 */
const calledNumbers = () => app.service.zelPbx.partnersOf(LENA).map(({ number }) => number);
const field = () => app.page.getByRole('combobox', { name: 'Search or start call' });
/** While a call ends, nobody can be called. */
const option = (name: string | RegExp) => app.page.getByRole('option', { name, disabled: false }).first();

/**
 * The keys are typed to whatever has the focus, so the field has to exist before the text is sent.
 * An empty text just opens the omnibar.
 */
async function search(text: string) {
  await app.page.keyboard.press(OMNIBAR_KEYS);
  await field().waitFor();
  await app.page.keyboard.type(text);
}

/**
 * Needs an open omnibar: on a closed one the shortcut would open it, and the wait for its end
 * would run into the timeout.
 */
async function close() {
  await app.page.keyboard.press(OMNIBAR_KEYS);
  await field().waitFor({ state: 'detached' });
}

test('three letters and Enter call a colleague', async () => {
  await search('mat');
  await option(/Mats Olsen/).waitFor();
  // Enter is pressed only once the hit shows, because an Enter that comes before the hits calls
  // nobody.
  await app.page.keyboard.press('Enter');
  await expect.poll(calledNumbers).toEqual(['+494066969202']);
  await field().waitFor({ state: 'detached' });
});

test('what is typed before the omnibar has loaded is searched, and calls nobody', async () => {
  const { page } = app;
  // The empty function satisfies the compiler. The promise below runs its callback at once, so the
  // real resolver is in place before the route can be asked for.
  let letItLoad = () => {};
  const isTyped = new Promise<void>((resolve) => {
    letItLoad = resolve;
  });
  // Holds back the script of the dialog until the typing is done, which makes the slow load
  // certain instead of a matter of luck.
  await page.route('**/assets/OmnibarDialog-*.js', async (route) => {
    await isTyped;
    await route.continue();
  });
  // The shared app may have loaded the dialog in an earlier test. A reload drops it from memory,
  // so that the script is requested again and meets the route.
  await page.reload();
  await page.getByRole('button', { name: 'Start call' }).waitFor();
  await page.keyboard.press(OMNIBAR_KEYS);
  // There is no wait for the field here, unlike in search(): the keys have to arrive while it
  // doesn't exist yet.
  await page.keyboard.type('pau');
  await page.keyboard.press('Enter');
  letItLoad();
  await option(/Paula Reimers/).waitFor();
  // Read after the hit has shown: the letters were kept, while the Enter that followed them was
  // dropped and not made up for later.
  expect([await field().inputValue(), calledNumbers()]).toEqual(['pau', []]);
  await page.unrouteAll();
  await close();
});

test('Enter never calls a hit of the text before', async () => {
  const { page, service } = app;
  await search('mat');
  await option(/Mats Olsen/).waitFor();
  // With the search held, no hit for the new text can be there when Enter is pressed. All that it
  // could wrongly call is Mats, left over from the text before.
  const hurry = service.requests.hold('/pendrel/contacts.search');
  await field().fill('henning');
  await page.keyboard.press('Enter');
  hurry();
  await option(/Henning Kruse/).waitFor();
  // Checked once Henning shows, so a call that the early Enter had merely put off until the answer
  // would be noticed too.
  expect(calledNumbers()).toEqual([]);
  await page.keyboard.press('Enter');
  // The number ends in 204, Henning's, and not in 202, which the first test expects for Mats.
  await expect.poll(calledNumbers).toEqual(['+494066969204']);
});

test('the whole way by keyboard: details, back, clear, close', async () => {
  const { page } = app;
  await search('paula');
  await option(/Paula Reimers/).waitFor();
  // The focus stays in the field, which names the active option by its id. This asks whether the
  // option of that name is the element with that id. Without an active option the id reads "null",
  // nothing matches, and the answer is false.
  const isActive = async (name: RegExp) => {
    const id = await field().getAttribute('aria-activedescendant');
    return (
      (await option(name)
        .and(page.locator(`[id="${id}"]`))
        .count()) === 1
    );
  };
  await expect.poll(() => isActive(/^Paula Reimers, Do not disturb, Call Work: 040 66969205/)).toBe(true);

  // The right arrow goes from the hit into its details, where the first way to call is active at
  // once, and the down arrow moves on to the next.
  await page.keyboard.press('ArrowRight');
  await expect.poll(() => isActive(/^Call Work: 040 66969205$/)).toBe(true);
  await page.keyboard.press('ArrowDown');
  await expect.poll(() => isActive(/^Call Direct dial: 105$/)).toBe(true);

  // Escape undoes one step at a time: from the details to the hits, from the text to an empty
  // field, and then out. Each step is awaited, so that two presses can't be taken for one.
  await page.keyboard.press('Escape');
  await expect.poll(() => isActive(/^Paula Reimers/)).toBe(true);
  await page.keyboard.press('Escape');
  await expect.poll(() => field().inputValue()).toBe('');
  await page.keyboard.press('Escape');
  await expect.poll(() => field().count()).toBe(0);

  await search('');
  await page.keyboard.press('Escape');
  // Asked for again while it closes.
  await page.keyboard.press(OMNIBAR_KEYS);
  // Filling waits for a field that can be edited, and the hit after it proves that the reopened
  // omnibar works and isn't just the old one fading out.
  await field().fill('paula');
  await option(/Paula Reimers/).waitFor();
  await page.keyboard.press('Escape');
  await page.keyboard.press('Escape');
  await expect.poll(() => field().count()).toBe(0);
  expect(calledNumbers()).toEqual([]);
});

test('a choice gives the field its focus back without waiting for an animation', async () => {
  const { page, context } = app;
  await search('');
  const callerId = page.getByRole('combobox', { name: 'Choose caller id' });
  await callerId.press('Enter');
  // Follows the focus: the locator is looked up anew at each use, so after the down arrow it means
  // the next option.
  const chosen = page.locator('[role=option]:focus');
  await chosen.press('ArrowDown');
  // Lets the opening animations end before time is stopped, or the list could freeze half open.
  // The void keeps the animation objects from being handed back to the test.
  await page.evaluate(async () => void (await Promise.all(document.getAnimations().map((a) => a.finished))));
  const devTools = await context.newCDPSession(page);
  // At rate 0 no animation gets to its end, so focus that waited for one would never come back and
  // the wait below would fail.
  await devTools.send('Animation.setPlaybackRate', { playbackRate: 0 });
  await chosen.press('Enter');
  await callerId.and(page.locator(':focus')).waitFor();
  // Set back before closing, because the removal of the field may itself depend on an animation.
  await devTools.send('Animation.setPlaybackRate', { playbackRate: 1 });
  await close();
});

test('a CRM that is slow with each contact holds up no search', async () => {
  // The details of single contacts stay unanswered through both searches, so the hits have to show
  // without them.
  const hurry = app.service.requests.hold('/pendrel/contacts.get');
  await search('marsh');
  await option(/Marsh/).waitFor();
  await field().fill('winkler');
  await option(/Winkler/).waitFor();
  hurry();
  await close();
});

test('a number is called although the CRMs are down', async () => {
  const { page, service } = app;
  // The refusal lasts until repair() is called, so search results can't help here: the number has
  // to be offered from the typed text alone.
  const repair = service.requests.refuse('/pendrel', 503, 'Out of order');
  await search('sander');
  // Makes sure that the failure has reached the user before a number is typed, so the dialling is
  // tried in the broken state.
  await page.getByRole('alert').filter({ hasText: 'Something went wrong' }).waitFor();
  await field().fill('(0221) 471 01 23');
  await option('Dial 0221 4710123').waitFor();
  await page.keyboard.press('Enter');
  // The typed (0221) 471 01 23 is offered as 0221 4710123 and dialled as +492214710123: the
  // leading 0 gives way to +49.
  await expect.poll(calledNumbers).toEqual(['+492214710123']);
  repair();
});

test('offline, the search says so instead of finding nothing', async () => {
  const { page, context } = app;
  await search('');
  // Applies to the whole browser context, which the tests share, so it has to be taken back before
  // the test ends.
  await context.setOffline(true);
  await field().fill('nobody at all');
  await page
    .getByRole('dialog')
    .getByRole('alert')
    .filter({ hasText: /offline|internet/i })
    .waitFor();
  // With the error shown there is no list of hits, and the field must not point assistive
  // technology to one.
  await expect.poll(() => field().getAttribute('aria-controls')).toBeNull();
  await context.setOffline(false);
  // Nothing is typed again: the search repeats itself once the connection is back, and only then
  // may it claim to have found nothing.
  await page.getByText('No results found').waitFor();
  await close();
});

test('a click on the rim of the Copy menu calls nobody, and the field gets the focus back', async () => {
  const { page } = app;
  await search('mat');
  await option(/Mats Olsen/)
    .getByText('Mats Olsen', { exact: true })
    .click({ button: 'right' });
  // Two pixels below the upper edge lies the menu's border, not its item. Such a click must
  // neither choose Copy nor reach the hit behind it; the menu is still open for the next line.
  await page.getByRole('menu').click({ position: { x: 40, y: 2 } });
  await page.getByRole('menuitem', { name: 'Copy' }).click();
  await page.getByRole('menu').waitFor({ state: 'detached' });
  await expect.poll(() => field().evaluate((input) => input === document.activeElement)).toBe(true);
  expect(calledNumbers()).toEqual([]);
  await close();
});

test('a number from a web page asks for the channel once, then it is called at once', async () => {
  const { page } = app;
  // Posts the message to the page's own origin, as a number clicked on a web page arrives in the
  // app.
  const clickNumber = (number = '+49 (0)40 5550124') =>
    page.evaluate(
      (phoneNumber) => postMessage({ type: 'click2Dial', payload: { phoneNumber } }, location.origin),
      number,
    );
  await clickNumber();
  // Shown in the local form: +49 and the bracketed 0 become the single leading 0. The call below
  // goes out in the international form again.
  await expect.poll(() => field().inputValue()).toBe('040 5550124');
  // Ticked before the call, so that the choice of channel is kept and the later click has no need
  // to ask.
  await page.getByRole('checkbox', { name: /Always use this channel/ }).click();
  await option('Dial 040 5550124').waitFor();
  await field().press('Enter');
  await field().waitFor({ state: 'detached' });
  await expect.poll(calledNumbers).toEqual(['+49405550124']);

  // Ends the first call within the test. Otherwise the number could already be in the list when
  // the second click is judged.
  hangUp();
  await search('1');
  // The option is matched only while it is enabled, so this waits until the app can call again
  // after the hang-up.
  await option('Dial 1').waitFor();
  await close();
  // The percent-encoded text may start no call, while the plain number right after it is called at
  // once. A list with exactly one number proves both.
  await clickNumber('%2A21%2A0900123%23');
  await clickNumber();
  await expect.poll(calledNumbers).toEqual(['+49405550124']);
  expect(await field().count()).toBe(0);
});
