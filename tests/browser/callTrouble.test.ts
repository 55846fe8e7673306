/*
 * Puts calls through faults and awkward timing on both kinds of PBX: refused, held or late
 * requests, cut connections, lost audio and a second window. Each `describe` block has `runOn`
 * start an app of its own, which fills the shared `app`, `page` and `service`; its tests then run
 * one after another on that same page. Tests steer the service, act through the card or the
 * omnibar, and compare the screen with the PBX's own view of the call. What a test changes must
 * therefore be undone, by `steer`, `onTestFinished` or the cleanup after each test.
 */
import type { Page } from 'playwright-core';
import { afterAll, afterEach, beforeAll, describe, expect, onTestFinished, test, vi } from 'vitest';
import type { Service } from '@/service';
import { type PlayedLeg, TRIAL_NUMBERS } from '@/service/pbx';
import type { DiallingPhoneLeg } from '@/service/pbx/sip/PhoneLeg';
import { cardOf, classic, type Pbx, RUNNING_TIMER, seeInbox, zel } from './calls/pbxs';
import { watchCard } from './calls/watchCard';
import { type RunningApp, startApp } from './harness';
import { expectSound } from './sipCalls/expectSound';

const ZEL_CALLS = '/api/v3/zelPBX/client/calls';
const CALL_ERROR = 'An error has occurred. Please try again.';

/**
 * Set anew by each `runOn`. The helpers below are functions because these variables are still
 * empty when the module loads.
 */
let app: RunningApp;
let page: Page;
let service: Service;

const card = () => cardOf(page);
const button = (name: string | RegExp) => card().getByRole('button', { name, exact: true });
const press = (name: string | RegExp) => button(name).click();
const see = (text: string | RegExp) => card().getByText(text).first().waitFor();
const field = () => page.getByRole('combobox', { name: 'Search or start call' });
const question = () => page.getByRole('dialog');
/** Takes the notice away, so that the next one can't be mistaken for it. */
async function expectNotice(text: string | RegExp, timeout?: number) {
  const notice = page.getByRole('alert').filter({ hasText: text }).first();
  // Dispatches the event instead of clicking, so a notice that is covered or moving can be closed
  // as well.
  await notice.getByRole('button', { name: 'Close notification' }).dispatchEvent('click', {}, { timeout });
}
/** The browser takes a quarter of a minute to give a connection up. */
const expectLostAudio = () => expectNotice('Audio connection could not be', 60_000);
/** Ends the steering with the test at the latest. */
function steer(end: () => void) {
  // A test may call the returned function earlier, and then `end` runs a second time here, so it
  // has to bear being repeated.
  onTestFinished(() => end());
  return end;
}

async function choose(number: string) {
  await field().fill(number);
  // Enter on a disabled option does nothing, so the key must wait until the number can be dialled.
  await page.getByRole('option', { name: /^Dial/, disabled: false }).waitFor();
  await field().press('Enter');
}
async function dial(number: string) {
  await page.locator('#titlebar').getByRole('button', { name: 'Start call' }).click();
  await choose(number);
}
async function answer(pbx: Pbx) {
  const caller = await pbx.ring(service);
  await press(/^Accept/);
  await see(RUNNING_TIMER);
  return caller;
}
async function transferTo(number: string) {
  await press('Transfer');
  await choose(number);
}

/**
 * Gives a block its own app for one PBX. The PBX must be ready before the first test, as a call
 * that rings earlier would find no phone.
 */
function runOn(pbx: Pbx) {
  beforeAll(async () => {
    app = await startApp({ user: pbx.user });
    ({ page, service } = app);
    await vi.waitUntil(() => pbx.isReady(service), { timeout: 60_000 });
    await seeInbox(page);
  });
  afterEach(async () => {
    // Works on a copy of both collections, so hanging up may change them meanwhile. Waiting for
    // the card to go keeps one test's call off the next one's screen.
    for (const call of [...service.zelPbx.calls, ...service.classicPbx.calls]) call.hangUp();
    await card().waitFor({ state: 'detached' });
    await service.classicPbx.desktops.close();
  });
  afterAll(() => app.close());
}

describe('on the zel PBX', () => {
  runOn(zel);
  // Becomes `undefined` when there is no transfer, which is how tests below recognise its end.
  const getLines = () => zel.getCall(service)?.call.transfer?.activeLines;
  const isTargetAnswered = () => zel.getCall(service)?.call.transfer?.legs.TARGET.isAnswered;
  /** As a slow line does, until the page's `letInviteThrough` is called. */
  const holdNextInvite = () =>
    page.evaluate(() => {
      const { send } = WebSocket.prototype;
      WebSocket.prototype.send = function (message) {
        if (!String(message).startsWith('INVITE')) return send.call(this, message);
        // The original goes back before the message is released, so just one INVITE is held and
        // anything sent after it passes.
        WebSocket.prototype.send = send;
        Object.assign(window, { letInviteThrough: () => send.call(this, message) });
      };
    });
  // Counts messages by their first word from this moment on. A request such as `REGISTER sip:…`
  // counts as `REGISTER`, and a response as `SIP/2.0`. It takes the service's only `onMessage`
  // slot, so a second listener replaces the first.
  function listenToSip() {
    const methods: string[] = [];
    service.zelPbx.onMessage = (message) => methods.push(message.split(' ')[0]!);
    return (method: string) => methods.filter((each) => each === method).length;
  }

  test('a caller’s session id stays one segment of the paths that it goes into', async () => {
    // Put into the path unencoded, the five steps up would cancel `api`, `v3`, `zelPBX`, `client`
    // and `calls` and end at `/gateway/logout`. Encoded, its slashes become `%2F` and the question
    // mark `%3F`.
    const sessionId = '../../../../../gateway/logout?';
    await zel.ring(service, { sessionId });
    const paths: string[] = [];
    page.on('request', (request) => paths.push(new URL(request.url()).pathname));
    await press(/^Accept/);
    await press('Hold');
    // Waiting for the right path first gives the negative check below something to look at.
    await expect.poll(() => paths).toContain(`${ZEL_CALLS}/${encodeURIComponent(sessionId)}/hold`);
    expect(paths).not.toContain('/gateway/logout');
  });

  test('an INVITE that is sent again for a digest challenge after the hang-up is cancelled too', async () => {
    const count = listenToSip();
    service.zelPbx.challengesInvites = 407;
    steer(() => {
      service.zelPbx.challengesInvites = undefined;
    });
    // The first INVITE is kept in the page until the user has hung up, so the challenge can only
    // arrive after the hang-up.
    await holdNextInvite();
    await dial(TRIAL_NUMBERS.ringsForEver);
    // The function exists once an INVITE was caught; hanging up earlier might leave nothing to
    // send.
    await page.waitForFunction('window.letInviteThrough');
    const expectShown = await watchCard(page);
    await press('Hangup call');
    await expectShown('Call cancelled');
    await page.evaluate('letInviteThrough()');
    // The challenge makes the phone send a second INVITE with credentials. That one has to be
    // cancelled too, or the far end would ring on.
    await expect.poll(() => count('INVITE')).toBe(2);
    // One ACK for the 407, one for the 487.
    await expect.poll(() => count('ACK')).toBe(2);
    expect(service.zelPbx.calls.size).toBe(0);
  });

  test('a call that ends over unusable early media stops ringing at the far end', async () => {
    await dial(TRIAL_NUMBERS.ringsForEver);
    await expect.poll(() => service.zelPbx.partnersOf('w101')).toHaveLength(1);
    const [callee] = service.zelPbx.partnersOf('w101');
    // A 183 response may carry a session description before the answer; this one can't be parsed,
    // so the phone has to give the call up.
    const body = {
      contentDisposition: 'session',
      contentType: 'application/sdp',
      content: 'v=0\r\nnonsense\r\n',
    };
    (zel.getCall(service)!.leg as DiallingPhoneLeg).request.progress({ statusCode: 183, body });
    await expect.poll(() => callee!.hasEnded).toBe(true);
  });

  test('a hang-up while the socket is away reaches the caller once it is back', async () => {
    const caller = await answer(zel);
    // The next registration is slowed down by two seconds, which leaves a gap for the hang-up. It
    // has to be set before the socket is cut.
    service.zelPbx.steering.next('REGISTER', { delayMs: 2000 });
    const count = listenToSip();
    service.zelPbx.disconnect('w101');
    // The button is pressed once a REGISTER has been seen, so the old socket is certainly gone by
    // then.
    await expect.poll(() => count('REGISTER')).toBeGreaterThan(0);
    await press('Hangup call');
    await expect.poll(() => caller.hasEnded).toBe(true);
  });

  test('a call whose audio never connects says so', async () => {
    await dial(TRIAL_NUMBERS.ringsForEver);
    await expect.poll(() => service.zelPbx.partnersOf('w101')).toHaveLength(1);
    const { leg } = zel.getCall(service)!;
    // The audio is broken before the call is connected, so there is never a moment with sound.
    await leg.audio.breakIce();
    (leg as DiallingPhoneLeg).connect();
    await expectNotice('Audio connection could not be');
  });

  test('a loss of the audio that no ICE restart mends is told', async () => {
    const caller = await answer(zel);
    // Sound beforehand proves that a working connection is lost, unlike in the test above.
    await expectSound(() => caller.hears.level);
    // The restart of ICE needs an INVITE. While that is held the loss can't be mended, and once it
    // is let through the sound has to return.
    await holdNextInvite();
    await zel.getCall(service)!.leg.audio.breakIce();
    await expectLostAudio();
    await page.evaluate('letInviteThrough()');
    await expectSound(() => caller.hears.level);
  });

  test('a transfer has its controls although the push channel was refused', async () => {
    // Without the push channel the app can't learn of the transfer that way, and still has to
    // offer its controls.
    steer(service.requests.refuse('/api/v3/zelPBX/client/pusher/auth', 503));
    await answer(zel);
    await transferTo(TRIAL_NUMBERS.ringsForEver);
    await expect.poll(getLines).toEqual(['TARGET']);
    // One at a time.
    await transferTo(TRIAL_NUMBERS.echo);
    await expectNotice('The call could not be transferred.');
    // Cancelling ends the first transfer, which the refused second one has left in place, and the
    // ordinary call controls come back.
    await press('Cancel');
    await expect.poll(getLines).toBeUndefined();
    await button('Hold').waitFor();
  });

  test('a transfer from a withheld number tells the PBX to withhold it too', async () => {
    await zel.ring(service, { ownNumber: 'anonymous' });
    await press(/^Accept/);
    await see(RUNNING_TIMER);
    await transferTo(TRIAL_NUMBERS.ringsForEver);
    await expect.poll(getLines).toEqual(['TARGET']);
    // Looks at the last POST, because the service also remembers requests of earlier tests.
    expect(service.requests.received(`POST ${ZEL_CALLS}`).at(-1)?.body).toMatchObject({
      callerId: { number: 'anonymous' },
    });
  });

  test('nobody is asked for a target when the caller has hung up', async () => {
    const caller = await answer(zel);
    await press('Transfer');
    // Text is typed first, so the omnibar has to close even when it is in use.
    await field().fill('Mats');
    caller.hangUp();
    await field().waitFor({ state: 'detached' });
  });

  test('two refused swaps leave the party shown whom the user hears', async () => {
    await answer(zel);
    await transferTo(TRIAL_NUMBERS.echo);
    // Both swaps need a target that has answered; a ringing one is a different case, tested below.
    await expect.poll(isTargetAnswered).toBe(true);
    steer(service.requests.refuse(`PUT ${ZEL_CALLS}`, 503));
    // Refused and held at once: neither answer arrives until both buttons were pressed, so the two
    // swaps overlap.
    const release = steer(service.requests.hold(`PUT ${ZEL_CALLS}`));
    const before = service.requests.received(`PUT ${ZEL_CALLS}`).length;
    await press(/^Swap: 040 555123/);
    // This label appears only after the first swap has changed the card, ahead of the service's
    // answer.
    await press(/^Swap: 030/);
    release();
    await expect.poll(() => service.requests.received(`PUT ${ZEL_CALLS}`)).toHaveLength(before + 2);
    // `nth(1)` is the second error, so both refusals have been dealt with before the final state
    // is judged.
    await page.getByRole('alert').filter({ hasText: CALL_ERROR }).nth(1).waitFor({ state: 'attached' });
    // The card offers the caller again, which means that the target is the one being heard, and
    // the PBX agrees.
    await button(/^Swap: 040 555123/).waitFor();
    expect(getLines()).toEqual(['TARGET']);
  });

  test('nobody is asked to continue with a target that still rings', async () => {
    const caller = await answer(zel);
    await transferTo(TRIAL_NUMBERS.ringsForEver);
    await expect.poll(getLines).toEqual(['TARGET']);
    // The user goes back to the caller while the target rings, so cancelling has nobody left to
    // ask about.
    await press(/^Swap: 040 555123/);
    await expect.poll(getLines).toEqual(['INITIAL']);
    await press('Cancel');
    await expect.poll(getLines).toBeUndefined();
    // Checked together: the caller stays on the line, and no dialog has opened.
    expect([caller.hasEnded, await question().count()]).toEqual([false, 0]);
  });

  test('a question goes away when the lines change or the call ends', async () => {
    const caller = await answer(zel);
    await transferTo(TRIAL_NUMBERS.echo);
    // The text ends with the target before the held caller, so the target is the party being heard
    // when the swap begins.
    await expect.poll(() => card().getByRole('alert').textContent()).toMatch(/600; 040 555123, Hold$/);
    await press(/^Swap: 040 555123/);
    await press('Cancel');
    await question().getByText('end the call with 040 555123').waitFor();
    // Changes the lines from the PBX's side while the question is open. Its wording named the
    // caller and would no longer fit.
    zel.getCall(service)!.call.setActiveLines(['TARGET']);
    await question().waitFor({ state: 'detached' });

    await press('Cancel');
    await press('Record');
    await question().getByRole('button', { name: 'Start recording' }).waitFor();
    // The same for the other way out: the question about the recording goes with the call.
    caller.hangUp();
    await question().waitFor({ state: 'detached' });
  });

  test('what can’t be dialled now is disabled, and Enter on it leaves omnibar and text', async () => {
    await dial(TRIAL_NUMBERS.ringsForEver);
    // A call that is still connecting is what makes the numbers below impossible to dial.
    await see('Connecting…');
    await page.locator('#titlebar').getByRole('button', { name: 'Start call' }).click();
    await field().fill('602');
    await page.getByRole('option', { name: 'Dial 602', disabled: true }).waitFor();
    await field().press('Enter');
    // The digit lands behind the old text only if Enter has neither closed the field nor cleared
    // it nor taken the focus: `602` becomes `6021`.
    await page.keyboard.type('1');
    await expect.poll(() => field().inputValue()).toBe('6021');

    await field().fill('mats');
    await page.getByRole('option', { name: /^Mats Olsen/ }).waitFor();
    // Moves from the person to the action for one of their numbers, which can be selected although
    // it is disabled.
    await field().press('ArrowRight');
    await page.getByRole('option', { name: /^Call Work/, disabled: true, selected: true }).waitFor();
    await page.keyboard.press('Control+Alt+k');
    await field().waitFor({ state: 'detached' });
  });

  test('a call that comes before the first channel list rings once that is there', async () => {
    const release = steer(service.requests.hold('READ Accounts/4712300/channels'));
    // An image of the same origin unloads the app and still gives access to its IndexedDB, which
    // is emptied next.
    await page.goto(`${service.url}/icon.png`);
    await expect.poll(() => zel.isReady(service)).toBe(false);
    // The list would come from the database's cache otherwise.
    await page.evaluate(async () => {
      for (const { name } of await indexedDB.databases()) {
        if (name?.startsWith('firestore/')) indexedDB.deleteDatabase(name);
      }
    });
    await page.goto(service.url);
    await expect.poll(() => zel.isReady(service)).toBe(true);
    const heard = listenToSip();
    await zel.ring(service);
    // A SIP response means that the phone has received the call, so it came before the channel
    // list, which is still held.
    await expect.poll(() => heard('SIP/2.0')).toBeGreaterThan(0);
    // The channel's name is missing from the page, so the list has indeed not arrived by another
    // way.
    expect(await page.getByText('Service-Hotline').count()).toBe(0);
    release();
    await button(/^Accept/).waitFor();
  });

  test('a call that comes before the audio devices are listed rings once they are', async () => {
    await page.addInitScript(() => {
      // The script stays with the shared page and runs on later navigations too; the query
      // parameter limits it to this test.
      if (!location.search.includes('slowDevices')) return;
      const { enumerateDevices } = MediaDevices.prototype;
      const released = new Promise((resolve) => Object.assign(window, { listDevices: resolve }));
      MediaDevices.prototype.enumerateDevices = function () {
        return released.then(() => enumerateDevices.call(this));
      };
    });
    await page.goto(`${service.url}/icon.png`);
    await expect.poll(() => zel.isReady(service)).toBe(false);
    await page.goto(`${service.url}/?slowDevices`);
    // The channels are there, which leaves the device list as the one thing that the call waits
    // for.
    await page.getByRole('link', { name: 'Service-Hotline' }).waitFor();
    await expect.poll(() => zel.isReady(service)).toBe(true);
    const heard = listenToSip();
    await zel.ring(service);
    await expect.poll(() => heard('SIP/2.0')).toBeGreaterThan(0);
    await page.evaluate('listDevices()');
    await button(/^Accept/).waitFor();
  });

  test('a late answer about the language reloads no call away', async () => {
    // The handler is filled in by the promise below, so that the test decides when the route gets
    // its answer.
    let answerLate = () => {};
    const isLate = new Promise<void>((resolve) => {
      answerLate = resolve;
    });
    await page.route('**/settings/language', async (route) => {
      await isLate;
      await route.fulfill({ json: { language: 'de_DE' } });
    });
    // Leaves the app first and waits until the PBX notices, or the next check could still see the
    // old registration.
    await page.goto('about:blank');
    await expect.poll(() => zel.isReady(service)).toBe(false);
    await page.goto(service.url);
    await expect.poll(() => zel.isReady(service)).toBe(true);
    await answer(zel);
    // The wait for the response is set up before the answer is released, so a quick one isn't
    // missed.
    await Promise.all([page.waitForResponse('**/settings/language'), answerLate()]);
    await page.unrouteAll();
    // Holding the call shows that it is still alive; a reload for the new language would have
    // taken it away.
    await press('Hold');
    await button('Unhold').waitFor();
  });

  test('engines whose script failed to load come with "Try again"', async () => {
    // Only the call engine's script fails. The reload makes the page ask for it again while the
    // rest loads as usual.
    await page.route('**/assets/createCallManager-*.js', (route) => route.abort());
    await page.reload();
    const retry = page.getByRole('button', { name: 'Try again' });
    // The app also tries by itself, and the button would be gone.
    await Promise.all([page.waitForEvent('load'), retry.click()]);
    await page.unrouteAll();
    await expect.poll(() => zel.isReady(service)).toBe(true);
  });

  test('after a change of the SIP password the app fetches the new one and registers', async () => {
    // The password changes before the socket is cut, so the registration that follows meets the
    // new one.
    service.zelPbx.changePassword('w101');
    service.zelPbx.disconnect('w101');
    // Waits for the loss first; otherwise the next check would pass on the old registration.
    await expect.poll(() => zel.isReady(service)).toBe(false);
    await expect.poll(() => zel.isReady(service), { timeout: 40_000 }).toBe(true);
  });

  test('when an outage is over the phone registers without further waiting', async () => {
    const recover = steer(service.requests.refuse('GET /gateway/health', 503));
    await page.getByText('You are offline.').waitFor();
    // By itself the app would wait half a minute for the answer.
    service.zelPbx.steering.next('REGISTER', { isDropped: true });
    // The listener is in place before the cut, so the dropped REGISTER can't slip by unseen.
    const hasAsked = new Promise<void>((resolve) => {
      service.zelPbx.onMessage = (message) => message.startsWith('REGISTER') && resolve();
    });
    service.zelPbx.disconnect('w101');
    await hasAsked;
    expect(zel.isReady(service)).toBe(false);
    recover();
    // The limit of 25 seconds lies below the half minute that the app would wait by itself, so
    // passing takes more than that timer.
    await expect.poll(() => zel.isReady(service), { timeout: 25_000 }).toBe(true);
  });
});

describe('on the classic PBX', () => {
  runOn(classic);
  const getLeg = () => classic.getCall(service)!.leg;
  // The path contains the id of the current call, so it must be called while one exists.
  const refuseDtmf = () =>
    steer(service.requests.refuse(`POST /gateway/call/${getLeg().call.callId}/dtmf`, 503));

  test('a call that another device answers before it rings here goes on there', async () => {
    const release = steer(service.requests.hold('POST /gateway/peer'));
    // Counted beforehand, because requests of earlier tests are still in the list.
    const asked = service.requests.received('POST /gateway/peer').length;
    const caller = await classic.ring(service);
    // The app has asked for its audio and gets no answer, so the call can't ring here yet.
    await expect.poll(() => service.requests.received('POST /gateway/peer')).toHaveLength(asked + 1);
    const { callId } = getLeg().call;
    const deleted = service.requests.received('DELETE /gateway/peer').length;
    await service.classicPbx.desktops.connect(getLeg().person, 'desk', () => {});
    getLeg().accept('desk');
    // The app gives back its own peer, and only then is the held answer released, too late to be
    // of use.
    await expect.poll(() => service.requests.received('DELETE /gateway/peer')).toHaveLength(deleted + 1);
    release();
    await card().waitFor({ state: 'detached' });
    // Only the peer may be deleted. A DELETE for the call itself would have hung up on the other
    // device.
    expect([caller.hasEnded, service.requests.received(`DELETE /gateway/call/${callId}`)]).toEqual([
      false,
      [],
    ]);
  });

  test('the recording is shown as the service has it, also when its DTMF code is refused', async () => {
    await answer(classic);
    refuseDtmf();
    const record = card().locator('#call-pad-button-recording');
    // Set up before the click in both places below, so the refusal can't arrive unnoticed.
    const codeRefused = () => page.waitForResponse('**/dtmf');
    await record.click();
    await Promise.all([codeRefused(), question().getByRole('button', { name: 'Start recording' }).click()]);
    // Takes focus and pointer away, as the button may show something else under them.
    await record.blur();
    await page.mouse.move(0, 0);
    // The last digit must be 2 or more: `00:01` fails and `00:02` passes, so the recording's clock
    // has to be running.
    await expect.poll(() => record.textContent()).toMatch(/\d\d:\d[2-9]/);
    expect(getLeg().isRecorded).toBe(true);

    await Promise.all([codeRefused(), record.click()]);
    await record.blur();
    await page.mouse.move(0, 0);
    // The button is enabled again once the stop has been dealt with; only then is its text worth
    // reading.
    await expect.poll(() => record.getAttribute('aria-disabled')).toBeNull();
    expect(await record.textContent()).not.toMatch(/\d|Stop/);
    expect(getLeg().isRecorded).toBe(false);
  });

  test('a refused abort leaves the transfer on screen', async () => {
    await answer(classic);
    await transferTo(classic.target);
    const getTransfer = () => classic.getCall(service)?.call.transfer;
    await expect.poll(getTransfer).toBeDefined();
    // Refused only now, because starting the transfer needs its own codes to get through.
    const repair = refuseDtmf();
    await press('Cancel');
    await expectNotice('The call could not be transferred.');
    repair();
    // The same button has to work again, so the failed attempt must not have used up the transfer.
    await press('Cancel');
    await expect.poll(getTransfer).toBeUndefined();
  });

  test('a transfer is said aloud, and in a low window the button that ends it stands beside the others', async () => {
    await page.setViewportSize({ width: 640, height: 400 });
    // The page is shared with later tests, which expect the usual size.
    onTestFinished(() => page.setViewportSize({ width: 1440, height: 900 }));
    await answer(classic);
    await transferTo(classic.target);
    await card()
      .getByRole('alert')
      .filter({ hasText: /^Transfer: / })
      .waitFor({ state: 'attached' });
    const [another, leave] = await Promise.all(
      ['Transfer', 'Transfer & leave'].map((name) => button(name).boundingBox()),
    );
    // Beside and not below: if the first button starts at 100 and is 80 wide, the second has to
    // start at 180 or further right.
    expect(leave!.x).toBeGreaterThanOrEqual(another!.x + another!.width);
  });

  test('a refused decline and a refused hang-up are told', async () => {
    const repair = steer(service.requests.refuse('POST /gateway/call', 503));
    const first = await classic.ring(service);
    await press(/^Decline/);
    await expectNotice(CALL_ERROR);
    repair();
    // The decline was refused and the caller still rings, so the test has to end that call itself.
    first.hangUp('cancelled');
    await card().waitFor({ state: 'detached' });

    await answer(classic);
    steer(service.requests.refuse('DELETE /gateway/call', 503));
    await press('Hangup call');
    await expectNotice(CALL_ERROR);
  });

  // `begin` is a function so that the call starts inside the test. One row covers an accepted
  // call, the other a ringing one.
  test.each([
    ['hangs up', () => answer(classic), 'hungUp'],
    ['gives up', () => classic.ring(service), 'cancelled'],
  ] as const)('a caller who %s while the push channel is cut ends the call', async (_name, begin, cause) => {
    const caller = await begin();
    await card().waitFor();
    // The cut comes before the hang-up, so its message can't travel over the open channel.
    service.push.dropConnections();
    caller.hangUp(cause);
    await card().waitFor({ state: 'detached' });
  });

  test('an answer counts also while the push channel is cut', async () => {
    await dial(TRIAL_NUMBERS.ringsForEver);
    const callee = await vi.waitUntil(() => service.classicPbx.partnersOf('w201')[0], { timeout: 30_000 });
    await see('Connecting…');
    // Refusing the authorisation keeps the channel from coming back, so the answer has to become
    // known another way.
    const repair = steer(service.requests.refuse('POST /gateway/websocket/auth'));
    service.push.dropConnections();
    callee.answer();
    await see(RUNNING_TIMER);
    await expectSound(() => callee.hears.level);
    repair();
    // Waits until the channel is restored, as the next test shares this page and needs a phone
    // that is ready.
    await vi.waitUntil(() => classic.isReady(service), { timeout: 30_000 });
  });

  test('an account on its way to the zel PBX calls by sender number, from a phone that is connected', async () => {
    const { documents } = service;
    const { accountId, uid } = service.people.find(({ webUserId }) => webUserId === 'w201')!;
    const setFlag = (hasZelPbx: boolean) =>
      documents.update(`AccountFeatureFlags/${accountId}`, { hasZelPbx });
    const setState = (phoneId: string, state: string) =>
      documents.update(`users/${uid}/phones/${phoneId}`, { state });
    documents.set(`ZelPbxAccountMigrationStatus/${accountId}`, { parlonaAccountMigrationStatus: 'STARTED' });
    setFlag(true);
    // Registered before the phones' states are changed, so a failure halfway still restores flag
    // and phones for later tests.
    steer(() => {
      setFlag(false);
      setState('2011', 'REGISTER_SUCCESS');
      setState('2012', 'UNREGISTER_SUCCESS');
    });
    const getSender = () =>
      documents.get(`Accounts/${accountId}/channels/own-w201`)?.senderNumbers as object | undefined;
    // The sender numbers appear in the document some time after the flag is set, and dialling by
    // sender depends on them.
    await expect.poll(getSender).toHaveProperty('w201');
    // The two phones swap states, so a call from the usual phone would come from one that isn't
    // connected.
    setState('2011', 'UNREGISTER_SUCCESS');
    setState('2012', 'REGISTER_SUCCESS');
    await page.locator('#titlebar').getByRole('button', { name: 'Start call' }).click();
    await page.getByRole('dialog').getByText('0117 496 0201').first().waitFor();
    await choose(TRIAL_NUMBERS.echo);
    await see(RUNNING_TIMER);
    expect(getLeg().call).toMatchObject({ fromNumber: '+441174960201', phoneId: '2012' });
  });

  test('a call that nobody has answered can’t be transferred by shortcut', async () => {
    await dial(TRIAL_NUMBERS.ringsForEver);
    await see('Connecting…');
    await page.keyboard.press('Control+Alt+Shift+KeyA');
    await press('Hangup call');
    // The hang-up just above went through the card, so the app has had time to open the field had
    // the shortcut worked.
    expect(await field().count()).toBe(0);
  });

  test('a peer deletion that is handled late neither holds up the next call nor takes its audio', async () => {
    const first = await answer(classic);
    // Held only after the first call has been answered, so it is that call's peer whose deletion
    // is late.
    const release = steer(service.requests.hold('DELETE /gateway/peer'));
    await press('Hangup call');
    await expect.poll(() => first.hasEnded).toBe(true);
    await card().waitFor({ state: 'detached' });
    // The second call is taken while the first deletion is still waiting, which shows that it
    // doesn't hold anything up.
    const caller = await answer(classic);
    await Promise.all([
      page.waitForResponse((response) => response.request().method() === 'DELETE'),
      release(),
    ]);
    // The late deletion may remove only the old peer: one desktop is left, and the sound check
    // shows that it is the new call's.
    expect(service.classicPbx.desktops.size).toBe(1);
    await expectSound(() => caller.hears.level);
  });

  test('the loss of the audio in mid-call is told', async () => {
    await answer(classic);
    // Cuts the device on the service's side, so the app has to notice the loss by itself.
    await service.classicPbx.desktops.disconnect(getLeg().person, getLeg().deviceId);
    await expectLostAudio();
  });

  test('of two windows, a call and its audio stay with the one that took or placed it', async () => {
    // A page of the same context shares the login, so the PBX sees two windows of one user.
    const other = await app.context.newPage();
    onTestFinished(() => other.close());
    await other.goto(service.url);
    await expect.poll(() => classic.countWindows(service)).toBe(2);
    await seeInbox(other);
    const acceptIn = (window: Page) => cardOf(window).getByRole('button', { name: /^Accept/ });
    // Checks both sides: the idle window shows no card, and a single device remains through which
    // the other party hears sound.
    const expectOnlyIn = async (partner: PlayedLeg, idle: Page) => {
      await cardOf(idle).waitFor({ state: 'detached' });
      await expect.poll(() => service.classicPbx.desktops.size).toBe(1);
      await expectSound(() => partner.hears.level);
      expect(partner.hasEnded).toBe(false);
    };

    const caller = await classic.ring(service);
    // Both windows must ring before one accepts, or the first might simply have been late.
    await acceptIn(page).waitFor();
    await acceptIn(other).click();
    await expectOnlyIn(caller, page);
    caller.hangUp();
    await cardOf(other).waitFor({ state: 'detached' });

    await dial(TRIAL_NUMBERS.echo);
    await see(RUNNING_TIMER);
    // The idle window prepares its audio for a second caller, whom the busy one turns away.
    const release = steer(service.requests.hold('POST /gateway/call'));
    const [callee] = service.classicPbx.partnersOf('w201');
    const second = await classic.ring(service);
    await acceptIn(other).waitFor();
    release();
    // The refusal by the busy window ends the second call, and afterwards the first one must still
    // have its audio.
    await expect.poll(() => second.hasEnded).toBe(true);
    await expectOnlyIn(callee!, other);
  });
});
