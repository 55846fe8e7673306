/*
 * Rings a user who has the app open in two windows and checks which window gets the call, its
 * audio and the headset, and what the other one shows. The first five tests share one app on the
 * classic PBX with `first` and `second` as its windows, and `ringInBoth` needs exactly these two
 * connected. After each test the calls are hung up, and every open page has to lose its card
 * before the next test rings. The last test starts an app of its own for the zel PBX and blocks
 * its pages on purpose.
 */
import type { Page } from 'playwright-core';
import { afterAll, afterEach, beforeAll, expect, onTestFinished, test } from 'vitest';
import { cardOf, classic, RUNNING_TIMER, seeInbox, zel } from './calls/pbxs';
import { watchCard } from './calls/watchCard';
import { EMILY, type RunningApp, signOut, startApp } from './harness';
import { plugInHeadset } from './settings/plugInHeadset';
import { expectSound } from './sipCalls/expectSound';

/** All windows of a user ring. */
let app: RunningApp;
let first: Page;
let second: Page;

/**
 * The entry is JSON whose values are JSON strings again, so the device's name is encoded more than
 * once. The key ends in the uid of the user who signs in.
 */
const HEADSET = {
  isHeadsetPaired: 'true',
  'persist:emily-carter': JSON.stringify({
    hidDevices: JSON.stringify({ selectedDeviceName: 'Headset Duo' }),
    _persist: JSON.stringify({ version: 12 }),
  }),
};

/** The service misses a call's audio only after eight seconds. */
const AT_ONCE = { timeout: 3000 };

const acceptIn = (window: Page) => cardOf(window).getByRole('button', { name: /^Accept/ });
/**
 * Passes at once where no card was shown, so by itself it doesn't prove that one has gone.
 */
const expectIdle = (window: Page) => cardOf(window).waitFor({ state: 'detached' });

async function openWindow() {
  const window = await app.context.newPage();
  await window.goto(app.service.url);
  await seeInbox(window);
  return window;
}

/**
 * A ring before both windows are connected would reach one only, and a window left over from an
 * earlier test would make the count three.
 */
async function ringInBoth() {
  await expect.poll(() => classic.countWindows(app.service)).toBe(2);
  const caller = await classic.ring(app.service);
  await Promise.all([first, second].map((window) => acceptIn(window).waitFor()));
  return caller;
}

async function take(window: Page) {
  await acceptIn(window).click();
  await cardOf(window).getByText(RUNNING_TIMER).first().waitFor();
}

async function expectNoDialling(window: Page) {
  await window.locator('#titlebar').getByRole('button', { name: 'Start call' }).click();
  await window.getByRole('combobox', { name: 'Search or start call' }).fill('600');
  await window.getByRole('option', { name: 'Dial 600', disabled: false }).click();
  await window.getByRole('alert').filter({ hasText: 'only supports one call at a time' }).waitFor();
}

beforeAll(async () => {
  app = await startApp({ user: EMILY, storage: HEADSET });
  // An init script runs only in pages loaded after it. The page that startApp opened is therefore
  // closed, and both windows are opened anew with the headset.
  await app.context.addInitScript(plugInHeadset);
  await app.page.close();
  [first, second] = [await openWindow(), await openWindow()];
});
afterEach(async () => {
  for (const call of app.service.classicPbx.calls) call.hangUp();
  await Promise.all(app.context.pages().map(expectIdle));
});
afterAll(() => app.close());

test('the headset goes with the call, and a second caller doesn’t disturb it', async () => {
  const caller = await ringInBoth();
  const findOwner = async () => {
    const areOpen = await Promise.all([first, second].map((window) => window.evaluate('headset.opened')));
    return [first, second].filter((_, i) => areOpen[i]);
  };
  await expect.poll(findOwner).toHaveLength(1);
  const [ringing] = await findOwner();
  // The call is taken in the window without the headset, so the headset has to move: if `first`
  // holds it while ringing, `second` answers.
  const [taking, idle] = ringing === first ? [second, first] : [first, second];
  await take(taking);
  await idle.getByText('incoming, answered elsewhere').first().waitFor();
  await expect.poll(findOwner).toEqual([taking]);
  await expectIdle(idle);

  const other = await classic.ring(app.service);
  await expect.poll(() => other.hasEnded).toBe(true);
  await expectIdle(idle);
  await expectNoDialling(idle);
  expect([await findOwner(), await taking.evaluate('headset.isLit')]).toEqual([[taking], true]);
  await expectSound(() => caller.hears.level);
});

test('a window that can’t get its microphone says so and leaves the caller to the other one', async () => {
  await expect.poll(() => classic.countWindows(app.service)).toBe(2);
  // Only the next request for a microphone fails: the replacement puts the real method back before
  // it throws, so later calls in this window get their audio.
  await second.evaluate(() => {
    const { getUserMedia } = MediaDevices.prototype;
    MediaDevices.prototype.getUserMedia = async () => {
      MediaDevices.prototype.getUserMedia = getUserMedia;
      throw new DOMException('Could not start audio source', 'NotReadableError');
    };
  });
  const caller = await classic.ring(app.service);
  await second.getByRole('alert').filter({ hasText: 'cannot be used' }).waitFor();
  await take(first);
  await expectSound(() => caller.hears.level);
});

test('a call taken while the push connections are cut stops ringing in the other window', async () => {
  const caller = await ringInBoth();
  // Refused before the connections drop, since a window that reconnects could otherwise join its
  // private channel again and hear of the answer by push.
  const restore = app.service.requests.refuse('POST /gateway/websocket/auth');
  onTestFinished(restore);
  app.service.push.dropConnections();
  await expect.poll(() => classic.countWindows(app.service)).toBe(0);
  await take(first);
  await expectIdle(second);
  await expectSound(() => caller.hears.level);
});

test('closing a window leaves its caller to the other one, and ends a call at once that was taken', async () => {
  const caller = await ringInBoth();
  await first.close();
  await take(second);
  await expectSound(() => caller.hears.level);
  // Opened before `second` closes, so the call has to end although the user still has a window.
  first = await openWindow();
  await second.close();
  await expect.poll(() => caller.hasEnded, AT_ONCE).toBe(true);
});

test('signing out ends the call at once, also in another window', async () => {
  second = await openWindow();
  const caller = await ringInBoth();
  await take(first);
  await signOut(second);
  await second.getByRole('dialog').getByRole('button', { name: 'Log out' }).click();
  await expect.poll(() => caller.hasEnded, AT_ONCE).toBe(true);
});

test('on the zel PBX one window takes the call, and the user is busy in all of them', async () => {
  const { context, page, service, close } = await startApp({ user: zel.user });
  onTestFinished(close);
  const idle = await context.newPage();
  await idle.goto(service.url);
  await expect.poll(() => zel.countWindows(service), { timeout: 60_000 }).toBe(2);
  const caller = await zel.ring(service);
  await acceptIn(idle).waitFor();
  // Watching starts before the call is taken, or the short message could be gone already.
  const expectShown = await watchCard(idle);
  await take(page);
  await expectShown('Accepted on another device');
  expect(await (await zel.ring(service)).ended).toBe('busy');
  await expectNoDialling(idle);
  expect(caller.hasEnded).toBe(false);
  // Its window may take a moment to notice.
  await page.evaluate(() => {
    // The timer lets `evaluate` return first. The page then hangs for half a second, so the
    // hang-up below reaches it late while the next call already rings.
    setTimeout(() => {
      for (const end = Date.now() + 500; Date.now() < end; );
    });
  });
  caller.hangUp();
  const third = await zel.ring(service);
  await take(idle);
  await expectSound(() => third.hears.level);
  third.hangUp();
  // On a slow computer both hang just as somebody rings.
  for (const window of [page, idle]) {
    await window.evaluate(() => {
      const { request } = LockManager.prototype;
      LockManager.prototype.request = function (...args: unknown[]) {
        LockManager.prototype.request = request;
        // The lock is requested before the page hangs, so its answer has to wait 2.2 seconds. The
        // real method is back by then, and only one request per window is slowed.
        const result = Reflect.apply(request, this, args);
        for (const end = Date.now() + 2200; Date.now() < end; );
        return result;
      };
    });
  }
  await zel.ring(service);
  await take(idle);
  // Nobody hangs up this call: closing the window that took it has to make the user free for the
  // next one.
  await idle.close();
  const last = await zel.ring(service);
  await take(page);
  await expectSound(() => last.hears.level);
});
