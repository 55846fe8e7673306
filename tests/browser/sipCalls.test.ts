import type { Browser } from 'playwright-core';
import { afterAll, afterEach, beforeAll, describe, expect, test } from 'vitest';
import { type Service, startService } from '@/service';
import { TRIAL_NUMBERS } from '@/service/pbx';
import { servePage } from './servePage';
import { launchBrowser, Softphone } from './sipCalls/Softphone';

const PAGE = new URL('sipCalls/page.ts', import.meta.url);
const API = '/api/v3/zelPBX/client/calls';
const SILENCE = 0.003;
const SOUND = 0.01;

let service: Service;
let browser: Browser;
let lena: Softphone;

beforeAll(async () => {
  service = await startService({ port: 0, frontEnd: await servePage(PAGE) });
  browser = await launchBrowser();
  lena = await Softphone.open(browser, service, 'w101');
});

afterAll(async () => {
  await browser?.close();
  await service?.close();
});

const ring = (caller = '+4940555123') =>
  service.zelPbx.ring({ to: 'w101', from: caller, ownNumber: '+494066969100', channelId: 'beratung' });
const partnerLevel = () => lena.partners[0]?.hears.level ?? 0;
const expectSound = (read: () => number | Promise<number>) =>
  expect.poll(read, { timeout: 5000 }).toBeGreaterThan(SOUND);
const expectSilence = (read: () => number | Promise<number>) =>
  expect.poll(read, { timeout: 5000 }).toBeLessThan(SILENCE);
const userLevel = async () => (await lena.hears()).level;

describe('outgoing calls', () => {
  afterEach(() => lena.waitForEndOfCall());

  test('both sides hear each other until the user hangs up', async () => {
    await lena.callSomebody(TRIAL_NUMBERS.echo);
    await expectSound(partnerLevel);
    await expectSound(userLevel);
    await lena.hangUp();
    const { states, reason, microphones } = await lena.read((phone) => ({
      states: phone.getStates(),
      reason: phone.getInfo()?.terminationReason,
      microphones: phone.countOpenMicrophones(),
    }));
    expect(states).toEqual(['Initial', 'Established', 'Terminating', 'Terminated']);
    expect(reason).toBe('HANGUP');
    expect(microphones).toBe(0);
    expect(service.zelPbx.calls.size).toBe(0);
  });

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

  test('hanging up while the call is still being placed rings nobody', async () => {
    await lena.dial(TRIAL_NUMBERS.ringsForEver);
    await lena.press('terminate');
    await lena.waitForState('Terminated');
    expect(service.zelPbx.calls.size).toBe(0);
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
    // The media connection stands while the phone rings.
    await expect.poll(() => lena.read((phone) => phone.countOpenMicrophones())).toBe(1);
    await new Promise((resolve) => setTimeout(resolve, 700));
    expect(caller.hears.level).toBeLessThan(SILENCE);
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
    await lena.press('accept');
    await lena.waitForState('Established');
    await expectSound(() => caller.hears.level);
    await lena.hangUp();
  });

  test('the caller gives up', async () => {
    const caller = await ring();
    await lena.waitForState('Ringing');
    caller.hangUp('cancelled');
    await lena.waitForState('Terminated');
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
    await expect.poll(() => second.hasEnded).toBe(true);
    expect(first.hasEnded).toBe(false);
    await expectSound(() => first.hears.level);
    await lena.hangUp();
  });
});

describe('during a call', () => {
  const findLeg = () => service.zelPbx.findLeg(({ user }) => user === 'w101')!.leg;
  let accept = () => {};

  beforeAll(() => lena.callSomebody(TRIAL_NUMBERS.echo));
  afterEach(() => accept());
  afterAll(() => lena.hangUp());

  test('mute and hold each keep the user from being heard', async () => {
    await lena.press('toggleMute');
    await expectSilence(partnerLevel);
    await lena.press('hold');
    await lena.press('unhold');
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
    expect(
      await lena.read((phone) => [
        phone.getInfo()?.participants[0]?.isActiveLine,
        phone.getActions().isMuted,
      ]),
    ).toEqual([true, true]);
    await lena.press('toggleMute');
    await expectSound(partnerLevel);
  });

  test('another microphone takes over, also while muted', async () => {
    await lena.press('toggleMute');
    await lena.read((phone) => phone.chooseMicrophone('Fake Audio Input 2'));
    await expect.poll(() => lena.read((phone) => phone.countOpenMicrophones())).toBe(1);
    await expectSilence(partnerLevel);
    await lena.press('toggleMute');
    await expectSound(partnerLevel);
  });

  test('digits arrive in the order in which they were typed', async () => {
    accept = service.requests.delay(`POST ${API}`, 100);
    await Promise.all(['4', '47', '47#'].map((digits) => lena.press('sendDTMF', digits)));
    expect(findLeg().keys).toBe('47#');
    expect(await lena.read((phone) => phone.getInfo()?.dtmf)).toBe('47#');
  });

  test('pressing record twice makes one recording, and a refused stop leaves it running', async () => {
    accept = service.requests.delay(`POST ${API}`, 100);
    await Promise.all([lena.press('startRecording'), lena.press('startRecording')]);
    expect(findLeg().recordings.size).toBe(1);
    accept();
    accept = service.requests.refuse(API);
    expect(await lena.press('stopRecording')).toBe('RECORDING_STOP_FAILED');
    expect(await lena.read((phone) => phone.getActions().recordingState)).toBe(1);
    accept();
    await lena.press('stopRecording');
    expect(findLeg().recordings.size).toBe(0);
  });
});
