/*
 * Runs calls between a softphone in a real browser and the service's PBX while the ground shifts
 * under them: sockets drop, messages vanish, the ICE path breaks, passwords change. One service,
 * one browser and one phone, `lena` as w101, serve all tests in turn, so a test has to see its
 * call ended before the next begins. Tests disturb the PBX through `service.zelPbx`, act on the
 * page through `lena`, then poll both sides or listen for sound. The last test puts a new service
 * in the place of the shared one.
 */
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { Browser } from 'playwright-core';
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { type Service, startService } from '@/service';
import { TRIAL_NUMBERS } from '@/service/pbx';
import { servePage } from './servePage';
import { expectSilence, expectSound } from './sipCalls/expectSound';
import { launchPhones, Softphone } from './sipCalls/Softphone';

const PAGE = new URL('sipCalls/page.ts', import.meta.url);
/** The SIP passwords stem from a secret that is kept with the sign-ins. */
const keepSignInsIn = mkdtempSync(join(tmpdir(), 'parlona-'));

/**
 * Not a constant, because the restart test assigns its new service here, and `afterAll` has to
 * close that one.
 */
let service: Service;
let browser: Browser;
let lena: Softphone;

beforeAll(async () => {
  service = await startService({ port: 0, keepSignInsIn, frontEnd: await servePage(PAGE) });
  browser = await launchPhones();
  lena = await Softphone.open(browser, service, 'w101');
});

// The question marks matter when `beforeAll` fails halfway and leaves these unset. The directory
// goes last, once the service that was given it is closed.
afterAll(async () => {
  await browser?.close();
  await service?.close();
  rmSync(keepSignInsIn, { recursive: true });
});

/**
 * Resolves to the caller's end of the call, on which tests measure what arrives and hang up.
 */
const ring = () => service.zelPbx.ring({ to: 'w101', from: '+4940555123', channelId: 'beratung' });
const userLevel = async () => (await lena.hears()).level;

test('a call keeps its audio while the socket is away, and can be ended from both sides afterwards', async () => {
  await lena.callSomebody(TRIAL_NUMBERS.echo);
  const partner = lena.partners[0]!;
  // A promise runs its executor at once, so this holds the real resolver before anything below
  // uses it. The empty function only gives the variable a value until then.
  let letRegister = () => {};
  const until = new Promise<void>((resolve) => {
    letRegister = resolve;
  });
  // Holding back the next REGISTER keeps the phone unregistered until `letRegister` is called.
  // Without it a fast reconnect could fall between two polls, and `false` would never be seen. It
  // has to be in place before the disconnect.
  service.zelPbx.steering.next('REGISTER', { until });
  service.zelPbx.disconnect('w101');
  await expect.poll(() => service.zelPbx.isRegistered('w101')).toBe(false);
  letRegister();
  await expect.poll(() => service.zelPbx.isRegistered('w101')).toBe(true);
  await expectSound(() => partner.hears.level);
  await expectSound(userLevel);
  expect(await lena.read((phone) => phone.getInfo()?.state)).toBe('Established');
  partner.hangUp();
  await lena.waitForState('Terminated');
  await lena.waitForEndOfCall();
});

test('a call goes on when the softphone is back on a new socket before the PBX has missed the old one', async () => {
  await lena.callSomebody(TRIAL_NUMBERS.echo);
  const partner = lena.partners[0]!;
  const { connection } = service.zelPbx.findLeg(({ user }) => user === 'w101')!.leg;
  // The `connection` object stays while its `socket` is exchanged, so the old socket is remembered
  // here for the comparison by identity below.
  const oldSocket = connection.socket;
  // A paused socket reads nothing more, so the PBX doesn't learn from it that the page has left.
  oldSocket.pause();
  await lena.page.evaluate(() => window.dispatchEvent(new Event('online')));
  await expect.poll(() => connection.socket).not.toBe(oldSocket);
  await expectSound(() => partner.hears.level);
  partner.hangUp();
  await lena.waitForState('Terminated');
  await lena.waitForEndOfCall();
  expect(service.zelPbx.isRegistered('w101')).toBe(true);
});

test('after a change of network an ICE restart brings the audio back', async () => {
  const caller = await ring();
  await lena.waitForState('Ringing');
  await lena.press('accept');
  await expectSound(() => caller.hears.level);
  await service.zelPbx.findLeg(({ user }) => user === 'w101')!.leg.audio.breakIce();
  service.zelPbx.disconnect('w101');
  // Silence has to be seen first. Otherwise the next check could pass on sound from before the
  // break.
  await expectSilence(() => caller.hears.level);
  await expectSound(() => caller.hears.level);
  await expectSound(userLevel);
  await lena.hangUp();
});

test('a call whose BYE was lost ends all the same', async () => {
  await lena.callSomebody(TRIAL_NUMBERS.echo);
  const { socket } = service.zelPbx.findLeg(({ user }) => user === 'w101')!.leg.connection;
  // Swallows exactly one send, the BYE of the hang-up below; after that the spy falls back on the
  // real `send`. Nothing else may be sent on this socket in between.
  vi.spyOn(socket, 'send').mockImplementationOnce(() => {});
  lena.partners[0]!.hangUp();
  // The first message about the end is lost, so the phone learns of it later than usual and gets
  // up to a minute.
  await lena.waitForState('Terminated', 60_000);
  await lena.waitForEndOfCall();
});

const ringHere = async () => {
  await ring();
  await lena.waitForState('Ringing');
};
const ringThere = async () => {
  // Clears the log so that an "is ringing" line from an earlier call can't satisfy the check
  // below. `void` keeps the removed lines from being sent back out of the page.
  await lena.read(() => void window.softphone.log.splice(0));
  await lena.dial(TRIAL_NUMBERS.ringsForEver);
  await lena.expectSoon(() => window.softphone.log.some((line) => line.includes('is ringing')), true);
};

test.each([
  ['incoming', ringHere],
  ['outgoing', ringThere],
])('an %s call that the PBX gives up while the socket is away stops ringing', async (_name, begin) => {
  // Both ways of beginning return only when the phone rings, so the leg looked up next exists.
  await begin();
  const { connection } = service.zelPbx.findLeg(({ user }) => user === 'w101')!.leg;
  service.zelPbx.disconnect('w101');
  // As when the softphone stays away for longer than the PBX waits.
  for (const tell of connection.onLost) tell();
  connection.core.dispose();
  await lena.waitForState('Terminated');
  await lena.waitForEndOfCall();
});

test('a new password registers again without ending the call', async () => {
  await lena.callSomebody(TRIAL_NUMBERS.echo);
  const partner = lena.partners[0]!;
  await lena.waitForStatus('CONNECTED');
  // The status is CONNECTED by now, so the list that the last check reads holds only what the
  // password change brought about.
  await lena.read((phone) => void phone.statuses.splice(0));
  service.zelPbx.changePassword('w101');
  await lena.page.evaluate(
    (extension) => void window.phone.changeExtension(extension),
    service.zelPbx.credentialsFor('w101'),
  );
  await expect.poll(() => service.zelPbx.isRegistered('w101')).toBe(true);
  await expectSound(() => partner.hears.level);
  await lena.hangUp();
  await expect.poll(() => partner.hasEnded).toBe(true);
  // A fresh call shows that the new registration can also be reached from outside.
  await ring();
  await lena.waitForState('Ringing');
  await lena.press('reject', 'busy');
  await lena.waitForEndOfCall();
  // So short a gap doesn't show.
  expect(await lena.read((phone) => phone.statuses.filter((status) => status !== 'CONNECTED'))).toEqual([]);
});

test('when a second window has gone, the first rings again', async () => {
  const second = await Softphone.open(browser, service, 'w101');
  let hasUnregistered = false;
  // In SIP, `expires=0` takes a registration back. Only a message that also carries credentials
  // counts, not a first try without them. `||=` keeps the flag set whatever message follows.
  service.zelPbx.onMessage = (message) => {
    hasUnregistered ||= message.includes('expires=0') && message.includes('Authorization:');
  };
  // The phone is closed and seen to unregister before its page goes, since closing the page at
  // once could cut that exchange short.
  await second.read((phone) => phone.close());
  await expect.poll(() => hasUnregistered).toBe(true);
  await second.page.close();
  await ring();
  await lena.waitForState('Ringing');
  await lena.press('reject', 'busy');
  await lena.waitForEndOfCall();
});

test('a user is rung on all devices, and talks on the first that answers', async () => {
  const second = await Softphone.open(browser, service, 'w101');
  await second.read((phone) => phone.refuseMicrophone());
  const caller = await ring();
  await second.waitForState('Ringing');
  await second.expectSoon((phone) => phone.isMicrophoneRefusalPending(), false);
  // The first refusal is used up while the phone rings, which is what the wait for `false` shows.
  // Accepting needs another one to fail.
  await second.read((phone) => phone.refuseMicrophone());
  expect(await second.press('accept')).toBe('MICROPHONE_ERROR');
  await lena.waitForState('Ringing');
  await lena.press('accept');
  await expectSound(() => caller.hears.level);
  await lena.hangUp();
  await second.waitForEndOfCall();

  const next = await ring();
  await Promise.all([lena, second].map((phone) => phone.waitForState('Ringing')));
  // `void` lets each page return before its accept is done, so the two phones really compete for
  // the call.
  await Promise.all([lena, second].map((phone) => phone.read(({ press }) => void press('accept'))));
  const getStates = () =>
    Promise.all([lena, second].map((phone) => phone.read(({ getInfo }) => getInfo()?.state)));
  // Either phone may win, so the states are sorted: "AcceptedElsewhere" comes before "Established"
  // whoever was first.
  await expect.poll(async () => (await getStates()).sort()).toEqual(['AcceptedElsewhere', 'Established']);
  await expectSound(() => next.hears.level);
  next.hangUp();
  await Promise.all([lena, second].map((phone) => phone.waitForEndOfCall()));

  // The PBX hasn't noticed yet that it is being closed.
  const closed = second.page.close();
  await ring();
  await closed;
  await lena.waitForState('Ringing');
  await lena.press('reject', 'busy');
  await lena.waitForEndOfCall();
});

test('a running call that the PBX moves to another phone ends here as a call of the user’s own', async () => {
  await lena.callSomebody(TRIAL_NUMBERS.echo);
  // Right after the answer it would mean that the other phone was quicker.
  await lena.page.evaluate(() => {
    // Puts the page's clock five seconds ahead: a call answered at 12,000 ms seems to be at least
    // 5,000 ms old straight away. The original `now` is called with `performance` as its `this`,
    // which browsers insist on.
    const { now } = performance;
    performance.now = () => now.call(performance) + 5000;
  });
  service.zelPbx.findLeg(({ user }) => user === 'w101')!.leg.moveAway();
  await lena.waitForEndOfCall();
  expect(await lena.read((phone) => phone.getInfo())).toMatchObject({
    state: 'Terminated',
    establishedAt: expect.any(Number),
  });
});

test('the service restarts', async () => {
  // The open page knows only the old address, so the new service has to listen on the same port.
  // Nothing below tells the phone to reconnect; it has to come back by itself.
  const { port } = service;
  await service.close();
  service = await startService({ port, keepSignInsIn, frontEnd: await servePage(PAGE) });
  // It begins with the passwords of the first day.
  service.zelPbx.changePassword('w101');
  await expect.poll(() => service.zelPbx.isRegistered('w101'), { timeout: 45_000 }).toBe(true);
  await lena.waitForStatus('CONNECTED');
});
