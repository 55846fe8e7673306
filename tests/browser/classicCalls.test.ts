/*
 * Drives a softphone page in a real browser against a service started by the test file, and checks
 * both ends of a call: what the page reports and what the PBX sees and hears. One service, one
 * browser and one page serve all the tests, so a call or an error left over would reach the next
 * test; the hooks after the tests wait for the end or hang up the rest. The far side is played
 * through the partners and the PBX. Holding or refusing single requests turns races, such as an
 * answer before its confirmation, into a fixed order of steps.
 */
import type { Browser } from 'playwright-core';
import { afterAll, afterEach, beforeAll, describe, expect, test } from 'vitest';
import { type Service, startService } from '@/service';
import { TRIAL_NUMBERS } from '@/service/pbx';
import { servePage } from './servePage';
import { expectSilence, expectSound, SILENCE } from './sipCalls/expectSound';
import { launchPhones, Softphone } from './sipCalls/Softphone';

const PAGE = new URL('sipCalls/page.ts', import.meta.url);
/**
 * Used bare it stands for requests to this path whatever their method; with PATCH in front it
 * narrows them to that one.
 */
const CALL = '/gateway/call';
const FIRST = '+441632960110';
const TARGET = '+441632960125';
const OTHER_TARGET = '+441632960126';

let service: Service;
let browser: Browser;
let emily: Softphone;

// Port 0 lets the system pick a free one. The phone comes last because opening it takes both the
// browser and the running service.
beforeAll(async () => {
  service = await startService({ port: 0, frontEnd: await servePage(PAGE) });
  browser = await launchPhones();
  emily = await Softphone.open(browser, service, 'w201');
});

// The question marks matter when the setup failed halfway: its own error should be the one
// reported. The browser goes first, so no page is left talking to a closed service.
afterAll(async () => {
  await browser?.close();
  await service?.close();
});

/**
 * Returns the caller's end of the call, through which a test listens, hangs up or sees that it was
 * ended.
 */
const ring = (from = FIRST) =>
  service.classicPbx.ring({ to: 'w201', from, ownNumber: '+441174960100', channelId: 'office' });
/**
 * A missing partner counts as level 0 instead of throwing, so the level can be asked for before
 * the far side exists.
 */
const partnerLevel = () => emily.partners[0]?.hears.level ?? 0;
const userLevel = async () => (await emily.hears()).level;
/**
 * Looks the leg up afresh each time. The user must be in a call, otherwise reading the leg of
 * nothing throws.
 */
const findLeg = () => service.classicPbx.findLeg(({ person }) => person.webUserId === 'w201')!.leg;
const countReports = () => service.functions.callQualityReports.length;
/** The call is placed, but the request that placed it isn't answered yet. */
function holdConfirmation() {
  // A placeholder for the compiler only: a promise runs its function at once, so the real resolver
  // is in place before it is returned.
  let confirm = () => {};
  const until = new Promise<void>((resolve) => {
    confirm = resolve;
  });
  // This concerns the next dialling, so a test has to call it before it dials, and call the
  // returned function later to let the answer through.
  service.classicPbx.steering.next('dial', { until });
  return confirm;
}
/**
 * Reading the outcome also empties the page's error list. That is why some tests call it last
 * without looking at the result: their errors would otherwise show up in the next test.
 */
const getOutcome = () =>
  emily.read((phone) => ({
    reason: phone.getInfo()?.terminationReason,
    errors: phone.errors.splice(0),
    microphones: phone.countOpenMicrophones(),
  }));

describe('outgoing calls', () => {
  // The phone is shared, so the next test may dial only when the page is done with this call.
  afterEach(() => emily.waitForEndOfCall());

  test('both sides hear each other until the user hangs up', async () => {
    await emily.dial(TRIAL_NUMBERS.ringsForEver);
    await emily.waitForState('Ringing');
    // The number rings until the test answers for it, which leaves time to see the Ringing state
    // first.
    emily.partners[0]!.answer();
    await expectSound(partnerLevel);
    await expectSound(userLevel);
    await emily.hangUp();
    // The service's confirmation counts only if it comes while the card is still there.
    expect((await emily.read((phone) => phone.getStates())).join()).toMatch(
      /^Initial,Ringing,Established,Terminating(,Terminated)?$/,
    );
    expect(await getOutcome()).toEqual({ reason: 'HANGUP', errors: [], microphones: 0 });
    // The service clears up after the page has already reported the end, hence the polling. Both
    // the call and the user's desktop entry have to go.
    await expect
      .poll(() => [service.classicPbx.calls.size, service.classicPbx.desktops.size])
      .toEqual([0, 0]);
    // The report is sent once the call is over. The last one is taken because the list grows over
    // the whole file.
    await expect
      .poll(() => service.functions.callQualityReports.at(-1))
      .toMatchObject({
        user_id: 'emily-carter',
        pbx_type: 'classic',
        direction: 'outbound',
        inbound_first_rtp_duration: expect.any(Number),
      });
  });

  test.each([
    ['busy', TRIAL_NUMBERS.busy, 'BUSY_HERE'],
    ['unknown number', TRIAL_NUMBERS.unknown, 'NOT_FOUND'],
    ['declined', TRIAL_NUMBERS.declines, 'DECLINED'],
    ['hung up by the far side', TRIAL_NUMBERS.hangsUp, 'HANGUP'],
  ])('ends with its own reason: %s', async (_name, number, reason) => {
    // Reports of earlier tests stay in the list, so only the difference counts: with 1 before and
    // 2 after, this call made one.
    const reportsBefore = countReports();
    await emily.dial(number);
    await emily.waitForState('Terminated');
    await emily.waitForEndOfCall();
    expect(await getOutcome()).toEqual({ reason, errors: [], microphones: 0 });
    // Only an answered call has a quality to report.
    await expect.poll(() => countReports() - reportsBefore).toBe(reason === 'HANGUP' ? 1 : 0);
  });

  test('somebody calls back', async () => {
    await emily.dial(TRIAL_NUMBERS.callsBack);
    // The direction is awaited before the state, because the user's own outgoing call can be
    // Ringing too and would be mistaken for the call back.
    await emily.expectSoon((phone) => phone.getInfo()?.direction, 'INCOMING');
    await emily.waitForState('Ringing');
    expect(await emily.read((phone) => phone.getInfo()?.initialParticipant.phoneNumber)).toBe(
      TRIAL_NUMBERS.callsBack,
    );
    await emily.press('reject', 'busy');
  });

  test.each([
    ['the media server refuses', 'AUDIO_CREATION_ERROR'],
    ['another program holds the microphone', 'MICROPHONE_ERROR'],
  ])('a call without audio is told: %s', async (_name, error) => {
    // Refused in both cases. With the microphone refused as well, the list must still hold that
    // one error alone, so the microphone's failure is the one that is told.
    const accept = service.requests.refuse('POST /gateway/peer');
    if (error === 'MICROPHONE_ERROR') await emily.read((phone) => phone.refuseMicrophone());
    await emily.dial(TRIAL_NUMBERS.echo);
    // Looks at the errors without emptying the list, unlike getOutcome, so that no error is lost
    // between two polls.
    await expect.poll(() => emily.read((phone) => phone.errors), { timeout: 30_000 }).toEqual([error]);
    // Lifts the refusal, or the following tests would have no audio either.
    accept();
    await emily.waitForEndOfCall();
    expect((await getOutcome()).microphones).toBe(0);
  });

  test('an answer that overtakes the confirmation of the call counts', async () => {
    const confirm = holdConfirmation();
    await emily.callSomebody(TRIAL_NUMBERS.echo);
    confirm();
    // The late confirmation ends the dialling, but it must not set the state back from Established
    // to an earlier one.
    await emily.expectSoon((phone) => phone.isDialling(), false);
    expect(await emily.read((phone) => phone.getInfo()?.state)).toBe('Established');
    await emily.hangUp();
  });

  test('a busy line that overtakes the confirmation of the call is no error', async () => {
    const confirm = holdConfirmation();
    await emily.dial(TRIAL_NUMBERS.busy);
    await emily.waitForState('Terminated');
    // By now the call has already ended as busy. The confirmation must neither revive it nor
    // replace its reason.
    confirm();
    await emily.waitForEndOfCall();
    expect(await getOutcome()).toEqual({ reason: 'BUSY_HERE', errors: [], microphones: 0 });
  });

  test.each([
    ['before the service knows the call', () => service.requests.hold('POST /gateway/peer'), 0],
    ['while the service places it', holdConfirmation, 1],
  ])('hanging up %s rings nobody for long', async (_name, hold, ringing) => {
    const release = hold();
    await emily.dial(TRIAL_NUMBERS.ringsForEver);
    // The number of partners tells how far the call has got when the user hangs up: 0 while the
    // first request is held, 1 when the PBX already rings somebody and only its confirmation is
    // missing.
    await expect.poll(() => emily.partners).toHaveLength(ringing);
    await emily.press('terminate');
    // Released only after the hang-up, so the service goes on with a call the user has already
    // given up. It still has to end up with no call at all.
    release();
    await emily.waitForEndOfCall();
    await expect.poll(() => service.classicPbx.calls.size).toBe(0);
    expect(await getOutcome()).toMatchObject({ reason: 'CANCELLED', microphones: 0 });
  });
});

describe('incoming calls', () => {
  afterEach(() => emily.waitForEndOfCall());

  test('nobody hears the user before the call is accepted, then both hear each other', async () => {
    const caller = ring();
    await emily.waitForState('Ringing');
    expect(await emily.read((phone) => phone.getInfo())).toMatchObject({
      initialParticipant: { phoneNumber: FIRST },
      onPhoneNumber: '+441174960100',
    });
    // Silence proves something only after sound had time to arrive. Checked at once, the level
    // would be low even with an open microphone.
    await new Promise((resolve) => setTimeout(resolve, 700));
    expect(caller.hears.level).toBeLessThan(SILENCE);
    await emily.press('accept');
    await emily.waitForState('Established');
    await expectSound(() => caller.hears.level);
    await expectSound(userLevel);
    // After the acceptance the caller's hang-up gives HANGUP; the same step while it still rings
    // gives CANCELLED, as in the next test.
    caller.hangUp();
    await emily.waitForState('Terminated');
    expect(await getOutcome()).toEqual({ reason: 'HANGUP', errors: [], microphones: 0 });
  });

  test.each([
    ['the caller gives up', () => emily.partners[0]?.hangUp(), 'CANCELLED'],
    ['the user declines', () => emily.press('reject', 'dnd'), 'DECLINED'],
    ['another device answers', () => findLeg().accept('desk-phone'), null],
  ])('%s', async (_name, end, reason) => {
    ring();
    await emily.waitForState('Ringing');
    await end();
    await emily.waitForEndOfCall();
    // When another device answers, the reason is null: the call is over for this phone but not for
    // the caller.
    expect(await getOutcome()).toEqual({ reason, errors: [], microphones: 0 });
    // Ends what lives on without this phone, such as the call that the other device took.
    for (const call of service.classicPbx.calls) call.hangUp();
  });

  test('a second caller is refused and the first call goes on, also when its event comes twice', async () => {
    // The event of the first call arrives twice. The repetition must not be taken for a second
    // caller, who would be refused.
    service.classicPbx.steering.next('CALL_INCOMING_EVENT', { times: 2 });
    const first = ring();
    await emily.waitForState('Ringing');
    await emily.press('accept');
    await emily.waitForState('Established');
    const second = ring('+441632960199');
    // The second caller's end is awaited first; only then does it mean anything that the first
    // call is still there.
    await expect.poll(() => second.hasEnded).toBe(true);
    expect(first.hasEnded).toBe(false);
    await expectSound(() => first.hears.level);
    await emily.hangUp();
  });

  test.each(['accept', 'hold'] as const)(
    'a hang-up before the answer to “%s” is the last word, and no error',
    async (operation) => {
      ring();
      await emily.waitForState('Ringing');
      // Only an established call can be put on hold. This has to happen before the requests are
      // held, since accepting sends a PATCH too and would get stuck.
      if (operation === 'hold') {
        await emily.press('accept');
        await emily.waitForState('Established');
      }
      const release = service.requests.hold(`PATCH ${CALL}`);
      // Requests of earlier tests are in the list as well, so the wait below looks for one more
      // than there are now.
      const requests = service.requests.received(`PATCH ${CALL}`).length;
      // Not awaited here: its request is held, so waiting for the result before the release would
      // never end.
      const pressed = emily.press(operation);
      // Makes sure that the request is on its way before the user hangs up, otherwise the two
      // might not overlap.
      await expect.poll(() => service.requests.received(`PATCH ${CALL}`)).toHaveLength(requests + 1);
      await emily.press('terminate');
      release();
      expect([await pressed, (await getOutcome()).errors]).toEqual([undefined, []]);
      // The search for somebody to transfer to may still be open.
      await emily.press('startWarmTransfer', TARGET);
      // Neither the late answer nor the attempted transfer may bring the ended call back;
      // Terminating and Terminated both match.
      expect(await emily.read((phone) => phone.getInfo()?.state)).toMatch(/^Terminat/);
      // Throws away errors that the attempted transfer may have left.
      await getOutcome();
    },
  );

  test('a call that comes while the push channel is cut rings once that is back', async () => {
    const AUTH = 'POST /gateway/websocket/auth';
    // Keeps the page from coming back too early: without its authorisation the channel stays cut
    // while the call comes in.
    const release = service.requests.hold(AUTH);
    const requests = service.requests.received(AUTH).length;
    service.push.dropConnections();
    ring();
    // One more authorisation request than before shows that the page noticed the cut and is
    // reconnecting.
    await expect.poll(() => service.requests.received(AUTH)).toHaveLength(requests + 1);
    release();
    await emily.waitForState('Ringing');
    await emily.press('reject', 'busy');
  });

  test('a refused acceptance ends the call and is told', async () => {
    const accept = service.requests.refuse(`PATCH ${CALL}`);
    const caller = ring();
    await emily.waitForState('Ringing');
    expect(await emily.press('accept')).toBe('CALL_ACCEPTING_ERROR');
    accept();
    // The far side must not be left ringing when the user's acceptance failed.
    await expect.poll(() => caller.hasEnded).toBe(true);
    expect(await getOutcome()).toMatchObject({ reason: 'BUSY_HERE', microphones: 0 });
  });
});

describe('during a call', () => {
  // Lifts the refusal that a test has set up, and does nothing until then. Run after each test, it
  // also helps when a test fails halfway, so that later ones aren't refused too.
  let accept = () => {};

  // One call serves the whole group, so a test that mutes or holds has to undo it before it ends.
  beforeAll(() => emily.callSomebody(TRIAL_NUMBERS.echo));
  afterEach(() => accept());
  afterAll(() => emily.hangUp());

  test('mute and hold each keep the user from being heard', async () => {
    await emily.press('toggleMute');
    await expectSilence(partnerLevel);
    // Holding and resuming while muted: the end of the hold must not open the microphone that the
    // user closed.
    await emily.press('hold');
    await emily.press('unhold');
    expect(await emily.read((phone) => phone.getActions().isMuted)).toBe(true);
    await expectSilence(partnerLevel);
    await emily.press('toggleMute');
    await expectSound(partnerLevel);
    await emily.press('hold');
    await expectSilence(userLevel);
    await emily.press('unhold');
    await expectSound(userLevel);
  });

  test('a refused hold is told, and the user stays muted until they want to be heard', async () => {
    accept = service.requests.refuse(CALL);
    expect(await emily.press('hold')).toBe('HOLD_FAILED');
    const { participants } = (await emily.read((phone) => phone.getInfo()))!;
    // The line is still active, so the call didn't get stuck halfway into the hold.
    expect(participants[0]?.isActiveLine).toBe(true);
    expect(await emily.read((phone) => phone.getActions().isMuted)).toBe(true);
    // One press is enough to be heard again, which shows that the mute left by the failed hold is
    // the ordinary one.
    await emily.press('toggleMute');
    await expectSound(partnerLevel);
  });

  test('another microphone takes over, also while muted', async () => {
    await emily.press('toggleMute');
    await emily.read((phone) => phone.chooseMicrophone('Fake Audio Input 2'));
    // Two would mean that the former microphone is still open beside the new one.
    await expect.poll(() => emily.read((phone) => phone.countOpenMicrophones())).toBe(1);
    // The new microphone has to take over the mute, not just the place of the old one.
    await expectSilence(partnerLevel);
    await emily.press('toggleMute');
    await expectSound(partnerLevel);
  });

  test('digits typed quickly leave as one sequence', async () => {
    const sequences = () => service.requests.seen.filter(({ path }) => path.endsWith('/dtmf')).length;
    const before = sequences();
    // Each entry is everything typed so far. Sent one by one they would arrive as 4, 47 and 47#,
    // together 44747#, but the far side should get 47# once. A single call into the page keeps the
    // three presses close together.
    await emily.read((phone) =>
      Promise.all(['4', '47', '47#'].map((digits) => phone.press('sendDTMF', digits))),
    );
    await expect.poll(() => findLeg().keys.pressed).toBe('47#');
    expect(sequences()).toBe(before + 1);
    // They can be PINs and card numbers.
    expect(await emily.page.evaluate(() => window.softphone.log.join())).not.toContain('47#');
  });

  test('pressing record twice makes one recording, and a refused stop leaves it running', async () => {
    const starts = await Promise.all([
      emily.press('startRecording', 'emily-carter', false),
      emily.press('startRecording', 'emily-carter', false),
    ]);
    expect(starts).toEqual([undefined, undefined]);
    // Both presses succeed, yet the keys sent to the PBX contain *6 only once, so the second press
    // joined the first.
    expect([findLeg().isRecorded, findLeg().keys.pressed.match(/\*6/g)]).toEqual([true, ['*6']]);
    accept = service.requests.refuse(CALL);
    expect(await emily.press('stopRecording', false)).toBe('RECORDING_STOP_FAILED');
    expect(await emily.read((phone) => phone.getActions().recordingState)).toBe(1);
    // Not left to the hook after the test, because the second attempt to stop has to get through.
    accept();
    await emily.press('stopRecording', false);
    expect(findLeg().isRecorded).toBe(false);
  });

  test('the AI can be kept away from the call and let in again', async () => {
    const { channelId } = (await emily.read((phone) => phone.getInfo()))!;
    const path = `Accounts/4498100/channels/${channelId}/inbox-events/${findLeg().call.sessionId}`;
    // Undefined when the document, its documentation or the entry is missing. Letting the AI in
    // again therefore removes the entry instead of writing another status.
    const getTranscription = () =>
      (service.documents.get(path)?.documentation as Record<string, unknown> | undefined)?.transcription;
    expect(await emily.press('toggleAiProcessing')).toBeUndefined();
    expect(getTranscription()).toEqual({ status: 'disabled' });
    await emily.press('toggleAiProcessing');
    expect(getTranscription()).toBeUndefined();
  });

  test('the push channel is cut and comes back, and the call goes on', async () => {
    // Forgets earlier statuses, so a CONNECTING found below can only come from this cut.
    await emily.read((phone) => void phone.statuses.splice(0));
    service.push.dropConnections();
    // It may be back before anybody looks.
    await expect.poll(() => emily.read((phone) => phone.statuses)).toContain('CONNECTING');
    await emily.waitForStatus('CONNECTED');
    await expectSound(partnerLevel);
  });
});

describe('warm transfer', () => {
  // The pitch tells what the first party hears: above 500 it is the music on hold, below it the
  // user.
  const firstHears = () => emily.partners[0]?.hears.hz;
  const targetHears = () => emily.partners[1]?.hears.level ?? 0;

  afterEach(async () => {
    await emily.hangUp();
    // After a transfer the two others stay connected without the user, so hanging up the phone
    // alone would leave their call behind.
    for (const call of service.classicPbx.calls) call.hangUp();
    await getOutcome();
  });

  test('the user talks to one after the other, to both at once, and leaves them together', async () => {
    await emily.callSomebody(FIRST);
    await emily.press('startWarmTransfer', TARGET);
    await expect.poll(firstHears).toBeGreaterThan(500); // music on hold
    await expectSound(targetHears);
    await emily.press('switchParticipants');
    await expect.poll(firstHears).toBeLessThan(500);
    await emily.press('startConference');
    expect(await emily.read((phone) => phone.getInfo()?.state)).toBe('ConferenceConnected');
    await emily.press('terminate');
    // The user's leg is gone and the first party and the target are left, which makes two.
    await expect.poll(() => [...service.classicPbx.calls][0]?.legs.length).toBe(2);
  });

  test('the first party goes to whom the user called last', async () => {
    await emily.callSomebody(FIRST);
    await emily.press('startWarmTransfer', TARGET);
    await expectSound(targetHears);
    await emily.press('startWarmTransfer', OTHER_TARGET);
    // The new target takes the place of the former one; the first party keeps its position.
    await expect.poll(() => emily.partners.map(({ number }) => number)).toEqual([FIRST, OTHER_TARGET]);
    await emily.press('terminate');
    await expect.poll(() => emily.partners).toEqual([]);
    expect([...service.classicPbx.calls][0]?.legs).toHaveLength(2);
  });

  test('a target who can’t be reached leaves the user with the first party', async () => {
    await emily.callSomebody(FIRST);
    await emily.press('startWarmTransfer', TRIAL_NUMBERS.busy);
    await expect.poll(() => emily.read((phone) => phone.getInfo()?.transfer)).toBeUndefined();
    expect((await getOutcome()).errors).toEqual(['TRANSFER_FAILED']);
    expect(await emily.read((phone) => phone.getInfo()?.allowedActions)).toContain('hangup');
    // Also who wanted to leave the two before the PBX could tell.
    await emily.press('startWarmTransfer', TRIAL_NUMBERS.busy);
    // Leaving during a transfer normally joins the two others. Here the target is busy, so there
    // is nobody to join and the user keeps the first party.
    await emily.press('terminate');
    expect(await emily.read((phone) => phone.getInfo()?.allowedActions)).toContain('hangup');
  });

  test('nobody is told of a failed transfer when the target leaves the conference', async () => {
    await emily.callSomebody(FIRST);
    await emily.press('startWarmTransfer', TARGET);
    await expectSound(targetHears);
    await emily.press('startConference');
    emily.partners[1]!.hangUp();
    // With the target gone, the conference turns back into an ordinary call with the first party.
    await emily.waitForState('Established');
    expect((await getOutcome()).errors).toEqual([]);
  });

  test.each([TARGET, TRIAL_NUMBERS.ringsForEver])(
    'a caller who hangs up during one to %s ends it',
    async (target) => {
      await emily.callSomebody(FIRST);
      await emily.press('startWarmTransfer', target);
      // One target answers and the other only rings, but both count as partners. Waiting for two
      // makes the caller's hang-up fall into the transfer.
      await expect.poll(() => emily.partners).toHaveLength(2);
      emily.partners[0]!.hangUp();
      await emily.waitForEndOfCall();
      await expect.poll(() => service.classicPbx.calls.size).toBe(0);
    },
  );

  test('hanging up right after aborting ends the call for everybody', async () => {
    await emily.callSomebody(FIRST);
    await emily.press('startWarmTransfer', TARGET);
    await expectSound(targetHears);
    // The hang-up doesn't wait for the abort. If it were still taken as leaving a transfer, the
    // first party and the target would stay connected and one call would remain.
    await Promise.all([emily.press('stopWarmTransfer'), emily.press('terminate')]);
    await expect.poll(() => service.classicPbx.calls.size).toBe(0);
  });

  test.each([['aborting', 'stopWarmTransfer'] as const, ['the end', 'onTerminatedEvent'] as const])(
    '%s right after the start doesn’t dial the target any more',
    async (_name, operation) => {
      await emily.callSomebody(FIRST);
      // Fetched beforehand and kept, since there may be no leg to find once the call has ended.
      const leg = findLeg();
      // On the page's own clock, whose timers keep their order however slow the machine is.
      await emily.page.evaluate(
        async ([name, target]) => {
          // Not awaited, so that the second operation comes 800 ms into the start of the transfer.
          const start = window.phone.press('startWarmTransfer', target);
          await new Promise((resolve) => setTimeout(resolve, 800));
          await Promise.all([start, window.phone.press(name, {})]);
          // Leaves time for keys that are still to come; a check right away would miss a target
          // dialled late.
          await new Promise((resolve) => setTimeout(resolve, 2500));
        },
        [operation, TARGET] as const,
      );
      // The transfer is dialled with keys on the user's own leg, so a # among them would show that
      // it went ahead.
      expect(leg.keys.pressed).not.toContain('#');
    },
  );
});
