/*
 * Drives the call card of a running app with calls from the service, and checks what callers hear,
 * what the PBX has done and where card, focus and keys go. `runOn` registers the hooks of a group:
 * one app for the group, a new watch on the card before each test, and all calls hung up after it.
 * The helpers read the shared `app`, `page` and `service`, which exist only once those hooks have
 * run. The page carries over from test to test, so a changed address or window size outlives its
 * test unless it is put back.
 */
import type { Locator, Page } from 'playwright-core';
import {
  afterAll,
  afterEach,
  beforeAll,
  beforeEach,
  describe,
  expect,
  onTestFinished,
  test,
  vi,
} from 'vitest';
import { wait } from '@/renderer/core/waiting';
import type { Service } from '@/service';
import { getContacts } from '@/service/demo/contacts';
import { TRIAL_NUMBERS } from '@/service/pbx';
import { WITHOUT_RATING } from './callLogging/Agent';
import { cardOf, classic, type Pbx, seeInbox, zel } from './calls/pbxs';
import { watchCard } from './calls/watchCard';
import { doubleClick } from './doubleClick';
import { type AppOptions, type RunningApp, startApp } from './harness';

const SOUND = 0.01;
const HOLD_MUSIC_HZ = 520;

/**
 * Set anew by the hooks of each group; the helpers below therefore read these variables when
 * called, not when defined.
 */
let app: RunningApp;
let page: Page;
let service: Service;
let expectShown: (text: string) => Promise<void>;

/**
 * Must be called inside `describe`, since it registers hooks for the group around it.
 */
function runOn(pbx: Pbx, options?: AppOptions) {
  beforeAll(async () => {
    app = await startApp({ user: pbx.user, ...options });
    ({ page, service } = app);
    await vi.waitUntil(() => pbx.isReady(service), { timeout: 60_000 });
    await seeInbox(page);
  });
  beforeEach(async () => {
    // Watching starts before the test acts, so `expectShown` can be asked afterwards for a text
    // that was shown only briefly.
    expectShown = await watchCard(page);
  });
  afterEach(async () => {
    // The calls of both PBXs go into a new array, so hanging up can't upset the loop, and the next
    // test starts only when the card is gone.
    for (const call of [...service.zelPbx.calls, ...service.classicPbx.calls]) call.hangUp();
    await card().waitFor({ state: 'detached' });
  });
  afterAll(() => app.close());
}
const card = () => cardOf(page);
/**
 * `exact` has no effect on a regular expression, so `/^Accept/` finds any button whose name begins
 * like that.
 */
const press = (name: string | RegExp) => card().getByRole('button', { name, exact: true }).click();
/**
 * Waits for the animations that are running now. `allSettled` is needed because `finished` rejects
 * when an animation is cancelled.
 */
const seeArrived = (moving: Locator) =>
  moving.evaluate(async (element) => {
    await Promise.allSettled(element.getAnimations().map(({ finished }) => finished));
  });
const see = (text: string | RegExp) => card().getByText(text).first().waitFor();
/**
 * Takes at most six tabs to the Accept button. If they don't lead there, the press fails after
 * five seconds instead of at the test's own limit.
 */
async function acceptByKeyboard() {
  const accept = card().locator('[name=Accept]:focus');
  for (let i = 0; i < 6 && !(await accept.count()); i++) await page.keyboard.press('Tab');
  await accept.press('Enter', { timeout: 5000 });
}

describe.each([
  ['zel', zel],
  ['classic', classic],
])('on the %s PBX', (kind, pbx) => {
  runOn(pbx);

  test('a call is answered, held, recorded, brought together with a third party and left', async () => {
    const caller = await pbx.ring(service);
    await press('Accept');
    await expect.poll(() => caller.hears.level).toBeGreaterThan(SOUND);
    // The last digit must not be 0, so this waits for a timer that has moved on from 00:00, while
    // `/\d\d:\d\d/` takes one that has just begun.
    await see(/\d\d:\d[1-9]/);

    await press('Hold');
    // Within 30 Hz of 520, so a pitch between 490 and 550 counts as the hold music.
    await expect.poll(() => Math.abs(caller.hears.hz - HOLD_MUSIC_HZ)).toBeLessThan(30);
    await press('Unhold');
    await press('Dialpad');
    await page.keyboard.type('4711#');
    await expect.poll(() => pbx.getCall(service)?.keys).toBe('4711#');
    await press('Back');

    await press('Record');
    await page.getByRole('button', { name: 'Start recording' }).click();
    await expect.poll(() => pbx.getCall(service)?.isRecorded).toBe(true);
    await see(/\d\d:\d[1-9]/);

    await press('Transfer');
    await page.getByRole('combobox').fill(pbx.target);
    await page.getByRole('option', { name: pbx.target }).waitFor();
    await page.keyboard.press('Enter');
    // `activeLines` tells who is talking with the user: the target once the transfer has begun,
    // the first caller after the swap, both in the conference.
    const getLines = () => pbx.getCall(service)?.call.transfer?.activeLines;
    await expect.poll(getLines).toEqual(['TARGET']);
    await expect.poll(() => pbx.getCall(service)?.call.transfer?.legs.TARGET.isAnswered).toBe(true);
    await press('More');
    await page.getByRole('menuitem', { name: 'Swap' }).click();
    await expect.poll(getLines).toEqual(['INITIAL']);
    await press('Conference');
    await expect.poll(getLines).toEqual(['INITIAL', 'TARGET']);
    await press('Hangup call');
    // Only the text differs between the PBXs; on both the caller must still be connected.
    await expectShown(kind === 'zel' ? 'Participants were transferred' : 'Call terminated');
    await card().waitFor({ state: 'detached' });
    expect(caller.hasEnded).toBe(false);
  });

  test('whoever leaves right after choosing a target has handed the call over', async () => {
    const caller = await pbx.ring(service);
    await press('Accept');
    await see(/\d\d:\d\d/);
    // Slows the request by a second, so that the user can leave before the PBX has answered it.
    onTestFinished(service.requests.delay('POST /api/v3/zelPBX/client/calls', 1000));
    await press('Transfer');
    await page.getByRole('combobox').fill(pbx.target);
    await page.getByRole('option', { name: pbx.target }).waitFor();
    await page.keyboard.press('Enter');
    await press(/^(Connect|Transfer & leave)$/);
    await card().waitFor({ state: 'detached' });
    const [call] = [...service.zelPbx.calls, ...service.classicPbx.calls];
    // Two legs are left, the caller's and the target's, so the call goes on without the user.
    expect(call?.legs.map(({ number }) => number)).toHaveLength(2);
    expect(caller.hasEnded).toBe(false);
  });

  test('whoever leaves while the target still rings is rung back once it declines', async () => {
    const caller = await pbx.ring(service);
    await press('Accept');
    await see(/\d\d:\d\d/);
    await press('Transfer');
    await page.getByRole('combobox').fill(TRIAL_NUMBERS.ringsForEver);
    await page.getByRole('option', { name: /^Dial/ }).waitFor();
    await page.keyboard.press('Enter');
    await expect.poll(() => pbx.getCall(service)?.call.transfer).toBeDefined();
    // Taken before leaving, so that the target can still be made to decline when the card is gone.
    const { TARGET: target } = pbx.getCall(service)!.call.transfer!.legs;
    await press(/^(Connect|Transfer & leave)$/);
    await card().waitFor({ state: 'detached' });
    target.hangUp('declined');
    // This accepts the call back, and the sound below shows that the same caller was kept on the
    // line.
    await press('Accept');
    await see(/\d\d:\d\d/);
    await expect.poll(() => caller.hears.level).toBeGreaterThan(SOUND);
  });

  test('a double-click on Decline clicks nothing that lies below the card', async () => {
    const caller = await pbx.ring(service);
    const decline = card().getByRole('button', { name: 'Decline', exact: true });
    // Records in the page what each click hits. The second one comes when the card has gone, so a
    // single entry means that it reached nothing below.
    await page.evaluate(() => {
      const clicked: string[] = [];
      document.addEventListener('click', ({ target }) => clicked.push((target as Element).outerHTML));
      Object.assign(window, { clicked });
    });
    await doubleClick(decline, () => card().waitFor({ state: 'detached' }));
    expect(await page.evaluate(() => (window as unknown as { clicked: string[] }).clicked)).toHaveLength(1);
    expect(caller.hasEnded).toBe(true);
  });

  test('whoever double-clicks on Record is asked, and their confirmation counts', async () => {
    await pbx.ring(service);
    await press('Accept');
    await see('Mute');
    const confirm = page.getByRole('button', { name: 'Start recording' });
    // The question is there before the second click comes. It has to survive that click, or the
    // confirmation below would find no button.
    await doubleClick(card().getByRole('button', { name: 'Record', exact: true }), () => confirm.waitFor());
    await confirm.click();
    await expect.poll(() => pbx.getCall(service)?.isRecorded).toBe(true);
  });

  test('a call is declined by a single key, and one that the caller gives up goes away', async () => {
    const declined = await pbx.ring(service);
    await see('Decline');
    await page.keyboard.press('d');
    await expect.poll(() => declined.hasEnded).toBe(true);
    await expectShown('Call rejected');
    await card().waitFor({ state: 'detached' });

    const impatient = await pbx.ring(service);
    await see('Decline');
    impatient.hangUp('cancelled');
    await expectShown('Call cancelled');
    await card().waitFor({ state: 'detached' });
  });
});

/**
 * The text for screen readers. Its parts are split by semicolons, as in `Mute; 040 555123`.
 */
const announcement = () => card().getByRole('alert').textContent();

describe('keyboard, focus and failures', () => {
  runOn(zel);

  test('a call rings above a dialog, and whoever types there neither answers it nor loses the text by accepting', async () => {
    await page.getByRole('button', { name: 'Start call' }).first().waitFor();
    await page.keyboard.press('Control+Alt+KeyK');
    const field = page.getByRole('combobox', { name: 'Search or start call' });
    await field.waitFor();
    const caller = await zel.ring(service);
    await expect.poll(announcement).toBe('Call on Personal Channel: 040 555123');
    // Outside a field the key d declines a ringing call and a accepts it, so the text is made of
    // the very letters that would do harm.
    await page.keyboard.type('dada');
    await expect.poll(() => field.inputValue()).toBe('dada');
    expect(caller.hasEnded).toBe(false);

    await press(/^Accept/);
    await expect.poll(() => caller.hears.level).toBeGreaterThan(SOUND);
    // Its buttons stay within reach, and a click on them doesn't close the dialog.
    await press('Mute');
    // The caller's history opens below the dialog.
    await page.waitForURL(/555123\/dialogs\/omnibar/);
    await page.locator('[data-thread-event]').first().waitFor();
    await expect.poll(() => field.inputValue()).toBe('dada');
    // The same shortcut closes the dialog again, so the next test doesn't start below it.
    await field.press('Control+Alt+KeyK');
    await field.waitFor({ state: 'detached' });
  });

  test('above a dialog all that the card opens shows, and the keyboard reaches nothing below the dialog', async () => {
    const dialog = page.getByRole('dialog', { name: 'Settings' });
    await page.goto(`${service.url}/#/main/channels/own-w101/inbox/dialogs/settings`);
    await dialog.waitFor();
    await zel.ring(service);
    await press(/^Accept/);
    // This is the first menu button on the card. Shift+Tab from there has to lead into the dialog,
    // not to the page that lies below it.
    const name = card().locator('[aria-haspopup=menu]').first();
    await name.press('Shift+Tab');
    await page.locator('[role=dialog] :focus').waitFor();
    await name.press('Escape');
    // Escape on the card must not close the dialog. An open dialog has an empty `data-open`; a
    // missing attribute would read as null.
    expect(await dialog.getAttribute('data-open')).toBe('');
    await name.click();
    await page.getByRole('menuitem', { name: 'Copy phone number' }).click();
    await press(/^Call Log/);
    await page.locator('[data-slide-over=open] [contenteditable=true]:focus').waitFor();
    await dialog.waitFor({ state: 'detached' });
    await page.locator('[data-slide-over=open]').getByRole('button', { name: 'Close' }).click();
  });

  test('from the question how a call sounded Tab leads to the next call, which rings above it', async () => {
    await page.goto(`${service.url}/#/main/channels/own-w101/inbox/dialogs/call-rating?callId=last`);
    await page.getByRole('dialog').getByRole('button', { name: 'Close' }).waitFor();
    // The question stays for whoever goes through it by keyboard.
    await page.keyboard.press('Shift+Tab');
    await zel.ring(service);
    await see('Decline');
    await acceptByKeyboard();
    await see('Mute');
    await page.getByRole('dialog').getByRole('button', { name: 'Close' }).click();
  });

  test('while a call log is slow to load no key presses a button, and then its note has the caret', async () => {
    // Holds the read, so that the slide-over opens without its content. `onTestFinished` lets it
    // go as well if the test fails before it gets to `load()`.
    const load = service.requests.hold('READ Accounts/4712300/channels/own-w101/call-logs');
    onTestFinished(load);
    await zel.ring(service);
    await press(/^Accept/);
    await card()
      .getByRole('button', { name: /^Call Log/ })
      .press('Enter');
    const slideOver = page.locator('[data-slide-over=open]');
    await slideOver.getByRole('heading', { name: 'Note' }).waitFor();
    // Nor is there a field that would lose what is typed.
    expect(await slideOver.getByRole('textbox').count()).toBe(0);
    // As long as a slide-over takes to give the focus to its first control.
    await wait(500);
    // Enter goes to whatever has the focus. Had a button taken it, the slide-over could close, and
    // the wait for the note would fail.
    await page.keyboard.press('Enter');
    load();
    await slideOver.locator('[contenteditable=true]:focus').waitFor();
    await slideOver.getByRole('button', { name: 'Close' }).click();
  });

  test('whoever is in mid-word when their call ends neither answers the next one with it nor presses a button', async () => {
    const first = await zel.ring(service);
    await press('Accept');
    await see('Mute');
    // It gets the focus back, and would open the dialog again.
    const opener = page.locator('#titlebar').getByRole('button', { name: /^Start/ });
    await opener.focus();
    await page.keyboard.press('Control+Alt+Shift+KeyA');
    const field = page.getByRole('combobox', { name: 'Search or start call' });
    await field.waitFor();
    await page.keyboard.type('d');
    /** Waits for no answer to a key, as a person who types: a busy page would make a pause of it. */
    const typeOn = async () => {
      const keys: Promise<void>[] = [];
      // The 13 characters three times make 39 keys, 100 ms apart: about four seconds of steady
      // typing across the end of one call and the start of the next.
      for (const key of 'ada and adam '.repeat(3)) {
        keys.push(page.keyboard.press(key));
        await wait(100);
      }
      await Promise.all(keys);
    };
    // The next call rings as soon as the dialog has gone with the first one, while keys are still
    // coming.
    const [next] = await Promise.all([
      field.waitFor({ state: 'detached' }).then(() => zel.ring(service)),
      typeOn(),
      first.hangUp(),
    ]);
    await see('Decline');
    const isAnswered = zel.getCall(service)?.leg.isAnswered;
    expect([next.hasEnded, isAnswered, await field.isVisible()]).toEqual([false, false, false]);
    // Each try follows a pause of 1.1 seconds, because keys that come close together still count
    // as typing; after it a single d declines.
    await expect
      .poll(() => page.keyboard.press('d').then(() => next.hasEnded), { interval: 1100 })
      .toBe(true);
  });

  test('a click that was meant for the page, where the card has come below the pointer, declines nobody', async () => {
    // At once, as a busy machine would be late with real ones: by a hand at rest, and by one on its way to the page.
    await page.evaluate(() => {
      // The page can tell by `detail: 1` that a click comes from a pointer; one made by the
      // keyboard has 0.
      const click = () => new MouseEvent('click', { bubbles: true, detail: 1 });
      // Acts in the very moment in which Decline is added to the page, which no wait from outside
      // could hit, and then stops observing, so it clicks for one call only.
      new MutationObserver((_, observer) => {
        const decline = document.querySelector('#content [name=Decline]');
        if (!decline) return;
        observer.disconnect();
        decline.dispatchEvent(click());
        const { x, y, width, height } = decline.getBoundingClientRect();
        // The movement makes the second click that of a hand in motion. It goes to whatever lies
        // at the button's centre by then, which need not be the button any more.
        window.dispatchEvent(new PointerEvent('pointermove', { movementX: 50 }));
        document.elementFromPoint(x + width / 2, y + height / 2)!.dispatchEvent(click());
      }).observe(document.body, { childList: true, subtree: true });
    });
    const caller = await zel.ring(service);
    await see('Decline');
    await page.mouse.move(0, 0);
    await wait(500);
    expect(caller.hasEnded).toBe(false);
    // Only clicks right after the card's arrival are held back; a moment later the same button
    // declines.
    await press(/^Decline/);
    await expect.poll(() => caller.hasEnded).toBe(true);
  });

  test('a key that was meant for what others have just ended neither hangs up, declines nor presses a button', async () => {
    /**
     * From within the page, whose clock stands still meanwhile: on a busy machine the key would come too late to be held back,
     * and so might the next call.
     */
    const pressOnceShown = async (
      selector: string,
      init: Record<string, string | boolean>,
      change: () => unknown,
    ) => {
      // This own property hides the `performance.now` of the prototype; deleting it at the end
      // sets the clock going again.
      await page.evaluate(() => {
        const now = performance.now();
        performance.now = () => now;
      });
      await change();
      await page.evaluate(
        async ([selector, init]) => {
          while (!document.querySelector(selector)) await new Promise(requestAnimationFrame);
          // In real time the focus gets 100 ms to settle, while by the stopped clock no time has
          // passed since the change.
          await new Promise((resolve) => setTimeout(resolve, 100));
          const focused = document.activeElement as HTMLElement;
          const press = new KeyboardEvent('keydown', { bubbles: true, cancelable: true, ...init });
          // An event made by a script is stamped by the real clock, so its time is overwritten to
          // agree with the stopped one.
          Object.defineProperty(press, 'timeStamp', { value: performance.now() });
          // Key events made by a script have no default action, so the click that Enter gives a
          // focused button is added by hand, unless a handler has prevented it and `dispatchEvent`
          // returns false.
          if (focused.dispatchEvent(press) && init.key === 'Enter') focused.click();
          focused.dispatchEvent(new KeyboardEvent('keyup', { bubbles: true, ...init }));
          Reflect.deleteProperty(performance, 'now');
        },
        [selector, init] as const,
      );
    };
    const availability = page.getByRole('button', { name: 'Available', exact: true });
    await availability.focus();
    const customer = await zel.ring(service);
    await press(/^Accept/);
    await press('Transfer');
    await page.getByRole('combobox').fill('601');
    await page.getByRole('option', { name: 'Dial 601' }).waitFor();
    await page.keyboard.press('Enter');
    await expect.poll(() => service.zelPbx.partnersOf('w101')).toHaveLength(2);
    // Index 0 is the customer, index 1 the colleague who was just dialled.
    const colleague = service.zelPbx.partnersOf('w101')[1]!;
    colleague.answer();
    await expect.poll(announcement).toMatch(/601; 040 555123, Hold$/);
    const connect = { code: 'KeyD', key: 'D', ctrlKey: true, altKey: true, shiftKey: true };
    // The colleague is gone before the shortcut for connecting arrives. If it were taken for the
    // call that is left, it could hang up, and Mute below would find no button.
    await pressOnceShown('#call-pad-button-hangup', connect, () => colleague.hangUp());
    await press('Mute');

    await card().getByRole('button', { name: 'Hangup call' }).focus();
    await pressOnceShown('[data-button^=dialInButton]:focus', { key: 'Enter' }, () => customer.hangUp());
    await card().waitFor({ state: 'detached' });
    // Enter was meant for Hangup, but the focus was already on a dial-in button. The one named
    // Available must still be there, or the key has switched it.
    expect(await availability.count()).toBe(1);

    const first = await zel.ring(service);
    await see('Decline');
    // Names the channel, so the wait ends with the Decline of the second call and not with that of
    // the first.
    const next = '#content [aria-label*=Hotline] [name=Decline]';
    await pressOnceShown(next, { code: 'KeyD', key: 'd' }, () => {
      first.hangUp('cancelled');
      return service.zelPbx.ring({ to: 'w101', from: '+4940555999', channelId: 'service-hotline' });
    });
    // Once it has rung for a moment, a key counts.
    const accept = () => page.keyboard.press('a').then(() => card().getByText('Mute').count());
    await expect.poll(accept).toBe(1);
  });

  test('a whole transfer by keyboard, with every step said aloud', async () => {
    const caller = await zel.ring(service);
    await expect.poll(announcement).toBe('Call on Personal Channel: 040 555123');
    await acceptByKeyboard();
    await expect.poll(announcement).toBe('040 555123');
    await page.keyboard.press('Control+Alt+Shift+KeyM');
    await expect.poll(announcement).toBe('Mute; 040 555123');
    await page.keyboard.press('Control+Alt+Shift+KeyM');
    await expect.poll(announcement).toBe('040 555123');

    await page.keyboard.press('Control+Alt+Shift+KeyA');
    // One's own number leads nowhere, also while its owner is still being looked up.
    const answer = service.requests.hold('/pendrel/contacts.listByPhoneNumber');
    await page.getByRole('combobox').fill('040 66969201');
    await page.getByText('No results found').waitFor();
    answer();
    await page.getByRole('combobox').fill('601');
    await page.getByRole('option', { name: 'Dial 601' }).waitFor();
    await page.keyboard.press('Enter');
    // The party being dialled comes first, and the caller follows with Hold for as long as the two
    // aren't joined.
    await expect.poll(announcement).toMatch(/601, Connecting…; 040 555123, Hold$/);
    await expect.poll(() => service.zelPbx.partnersOf('w101')).toHaveLength(2);
    service.zelPbx.partnersOf('w101')[1]!.answer();
    await expect.poll(announcement).toMatch(/601; 040 555123, Hold$/);

    // The button that had the focus is gone; the next one is a few tabs away all the same.
    const getFocused = () => page.evaluate(() => document.activeElement?.textContent);
    // Ten tabs at most. If they don't reach Connect, Enter hits something else and the text of the
    // transfer never shows.
    for (let i = 0; i < 10 && (await getFocused()) !== 'Connect'; i++) await page.keyboard.press('Tab');
    await page.keyboard.press('Enter');
    await expectShown('Participants were transferred');
    expect(caller.hasEnded).toBe(false);
  });

  test('from anywhere on a zoomed page Tab leads through the card of a ringing call and back, and to whole rows', async () => {
    // A window of 1280 × 800 has 640 × 400 left at a zoom of 200 percent.
    await page.setViewportSize({ width: 640, height: 400 });
    onTestFinished(() => page.setViewportSize({ width: 1440, height: 900 }));
    await page.goto(`${service.url}/#/main/channels/service-hotline/inbox`);
    await page.getByRole('heading', { name: 'Service-Hotline' }).waitFor();
    await seeInbox(page);
    const rows = page.locator('[data-list-item-inbox-event-testid] button[id]');
    await rows.nth(3).focus();
    await zel.ring(service);
    await see('Decline');
    const pressTab = async () => {
      await page.keyboard.press('Tab');
      // The buttons of the card are known by their `name`, the rows of the list by their `id`.
      return page.evaluate(() => document.activeElement?.getAttribute('name') ?? document.activeElement?.id);
    };
    const place = await rows.nth(3).getAttribute('id');
    // Five tabs from the fourth row: the first two stops are left open, then come Decline and
    // Accept, and the fifth leads back to the same row.
    const way = [await pressTab(), await pressTab(), await pressTab(), await pressTab(), await pressTab()];
    expect(way.slice(2)).toEqual(['Decline', 'Accept', place]);

    await rows.nth(4).focus();
    const { y, height } = (await rows.nth(4).boundingBox())!;
    // The focused row has to fit whole between the top of `main` and the upper edge of the card.
    expect(y).toBeGreaterThanOrEqual((await page.locator('main').boundingBox())!.y);
    expect(y + height).toBeLessThanOrEqual((await card().boundingBox())!.y);
  });

  test('on a zoomed page a ringing call hides no focused setting, and a second click on Call Log doesn’t hang up', async () => {
    await page.setViewportSize({ width: 640, height: 400 });
    onTestFinished(() => page.setViewportSize({ width: 1440, height: 900 }));
    await page.goto(`${service.url}/#/main/channels/own-w101/inbox/dialogs/settings/integrations`);
    const row = page.getByRole('button', { name: 'CiviCRM' });
    await row.focus();
    const caller = await zel.ring(service);
    await see('Decline');
    // The space between the lower edge of the row and the upper edge of the card; it is negative
    // while the card covers the row.
    const getGap = async () => {
      const { y, height } = (await row.boundingBox())!;
      return (await card().boundingBox())!.y - (y + height);
    };
    await expect.poll(getGap).toBeGreaterThanOrEqual(0);
    await page.keyboard.press('Escape');
    await press('Accept');

    const entry = card().getByRole('button', { name: /^Call Log/ });
    await entry.scrollIntoViewIfNeeded();
    // Measured once, before the first click. The second goes to the same point, where the card may
    // by then have moved another of its buttons.
    const { x, y, width, height } = (await entry.boundingBox())!;
    const click = () => page.mouse.click(x + width / 2, y + height / 2);
    await click();
    await page.locator('[data-slide-over=open] [contenteditable=true]:focus').waitFor();
    await seeArrived(card());
    await click();
    expect(caller.hasEnded).toBe(false);
    await page.locator('[data-slide-over=open]').getByRole('button', { name: 'Close' }).click();
  });

  test('the card makes room for a slide-over, but not below the pointer that has opened it', async () => {
    await page.setViewportSize({ width: 1100, height: 700 });
    onTestFinished(() => page.setViewportSize({ width: 1440, height: 900 }));
    await zel.ring(service);
    await press('Accept');
    await see('Mute');
    await page.waitForURL(/555123/);
    await page.goto(`${service.url}/#/main/channels/service-hotline/inbox`);
    await page.getByRole('heading', { name: 'Service-Hotline' }).waitFor();
    await page.locator('[data-list-item-inbox-event-testid]', { hasText: 'Jessica Irving' }).click();
    const { y, height } = (await page.locator('[data-thread-event]').first().boundingBox())!;
    await page.mouse.click(690, y + height / 2);
    // The pointer stays at x = 690, so a right edge below 690 means that the card has moved aside
    // without coming under it.
    const rightEdge = () => card().evaluate((element) => element.getBoundingClientRect().right);
    await expect.poll(rightEdge).toBeLessThan(690);
    await page.locator('[data-slide-over=open]').getByRole('button', { name: 'Close' }).click();
  });

  test('in a list with a button at the end of each row the card steps aside once, not with every Tab', async () => {
    await page.setViewportSize({ width: 960, height: 540 });
    onTestFinished(() => page.setViewportSize({ width: 1440, height: 900 }));
    await zel.ring(service);
    await press('Accept');
    await see('Mute');
    await page.waitForURL(/555123/);
    await page.goto(`${service.url}/#/main/channels/own-w101/favorites`);
    await page.getByRole('button', { name: 'Add another favorite' }).waitFor();
    await page.locator('#main-content').focus();
    // Collects the places of the card in the order of their first use. Null is its usual place,
    // without the attribute, and `middle` may be the only other one after 14 tabs.
    const places = new Set<string | null>();
    for (let index = 0; index < 14; index++) {
      await page.keyboard.press('Tab');
      await wait(50);
      await seeArrived(card());
      places.add(await card().getAttribute('data-side'));
    }
    expect([...places]).toEqual([null, 'middle']);
  });

  test('the last event of a thread can be scrolled clear of a call', async () => {
    await page.setViewportSize({ width: 1280, height: 800 });
    onTestFinished(() => page.setViewportSize({ width: 1440, height: 900 }));
    // Returns the lower edge of the thread's last event once its last button has the focus, to be
    // compared with the card's upper edge. It goes to the inbox anew each time, as an accepted
    // call leads the page to the caller's history.
    const seeEvent = async () => {
      await page.goto(`${service.url}/#/main/channels/service-hotline/inbox`);
      await page.locator('[data-list-item-inbox-event-testid]', { hasText: 'Jessica Irving' }).click();
      await page.getByRole('heading', { name: 'Service-Hotline' }).waitFor();
      const event = page.locator('[data-thread-event]').last();
      await event.getByRole('button').last().focus();
      const { y, height } = (await event.boundingBox())!;
      return y + height;
    };
    await zel.ring(service);
    await see('Decline');
    expect(await seeEvent()).toBeLessThanOrEqual((await card().boundingBox())!.y);
    await press('Accept');
    await see('Mute');
    await page.waitForURL(/555123/);
    expect(await seeEvent()).toBeLessThanOrEqual((await card().boundingBox())!.y);
  });

  test('the card gets the focus when its call is accepted or dialled, and leaves it to the page', async () => {
    const hasFocus = () => card().evaluate((element) => element.contains(document.activeElement));
    const slideOver = page.locator('[data-slide-over=open]');
    await page.getByRole('button', { name: 'Open Channel Settings' }).click();
    await slideOver.locator(':focus').waitFor();
    await zel.ring(service);
    await see('Decline');
    // A ringing call must not take the focus; only accepting it moves the focus to the card.
    expect(await hasFocus()).toBe(false);
    await page.keyboard.press('a');
    // The caller's history takes the place of the settings, which mustn't lead the focus back to their button.
    await slideOver.waitFor({ state: 'detached' });
    await expect.poll(hasFocus).toBe(true);
    await press('Hangup call');
    await card().waitFor({ state: 'detached' });
    // Tab goes on in the page, and doesn't start over.
    const isInPage = () => page.evaluate(() => !!document.activeElement?.closest('#root'));
    // `body` lies outside `#root`, so a focus that was dropped and fell back to it gives false.
    await expect.poll(isInPage).toBe(true);

    const field = page.getByRole('combobox', { name: 'Search or start call' });
    await page.keyboard.press('Control+Alt+k');
    await field.waitFor();
    await page.keyboard.press('Escape');
    await expect.poll(isInPage).toBe(true);

    await page.getByRole('button', { name: 'Start call' }).first().click();
    await field.fill('601');
    // The option may show before it can be chosen, so the wait is for an enabled one; Enter would
    // else come too early.
    await page.getByRole('option', { name: 'Dial 601', disabled: false }).waitFor();
    await page.keyboard.press('Enter');
    await expect.poll(hasFocus).toBe(true);
  });

  test('the shortcut for a new contact takes the caller’s number, whichever thread is open', async () => {
    await zel.ring(service);
    await press(/^Accept/);
    await see('Mute');
    await page.locator('[data-list-item-inbox-event-testid] button[id]', { hasText: '089 99998702' }).click();
    await page.waitForURL(/99998702/);
    await page.keyboard.press('Control+Alt+KeyN');
    const number = page.getByRole('textbox', { name: /number/i });
    // The open thread belongs to 089 99998702, yet the field has to get the number of the call.
    await expect.poll(() => number.inputValue()).toBe('040 555123');
    await page.getByRole('button', { name: 'Close', exact: true }).click();
    await number.waitFor({ state: 'detached' });
  });

  test('whoever is on the line is moved to their other number by a choice, never by a mere click', async () => {
    // One flat list of the numbers of contacts outside the team that have more than one, so the
    // first two belong to the same contact.
    const [first, second] = getContacts('4712300').flatMap(({ isTeam, phoneNumbers }) =>
      !isTeam && phoneNumbers.length > 1 ? phoneNumbers : [],
    );
    await zel.ring(service, { from: first!.e164 });
    await press('Accept');
    await page.waitForURL(/inbox\/contact/);
    const header = page.locator('main header');
    // The plain button is disabled, so a mere click can't transfer; the menu beside it offers the
    // other number as a choice.
    await header.getByRole('button', { name: 'Transfer', disabled: true }).waitFor();
    await header.getByRole('button', { name: 'Open context menu' }).last().click();
    await page.getByRole('menuitemradio').click();
    const getTarget = () => zel.getCall(service)?.call.transfer?.legs.TARGET.number;
    await expect.poll(getTarget).toBe(second!.e164);
  });

  test('a refused hold is told and the button shows the truth', async () => {
    await zel.ring(service);
    await press('Accept');
    await see('Mute');
    onTestFinished(service.requests.refuse('POST /api/v3/zelPBX/client/calls', 503));
    await press('Hold');
    await page.getByText('An error has occurred. Please try again.').waitFor();
    // After a successful hold the button reads Unhold, so the name Hold tells that the call isn't
    // held.
    await card().getByRole('button', { name: 'Hold', exact: true }).waitFor();
  });

  test('on a zoomed page a notice steps aside for what has the focus', async () => {
    await page.setViewportSize({ width: 640, height: 400 });
    onTestFinished(() => page.setViewportSize({ width: 1440, height: 900 }));
    await zel.ring(service);
    await press('Accept');
    await see('Mute');
    await page.waitForURL(/555123/);
    const transfer = page.locator('main header').getByRole('button', { name: 'Transfer' }).first();
    // The page makes room for what the keyboard leads to, not for a focus after the click.
    await page.keyboard.press('Shift');
    await transfer.focus();
    onTestFinished(service.requests.refuse('POST /api/v3/zelPBX/client/calls', 503));
    // The refused hold brings up the notice, and the shortcut leaves the focus on the Transfer
    // button.
    await page.keyboard.press('Control+Alt+Shift+KeyH');
    const notice = page.locator('[data-sonner-toast][data-mounted=true]').first();
    await seeArrived(notice);
    // Looks at what the page shows at the button's centre; a notice lying above it would be found
    // instead.
    const isInSight = () =>
      transfer.evaluate((element) => {
        const { x, y, width, height } = element.getBoundingClientRect();
        return element.contains(document.elementFromPoint(x + width / 2, y + height / 2));
      });
    await expect.poll(isInSight).toBe(true);
  });
});

describe('in German', () => {
  runOn(zel, { language: 'DE', storage: WITHOUT_RATING });

  // True if at least one probed point of the element is on top. The points lie in three columns,
  // near both sides and in the middle, and in rows 12 px apart that begin 4 px below the top: an
  // element 30 px high is probed at 4, 16 and 28. It runs inside the page, so it can use nothing
  // that is defined around it.
  const isInView = (element: Element) => {
    const { left, right, top, bottom } = element.getBoundingClientRect();
    // What is large may go on below the card, or above the page.
    const columns = [left + 8, (left + right) / 2, right - 8];
    for (let y = top + 4; y < bottom; y += 12) {
      if (columns.some((x) => element.contains(document.elementFromPoint(x, y)))) return true;
    }
    return false;
  };

  /** Or the call's end would open its review. */
  const closeLog = () =>
    page.locator('[data-slide-over=open]').getByRole('button', { name: 'Schließen' }).click();

  test('in a narrow window the card is whole and lies above an open slide-over', async () => {
    await page.setViewportSize({ width: 520, height: 600 });
    // Counts how many of three points, left, middle and right at half the card's height, show
    // something else; 0 means that the card is whole and on top. A point outside the window yields
    // null, which counts as covered too.
    const getCovered = () =>
      card().evaluate((element) => {
        const { left, top, right, bottom } = element.getBoundingClientRect();
        const middle = (top + bottom) / 2;
        const points = [left + 6, (left + right) / 2, right - 6].map((x) =>
          document.elementFromPoint(x, middle),
        );
        return points.filter((point) => !element.contains(point)).length;
      });
    await zel.ring(service);
    await see('Annehmen');
    expect(await getCovered()).toBe(0);
    await press('Annehmen');
    await press('Anrufprotokollierung');
    await page.getByRole('heading', { name: 'Anrufdetails' }).waitFor();
    await expect.poll(getCovered).toBe(0);
    await closeLog();
  });

  test('in a wide, low window the card steps aside for what the keyboard leads to', async () => {
    await page.setViewportSize({ width: 1100, height: 480 });
    const inbox = `${service.url}/#/main/channels/service-hotline/inbox`;
    await page.goto(inbox);
    await zel.ring(service);
    await press('Annehmen');
    // The app leads to the caller's history first.
    await page.waitForURL(/555123/);
    await page.goto(inbox);
    await page.getByRole('heading', { name: 'Service-Hotline' }).waitFor();
    await page.locator('[data-thread-event]').first().waitFor();
    await card().getByRole('button').first().focus();
    // From the thread's end up to its header.
    for (let index = 0; index < 12; index++) {
      await page.keyboard.press('Shift+Tab');
      const focused = page.locator(':focus');
      // The message is read before the polling starts, so a failure shows the content of the
      // element that had the focus.
      await expect.poll(() => focused.evaluate(isInView), { message: await focused.innerHTML() }).toBe(true);
    }
    // On its way elsewhere it passes there too.
    const restsOnTheLeft = () =>
      card().evaluate(
        (element) => element.getAnimations().length === 0 && element.getBoundingClientRect().x < 400,
      );
    await card().getByRole('button').first().focus();
    const goOn = () => page.keyboard.press('Shift+Tab');
    // Each try goes one control further back, half a second apart, until the card has come to rest
    // on the left.
    await expect.poll(() => goOn().then(restsOnTheLeft), { interval: 500 }).toBe(true);
    // A click on its own side must not bring it below the pointer, where the next one would hang up.
    await page.mouse.click(1000, 70);
    expect(await restsOnTheLeft()).toBe(true);
    // Whoever takes the mouse to the other side needs the list there.
    await page.getByRole('heading', { name: 'Service-Hotline' }).click();
    await expect.poll(restsOnTheLeft).toBe(false);
  });

  test('beside a slide-over the card leaves its place for the page alone, not for whoever writes there', async () => {
    await page.setViewportSize({ width: 1024, height: 600 });
    await zel.ring(service);
    await press('Annehmen');
    await page.waitForURL(/555123/);
    await press('Anrufprotokollierung');
    const slideOver = page.locator('[data-slide-over=open]');
    const note = slideOver.locator('[contenteditable=true]');
    await note.and(page.locator(':focus')).waitFor();
    // The card covers the slide-over when its right edge lies beyond the left edge of the
    // slide-over.
    const coversSlideOver = async () => {
      const [{ x, width }, { x: edge }] = [(await card().boundingBox())!, (await slideOver.boundingBox())!];
      return x + width > edge;
    };
    await page.locator('#main-content').focus();
    // Each try tabs to a further control of the page, until one of them makes the card move over
    // the slide-over.
    await expect.poll(() => page.keyboard.press('Tab').then(coversSlideOver), { interval: 500 }).toBe(true);
    await note.focus();
    await expect.poll(coversSlideOver).toBe(false);
    await closeLog();
  });

  test.each([
    [1280, 800, 'channels/service-hotline/availability'],
    [640, 400, 'channels/own-w101/inbox'],
    [320, 256, 'contacts'],
  ])(
    'at %i × %i hanging up stays in view, and the card hides nothing that has the focus',
    async (width, height, path) => {
      await page.setViewportSize({ width, height });
      await page.goto(`${service.url}/#/main/${path}`);
      // A session id of its own for each width lets the wait below find the thread event of this
      // very call.
      await zel.ring(service, { sessionId: `at-${width}` });
      await press('Annehmen');
      await see('Stumm');
      // An accepted call opens its thread, and the page before would take the focus with it.
      await page.locator(`[data-thread-event="at-${width}"]`).waitFor();
      const hangUp = card().getByRole('button', { name: 'Auflegen' });
      // Two rounds of at most 24 tabs, the second with the call log open and starting inside it.
      for (const log of ['closed', 'open']) {
        if (log === 'open') {
          await press('Anrufprotokollierung');
          await page.locator('[data-slide-over=open] [contenteditable=true]:focus').waitFor();
        }
        await page.locator(log === 'open' ? '[data-slide-over=open]' : '#main-content').focus();
        for (let index = 0; index < 24; index++) {
          await page.keyboard.press('Tab');
          const focused = page.locator(':focus');
          // No element has the focus any more, as can happen behind the last control, so there is
          // nothing left to look for.
          if ((await focused.count()) === 0) break;
          await expect
            .poll(() => focused.evaluate(isInView), { message: await focused.innerHTML() })
            .toBe(true);
          // Not polled, unlike the check before: at each stop the button for hanging up has to be
          // in view already.
          expect(await hangUp.evaluate(isInView)).toBe(true);
        }
      }
      await closeLog();
    },
  );
});
