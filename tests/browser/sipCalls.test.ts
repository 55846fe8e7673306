/*
 * Runs softphones in browser pages against a local service with its own PBX, and checks states,
 * errors and the sound that really arrives on either side. The service, the browser and the phone
 * `lena` are shared by all tests, so a call left over from one would disturb the next; the hooks
 * wait for its end. Tests act through `press` and `dial`, look into the page with `read`, and see
 * the other end through `partners` and `findLeg`. Most results arrive with a delay and are polled.
 * Requests can be refused, delayed or held to force failures and overlaps.
 */
import { readFileSync } from 'node:fs';
import type { Browser } from 'playwright-core';
import { afterAll, afterEach, beforeAll, describe, expect, onTestFinished, test, vi } from 'vitest';
import { type Service, startService } from '@/service';
import { TRIAL_NUMBERS } from '@/service/pbx';
import { SoundMeter } from '@/service/pbx/audio/SoundMeter';
import { createTone } from '@/service/pbx/audio/tones';
import type { DiallingPhoneLeg, PhoneLeg, RungPhoneLeg } from '@/service/pbx/sip/PhoneLeg';
import { servePage } from './servePage';
import { expectSilence, expectSound, SILENCE } from './sipCalls/expectSound';
import { launchPhones, Softphone } from './sipCalls/Softphone';

/**
 * Served as the front end in place of the app; it puts the phone on `window`, where the tests
 * reach it.
 */
const PAGE = new URL('sipCalls/page.ts', import.meta.url);
const API = '/api/v3/zelPBX/client/calls';

let service: Service;
let browser: Browser;
let lena: Softphone;

// The order matters: the phones are opened against a running service.
beforeAll(async () => {
  service = await startService({ port: 0, frontEnd: await servePage(PAGE) });
  browser = await launchPhones();
  lena = await Softphone.open(browser, service, 'w101');
});

afterAll(async () => {
  // Either may be undefined if `beforeAll` failed halfway, and the other must still be closed.
  await browser?.close();
  await service?.close();
});

const ring = (caller = '+4940555123') =>
  service.zelPbx.ring({ to: 'w101', from: caller, ownNumber: '+494066969100', channelId: 'beratung' });
/**
 * Needs a leg of w101 at the PBX; without one this throws.
 */
const findLeg = () => service.zelPbx.findLeg(({ user }) => user === 'w101')!.leg;
/** What a softphone sends, whether or not anybody in the call gets to hear it. */
async function measureLoudest({ audio }: PhoneLeg, frameCount: number) {
  // Reads frames until there are enough or 20 seconds have passed, and keeps the highest level, so
  // that a short burst isn't lost. The number of frames is returned too, since after a timeout it
  // is lower than asked for.
  const meter = new SoundMeter();
  let [frames, loudest] = [0, 0];
  for (const end = Date.now() + 20_000; frames < frameCount && Date.now() < end; ) {
    await new Promise((resolve) => setTimeout(resolve, 10));
    const frame = audio.read();
    // Nothing has arrived yet; this doesn't count as a frame, so silence can't be confused with
    // missing audio.
    if (!frame) continue;
    frames++;
    meter.write(frame);
    loudest = Math.max(loudest, meter.measure().level);
  }
  return { frames, loudest };
}
/**
 * Without a partner this is 0, the same as silence, so a check for silence says something only
 * while the call stands.
 */
const partnerLevel = () => lena.partners[0]?.hears.level ?? 0;
const userLevel = async () => (await lena.hears()).level;

describe('outgoing calls', () => {
  afterEach(() => lena.waitForEndOfCall());

  test('both sides hear each other until the user hangs up', async () => {
    await lena.callSomebody(TRIAL_NUMBERS.echo);
    await expectSound(partnerLevel);
    await expectSound(userLevel);
    await lena.hangUp();
    // Read in one go, so that the three values belong to the same moment.
    const { states, reason, microphones } = await lena.read((phone) => ({
      states: phone.getStates(),
      reason: phone.getInfo()?.terminationReason,
      microphones: phone.countOpenMicrophones(),
    }));
    expect(states).toEqual(['Initial', 'Established', 'Terminating', 'Terminated']);
    expect(reason).toBe('HANGUP');
    expect(microphones).toBe(0);
    await expect.poll(() => service.zelPbx.calls.size).toBe(0);
  });

  // When the far side hangs up, the reason is null and not undefined: the call's info is still
  // there, it just names no failure.
  test.each([
    ['busy', TRIAL_NUMBERS.busy, 'BUSY_HERE'],
    ['unknown number', TRIAL_NUMBERS.unknown, 'NOT_FOUND'],
    ['declined', TRIAL_NUMBERS.declines, 'DECLINED'],
    ['hung up by the far side', TRIAL_NUMBERS.hangsUp, null],
  ])('ends with its own reason: %s', async (_name, number, reason) => {
    await lena.dial(number);
    await lena.waitForState('Terminated');
    expect(await lena.read((phone) => phone.getInfo()?.terminationReason)).toBe(reason);
  });

  test('what the far side plays before it answers is heard, and the call goes on from there', async () => {
    await lena.dial(TRIAL_NUMBERS.ringsForEver);
    await expect.poll(() => lena.partners).toHaveLength(1);
    const leg = findLeg() as DiallingPhoneLeg;
    const announcement = createTone({ hz: [880] });
    leg.startEarlyMedia();
    // Early media is fed by hand, one frame every 20 ms, until the interval is cleared.
    const playing = setInterval(() => leg.audio.write(announcement.read()!), 20);
    // 880 Hz gives 8.8 and rounds to 9, so anything from 850 to just under 950 Hz passes.
    await expect.poll(async () => Math.round((await lena.hears()).hz / 100)).toBe(9);
    expect(await lena.read((phone) => phone.getInfo()?.state)).toBe('Initial');
    // The tone has to stop before the answer, as the check below 800 Hz would otherwise still find
    // it.
    clearInterval(playing);
    lena.partners[0]!.answer();
    await lena.waitForState('Established');
    await expectSound(partnerLevel);
    await expect.poll(async () => (await lena.hears()).hz).toBeLessThan(800);
    await lena.hangUp();
  });

  test('with the debug switch on, the far side’s audio is offered as a file', async () => {
    await lena.page.evaluate(() => localStorage.setItem('localAudioDebug', 'true'));
    await lena.callSomebody(TRIAL_NUMBERS.echo);
    // Removed as soon as the call stands, so that later calls aren't recorded even if this test
    // fails further down. The file is still offered for this call.
    await lena.page.evaluate(() => localStorage.removeItem('localAudioDebug'));
    await expectSound(userLevel);
    // Listening starts before the hang-up, since the download could otherwise begin unnoticed.
    const download = lena.page.waitForEvent('download');
    await lena.press('terminate');
    const file = await download;
    expect(file.suggestedFilename()).toMatch(/^zel_audio_[\dTZ-]+\.wav$/);
    // The copy gives the samples a buffer of their own that starts at 0, as Node may place a small
    // file inside a shared one. The 44 bytes skipped are the WAV header.
    const samples = new Int16Array(new Uint8Array(readFileSync(await file.path())).buffer, 44);
    expect(samples.some((sample) => sample > 500)).toBe(true);
  });

  test('dialling with a microphone that can’t be opened is told', async () => {
    await lena.read((phone) => phone.refuseMicrophone());
    await lena.dial(TRIAL_NUMBERS.echo);
    // `splice(0)` empties the list while reading it, so the error isn't found again by a later
    // test, such as the next one, which expects none.
    await expect.poll(() => lena.read((phone) => phone.errors.splice(0))).toEqual(['MICROPHONE_ERROR']);
  });

  test('hanging up while the call is still being placed rings nobody', async () => {
    await lena.dial(TRIAL_NUMBERS.ringsForEver);
    // There is no wait for a state in between, so the hang-up meets a call that is still being set
    // up.
    await lena.press('terminate');
    await lena.waitForState('Terminated');
    await lena.waitForEndOfCall();
    await expect.poll(() => service.zelPbx.calls.size).toBe(0);
    expect(await lena.read((phone) => [phone.errors, phone.countOpenMicrophones()])).toEqual([[], 0]);
  });
});

describe('incoming calls', () => {
  afterEach(() => lena.waitForEndOfCall());

  test('nobody hears the user before the call is accepted, then both hear each other', async () => {
    const caller = await ring();
    await lena.waitForState('Ringing');
    expect(await lena.read((phone) => phone.getInfo())).toMatchObject({
      initialParticipant: { phoneNumber: '+4940555123' },
      onPhoneNumber: '+494066969100',
      channelId: 'beratung',
    });
    // The microphone is open and the media connection stands while the phone rings.
    const { frames, loudest } = await measureLoudest(findLeg(), 75);
    // All 75 frames must have come; a low level measured over no audio would prove nothing.
    expect(frames).toBe(75);
    expect(loudest).toBeLessThan(SILENCE);
    await lena.press('accept');
    await lena.waitForState('Established');
    await expectSound(() => caller.hears.level);
    await expectSound(userLevel);
    caller.hangUp();
    await lena.waitForState('Terminated');
    expect(await lena.read((phone) => phone.countOpenMicrophones())).toBe(0);
  });

  test('accepting at once, while the microphone still opens, doesn’t leave the caller in silence', async () => {
    const caller = await ring();
    await lena.waitForState('Ringing');
    // Pressed as soon as it rings, unlike in the test before, which first listens for a while and
    // so gives the microphone time to open.
    await lena.press('accept');
    await lena.waitForState('Established');
    await expectSound(() => caller.hears.level);
    await lena.hangUp();
  });

  test('a microphone that another program held while it rang is opened on accepting', async () => {
    await lena.read((phone) => phone.refuseMicrophone());
    const caller = await ring();
    await lena.waitForState('Ringing');
    // The refusal counts for one attempt. Once it is no longer pending, the attempt made while
    // ringing has failed, and accepting has to try again.
    await lena.expectSoon((phone) => phone.isMicrophoneRefusalPending(), false);
    expect(await lena.press('accept')).toBeUndefined();
    await lena.waitForState('Established');
    await expectSound(() => caller.hears.level);
    await lena.hangUp();
  });

  test('accepting with a microphone that can’t be opened is told and leaves the caller to other devices', async () => {
    await lena.read((phone) => phone.refuseMicrophone());
    await ring();
    await lena.waitForState('Ringing');
    // Taken while it rings, because the leg may be gone from the PBX once the phone has refused.
    const { ended } = findLeg();
    await lena.expectSoon((phone) => phone.isMicrophoneRefusalPending(), false);
    // The first refusal was used up during the ringing; this one meets the second attempt, made on
    // accepting.
    await lena.read((phone) => phone.refuseMicrophone());
    expect(await lena.press('accept')).toBe('MICROPHONE_ERROR');
    // A 603 would end the call everywhere.
    expect(await ended).toBe('noAnswer');
    expect(await lena.read((phone) => phone.getInfo()?.terminationReason)).toBe('BUSY_HERE');
  });

  test('the ringtone that a browser refuses before the microphone is open is played then', async () => {
    // The array stays in the page and is read later through the handle. The replaced `play`
    // rejects as long as no microphone is open, and puts the original back at the first call it
    // lets through, so no later test meets it.
    const played = await lena.page.evaluateHandle(() => {
      const sounds: string[] = [];
      const { play } = HTMLMediaElement.prototype;
      HTMLMediaElement.prototype.play = function () {
        if (window.phone.countOpenMicrophones() === 0) return Promise.reject(new DOMException('Not yet'));
        HTMLMediaElement.prototype.play = play;
        sounds.push(this.src);
        return play.call(this);
      };
      return sounds;
    });
    await ring();
    // Empty until a play was let through, so this passes only if the app has tried again by
    // itself.
    await expect.poll(() => played.evaluate((sounds) => sounds[0])).toContain('ringtones/');
    await lena.press('reject', 'busy');
  });

  test('the caller gives up', async () => {
    const caller = await ring();
    await lena.waitForState('Ringing');
    caller.hangUp('cancelled');
    await lena.waitForState('Terminated');
    // The user may decline at the same moment.
    expect(await lena.press('reject', 'busy')).toBeUndefined();
    expect(
      await lena.read((phone) => [phone.getInfo()?.terminationReason, phone.countOpenMicrophones()]),
    ).toEqual(['CANCELLED', 0]);
  });

  test('the user declines', async () => {
    const caller = await ring();
    await lena.waitForState('Ringing');
    await lena.press('reject', 'busy');
    await expect.poll(() => caller.hasEnded).toBe(true);
    expect(await lena.read((phone) => phone.getInfo()?.terminationReason)).toBe('BUSY_HERE');
  });

  test('a second caller is refused and the first call goes on', async () => {
    const first = await ring();
    await lena.waitForState('Ringing');
    await lena.press('accept');
    await lena.waitForState('Established');
    const second = await ring('+4940555999');
    // The second caller hears "busy" without the first leg being touched, which the following
    // lines check by state and by sound.
    expect(await second.ended).toBe('busy');
    expect(first.hasEnded).toBe(false);
    await expectSound(() => first.hears.level);
    await lena.hangUp();
  });

  test('the same INVITE arriving twice is refused alone', async () => {
    const caller = await ring();
    await lena.waitForState('Ringing');
    await lena.press('accept');
    await lena.waitForState('Established');
    const { connection, registration, response, sessionId } = findLeg() as RungPhoneLeg;
    // These come from the phone's response to the first INVITE, so `from` is the caller and `to`
    // the user.
    const { from, to, callId } = response!.message;
    // The Call-ID and the correlation id are those of the running call, but no tag of the other
    // side is given. So it arrives as a new invitation, not as a change within the existing
    // dialog.
    const duplicate = connection.core.makeOutgoingRequestMessage(
      'INVITE',
      registration.contact,
      from.uri,
      to.uri,
      { callId },
      [`Contact: ${connection.core.configuration.contact}`, `X-Client-Correlation-Id: ${sessionId}`],
    );
    // Only a rejection resolves this; if the phone took the duplicate, the test would run into its
    // timeout.
    const status = await new Promise((resolve) => {
      connection.core.invite(duplicate, { onReject: ({ message }) => resolve(message.statusCode) });
    });
    // The refused session has ended in the app by the time its response arrives here.
    expect(status).toBe(480);
    expect(await lena.read((phone) => phone.getInfo()?.state)).toBe('Established');
    await expectSound(() => caller.hears.level);
    await lena.hangUp();
  });
});

test('an INVITE to an address that is no SIP address is refused', async () => {
  // The call is needed just for its leg, whose socket leads to the phone.
  await lena.callSomebody(TRIAL_NUMBERS.echo);
  const answers: string[] = [];
  // Keeps the first line of each message, which for a response holds the status. It is unset at
  // the end so that later tests aren't listened to.
  service.zelPbx.onMessage = (message) => answers.push(message.split('\r\n')[0]!);
  const lines = [
    'INVITE tel:+494066969100 SIP/2.0',
    'Via: SIP/2.0/WS pbx.test;branch=z9hG4bK1',
    'From: <sip:4940555123@pbx.test>;tag=1',
    'To: <sip:w101@pbx.test>',
    'Call-ID: unreadable',
    'CSeq: 1 INVITE',
    'Max-Forwards: 70',
    'Content-Length: 0',
  ];
  // Sent as raw text past the SIP library. The empty line after the last header ends the message.
  findLeg().connection.socket.send(`${lines.join('\r\n')}\r\n\r\n`);
  await expect.poll(() => answers).toContain('SIP/2.0 416 Unsupported URI Scheme');
  service.zelPbx.onMessage = undefined;
  await lena.hangUp();
});

// The number is reduced to its plus sign and digits, so +49(40)555-123 becomes +4940555123, and
// parameters such as `cpc` are dropped. An address without a user part counts as "suppressed", an
// empty one as "anonymous".
test.each([
  ['<tel:+4940555123>', '+4940555123'],
  ['Jörg <sip:+4940555123@pbx:5060>', '+4940555123'],
  ['"Jörg"\r\n <tel:+49(40)555-123>', '+4940555123'],
  ['<sip:+49-40-555123;cpc=ordinary@pbx>', '+4940555123'],
  ['<sip:pbx.example>', 'suppressed'],
  ['<>', 'anonymous'],
])('a caller given as %s gets through', async (party, number) => {
  // A first call gives access to the socket over which the PBX then sends the real invitation.
  await lena.callSomebody(TRIAL_NUMBERS.echo);
  const { socket } = findLeg().connection;
  await lena.hangUp();
  // Bound before the spy takes its place; calling `socket.send` from inside the mock would call
  // the mock again.
  const send = socket.send.bind(socket);
  const sending = vi.spyOn(socket, 'send');
  onTestFinished(() => sending.mockRestore());
  // Only messages that begin with INVITE change, and in them only the From value up to its tag.
  // `From: <sip:a@pbx>;tag=1` becomes `From: <tel:+4940555123>;tag=1`. The tag has to stay, since
  // both sides recognise the dialog by it.
  sending.mockImplementation((message) =>
    send(String(message).replace(/^(INVITE[\s\S]*?\nFrom: ).*(?=;tag)/, `$1${party}`)),
  );
  const caller = await ring();
  await lena.waitForState('Ringing');
  expect(await lena.read((phone) => phone.getInfo()?.initialParticipant.phoneNumber)).toBe(number);
  await lena.press('accept');
  await expectSound(() => caller.hears.level);
  await lena.hangUp();
});

describe('during a call', () => {
  // Ends the refusal or delay that a test has set up. `afterEach` calls it even when the test
  // fails or has already called it, so the next test finds the service answering normally.
  let accept = () => {};

  // One call serves all tests of this block, so each has to leave it neither muted nor on hold.
  beforeAll(() => lena.callSomebody(TRIAL_NUMBERS.echo));
  afterEach(() => accept());
  afterAll(() => lena.hangUp());

  test('mute and hold each keep the user from being heard', async () => {
    await lena.press('toggleMute');
    await expectSilence(partnerLevel);
    await lena.press('hold');
    await lena.press('unhold');
    // Taking the call off hold must not bring back the sound of a user who had muted themselves
    // before.
    expect(await lena.read((phone) => phone.getActions().isMuted)).toBe(true);
    await expectSilence(partnerLevel);
    await lena.press('toggleMute');
    await expectSound(partnerLevel);
    await lena.press('hold');
    await expectSilence(userLevel);
    await lena.press('unhold');
    await expectSound(userLevel);
  });

  test('a refused hold is told, and the user stays muted until they want to be heard', async () => {
    accept = service.requests.refuse(API);
    expect(await lena.press('hold')).toBe('HOLD_FAILED');
    // The line is still active because the hold failed, yet the mute stays: the user thought they
    // couldn't be heard.
    expect(
      await lena.read((phone) => [
        phone.getInfo()?.participants[0]?.isActiveLine,
        phone.getActions().isMuted,
      ]),
    ).toEqual([true, true]);
    // The refusal is still in force here, so unmuting works without the service.
    await lena.press('toggleMute');
    await expectSound(partnerLevel);
  });

  test('another microphone takes over, also while muted', async () => {
    await lena.press('toggleMute');
    await lena.read((phone) => phone.chooseMicrophone('Fake Audio Input 2'));
    // Exactly one: the new microphone is open and the old one has been released.
    await expect.poll(() => lena.read((phone) => phone.countOpenMicrophones())).toBe(1);
    await expectSilence(partnerLevel);
    await lena.press('toggleMute');
    await expectSound(partnerLevel);
  });

  test('digits arrive in the order in which they were typed', async () => {
    // The delay keeps the three requests open at the same time, so that their order could get
    // mixed up.
    accept = service.requests.delay(`POST ${API}`, 100);
    // Each press hands over everything typed so far. Simply sent one after the other, this would
    // give 44747#, but only 47# may arrive.
    await Promise.all(['4', '47', '47#'].map((digits) => lena.press('sendDTMF', digits)));
    expect(findLeg().keys).toBe('47#');
    expect(await lena.read((phone) => phone.getInfo()?.dtmf)).toBe('47#');
    // They can be PINs and card numbers.
    expect(await lena.page.evaluate(() => window.softphone.log.join())).not.toContain('47#');
  });

  test('pressing record twice makes one recording, and a refused stop leaves it running', async () => {
    accept = service.requests.delay(`POST ${API}`, 100);
    // Thanks to the delay the second press comes while the first is still unanswered.
    await Promise.all([lena.press('startRecording'), lena.press('startRecording')]);
    expect(findLeg().recordings.size).toBe(1);
    // The delay is lifted before `accept` is given its new function, as it couldn't be ended
    // afterwards.
    accept();
    accept = service.requests.refuse(API);
    expect(await lena.press('stopRecording')).toBe('RECORDING_STOP_FAILED');
    // 1 is the state of a running recording; after the refused stop it must still be shown.
    expect(await lena.read((phone) => phone.getActions().recordingState)).toBe(1);
    accept();
    await lena.press('stopRecording');
    expect(findLeg().recordings.size).toBe(0);
  });
});

describe('warm transfer', () => {
  const FIRST = '+4940123110';
  const TARGET = '+4940123125';
  // Pitch and not level, because the first party hears something in either case: music on hold
  // above 500 Hz, the user below.
  const firstHears = () => lena.partners[0]?.hears.hz;
  const targetHears = () => lena.partners[1]?.hears.level ?? 0;
  // The numbers the user is talking to now: on the active line and not yet gone. During a
  // conference these are both.
  const activeNumbers = () =>
    lena.read((phone) =>
      phone
        .getInfo()
        ?.participants.filter(({ isActiveLine, leftAt }) => isActiveLine && leftAt === null)
        .map(({ phoneNumber }) => phoneNumber),
    );

  // Leaves the user talking to the target while the first party is on hold. It waits until the
  // target hears something, so that the tests start from a settled transfer.
  async function consultTarget() {
    await lena.callSomebody(FIRST);
    expect(await lena.press('startWarmTransfer', TARGET, 'Wants a quote')).toBeUndefined();
    await expect.poll(activeNumbers).toEqual([TARGET]);
    await expect.poll(() => lena.partners[1]?.isAnswered).toBe(true);
    await expectSound(targetHears);
  }

  afterEach(() => lena.waitForEndOfCall());

  test('the user talks to one after the other, to both at once, and leaves them together', async () => {
    await consultTarget();
    expect(await lena.read((phone) => phone.getInfo()?.allowedActions)).toContain('connectTransfer');
    await expect.poll(firstHears).toBeGreaterThan(500); // music on hold
    await lena.press('switchParticipants');
    await expect.poll(activeNumbers).toEqual([FIRST]);
    await lena.press('startConference');
    await lena.waitForState('ConferenceConnected');
    await expect.poll(activeNumbers).toEqual([FIRST, TARGET]);
    await lena.press('terminate');
    await lena.waitForEndOfCall();
    expect(await lena.read((phone) => phone.getStates())).toEqual([
      'Initial',
      'Established',
      'WarmTransferIniated',
      'ConferenceConnecting',
      'ConferenceConnected',
      'TransferConnecting',
      'TransferConnected',
    ]);
    // The user is gone, but the call goes on at the PBX with the two others. Nobody would end it,
    // so the loop below does.
    await expect.poll(() => [...service.zelPbx.calls][0]?.legs).toHaveLength(2);
    for (const call of service.zelPbx.calls) call.hangUp();
  });

  test.each([
    ['the target', FIRST],
    ['the first party', TARGET],
  ])('cancelling while %s is on the line ends the call with them alone', async (_ended, remaining) => {
    await consultTarget();
    // After the consultation the target is on the line, so only the second case has to switch. It
    // goes on once the first party no longer hears the music.
    if (remaining === TARGET) {
      await lena.press('switchParticipants');
      await expect.poll(firstHears).toBeLessThan(500);
    }
    await lena.press('stopWarmTransfer');
    await expect.poll(activeNumbers).toEqual([remaining]);
    expect(await lena.read((phone) => phone.getInfo()?.state)).toBe('Established');
    await expect.poll(() => lena.partners.map(({ number }) => number)).toEqual([remaining]);
    // The one who remains has moved up to the first place in `partners`, which is where
    // `partnerLevel` looks.
    await expectSound(partnerLevel);
    await lena.hangUp();
  });

  test('a target counts as answered from their answer on, however early or late the caller is there', async () => {
    await ring();
    await lena.waitForState('Ringing');
    // Both at once, so the transfer may start before the caller counts as connected.
    await Promise.all([lena.press('accept'), lena.press('startWarmTransfer', TRIAL_NUMBERS.ringsForEver)]);
    const answeredRoles = (phone: Window['phone']) =>
      phone
        .getInfo()
        ?.participants.filter(({ establishedAt }) => establishedAt)
        .map(({ role }) => role);
    // The caller alone: the target is still ringing and has no time of answer.
    await lena.expectSoon(answeredRoles, ['INITIAL']);
    lena.partners[0]!.hangUp();
    await lena.expectSoon(answeredRoles, []);
    // With the caller gone, the first partner is the target. They have taken over the role
    // INITIAL, but count as answered only from here on.
    lena.partners[0]!.answer();
    await lena.expectSoon(answeredRoles, ['INITIAL']);
    await lena.hangUp();
  });

  test('every refused request shows the truth again and is told', async () => {
    await lena.callSomebody(FIRST);
    let accept = service.requests.refuse(API);
    expect(await lena.press('startWarmTransfer', TARGET)).toBe('TRANSFER_INTIATION_FAILED');
    expect(await activeNumbers()).toEqual([FIRST]);
    expect(await lena.read((phone) => phone.getInfo()?.state)).toBe('Established');
    accept();
    await lena.press('startWarmTransfer', TARGET);
    accept = service.requests.refuse(API);
    for (const operation of ['switchParticipants', 'startConference'] as const) {
      // Emptied before each operation, so that the first error found belongs to it and not to the
      // one before.
      await lena.read((phone) => void phone.errors.splice(0));
      await lena.press(operation);
      await expect.poll(() => lena.read((phone) => phone.errors[0])).toBe('UNKNOWN');
      expect(await activeNumbers()).toEqual([TARGET]);
    }
    // Stopping gives its error back to the one who pressed, here with the status 500 in its text,
    // and the transfer remains as it was.
    expect(await lena.press('stopWarmTransfer')).toContain('500');
    expect(await lena.read((phone) => phone.getInfo()?.state)).toBe('WarmTransferIniated');
    accept();
    await lena.press('stopWarmTransfer');
    await lena.hangUp();
  });

  test('a busy target is told and the first party is back', async () => {
    await lena.callSomebody(FIRST);
    await lena.press('startWarmTransfer', TRIAL_NUMBERS.busy);
    await lena.waitForState('Established');
    // Read after the state is back to Established, when the failed transfer has been dealt with.
    expect(await lena.read((phone) => phone.errors.pop())).toBe('TRANSFER_FAILED');
    expect(await activeNumbers()).toEqual([FIRST]);
    await lena.hangUp();
  });
});

describe('a colleague hands a call over', () => {
  const CUSTOMER = '+4940123110';
  // A second phone in the same browser, for w102. Closing its page is enough, as the browser
  // itself is closed at the very end.
  let mats: Softphone;

  beforeAll(async () => {
    mats = await Softphone.open(browser, service, 'w102');
  });
  afterAll(() => mats.page.close());

  // Returns while the target's phone rings, so each test decides what happens before and after it
  // is answered.
  async function offerToMats() {
    await lena.callSomebody(CUSTOMER);
    await lena.press('startWarmTransfer', '+494066969202', 'Wants a quote');
    await mats.waitForState('Ringing');
  }
  const roles = (phone: Softphone) =>
    phone.read((each) =>
      each.getInfo()?.participants.map(({ role, phoneNumber }) => `${role} ${phoneNumber}`),
    );

  test('the target learns who it is about, joins the conference and goes on with the first party', async () => {
    await offerToMats();
    await expect
      .poll(() => mats.read((phone) => phone.getInfo()))
      .toMatchObject({
        transferNote: 'Wants a quote',
        incomingCallSource: { type: 'transfer', channelId: 'own-w101' },
      });
    await mats.press('accept');
    await mats.waitForState('Established');
    // As long as the colleague is in between, the target can't pass the call on; that is allowed
    // once the colleague has left.
    await mats.expectSoon((phone) => phone.canTransfer(), false);
    await expectSound(async () => (await mats.hears()).level);
    await lena.press('startConference');
    await mats.waitForState('ConferenceConnected');
    // Already in the conference the customer is the main party, and the colleague is listed beside
    // them until they leave.
    await expect
      .poll(() => roles(mats))
      .toEqual([`INITIAL ${CUSTOMER}`, expect.stringContaining('CONCIERGE')]);
    await lena.press('terminate');
    await mats.waitForState('Established');
    await expect.poll(() => roles(mats)).toEqual([`INITIAL ${CUSTOMER}`]);
    await mats.expectSoon((phone) => phone.canTransfer(), true);
    await expectSound(async () => (await mats.hears()).level);
    await mats.hangUp();
    await lena.waitForEndOfCall();
  });

  test('who answers before the push channel is up learns that the colleague has left', async () => {
    // Held before the call is offered, so that the news of the colleague leaving can't arrive by
    // push. After the release the phone must catch up with what it has missed.
    const release = service.requests.hold('POST /api/v3/zelPBX/client/pusher/auth');
    await offerToMats();
    await lena.press('terminate');
    await mats.press('accept');
    await mats.waitForState('Established');
    release();
    await expect.poll(() => roles(mats)).toEqual([`INITIAL ${CUSTOMER}`]);
    expect(await mats.read((phone) => phone.getInfo()?.allowedActions)).toContain('hold');
    await mats.hangUp();
    await lena.waitForEndOfCall();
  });

  test('a target who hangs up has transferred nobody', async () => {
    await offerToMats();
    await mats.press('accept');
    await mats.waitForState('Established');
    await mats.press('terminate');
    await mats.waitForState('Terminated');
    // The target's phone still shows only the colleague, since the customer was never handed over.
    expect(await roles(mats)).toEqual([expect.stringContaining('CONCIERGE')]);
    await lena.waitForState('Established');
    await lena.hangUp();
    await mats.waitForEndOfCall();
  });

  test('an aborted transfer just ends the target’s call', async () => {
    await offerToMats();
    await mats.press('accept');
    await mats.waitForState('Established');
    // Waits until the colleague's own phone knows of the answer, so that an answered consultation
    // is stopped and not a ringing one.
    await expect
      .poll(() => lena.read((phone) => phone.getInfo()?.participants[1]?.establishedAt))
      .toBeTruthy();
    await lena.press('stopWarmTransfer');
    await mats.waitForState('Terminated');
    expect(await mats.read((phone) => phone.getStates())).not.toContain('TransferConnected');
    // They never spoke to the customer.
    expect(await roles(mats)).toEqual([expect.stringContaining('CONCIERGE')]);
    await lena.hangUp();
    await mats.waitForEndOfCall();
  });
});
