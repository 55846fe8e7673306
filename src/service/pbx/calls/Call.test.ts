/*
 * Checks who hears whom in a call and during a transfer by the pitch that reaches each leg, not by
 * looking into `Call`. Each test starts with the concierge and the first party connected, changes
 * the call, lets the faked clock run in `listen` and compares the pitches heard. The table of
 * endings also compares the last news that the call reported.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { Switchboard } from '../audio/Switchboard';
import { pitchOf } from '../audio/voices';
import { Call, type TransferNews } from './Call';
import { PlayedLeg } from './PlayedLeg';

/**
 * The loudest tone of the hold music has 523 Hz, which rounds to 520.
 */
const HOLD_MUSIC_HZ = 520;
const RINGBACK_HZ = 420;

const switchboard = new Switchboard();
/**
 * By `pitchOf` these are 250, 420 and 180 Hz: for +4940100, 100 % 30 is 10, and 150 + 10 * 10 is
 * 250.
 */
const people = ['+4940100', '+4940117', '+4940123'].map(pitchOf);
let concierge: PlayedLeg;
let initial: PlayedLeg;
let target: PlayedLeg;
let call: Call;
let news: TransferNews[];

/** What each of the three hears at the moment, as the nearest 10 Hz. */
function listen() {
  // Longer than the half second that a `SoundMeter` keeps, so nothing from before the last change
  // is measured.
  vi.advanceTimersByTime(800);
  return [concierge, initial, target].map((leg) =>
    leg.hasEnded ? 'gone' : Math.round(leg.hears.hz / 10) * 10,
  );
}

beforeEach(() => {
  vi.useFakeTimers();
  concierge = new PlayedLeg('+4940100', {});
  initial = new PlayedLeg('+4940117', {});
  target = new PlayedLeg('+4940123', {});
  news = [];
  call = new Call(concierge, initial, switchboard, { onTransferNews: (_, item) => news.push(item) });
  initial.answer();
});
afterEach(() => {
  call.hangUp();
  vi.useRealTimers();
});

test('a held party hears music, and the one who holds hears nothing', () => {
  const [own, other] = people;
  expect(listen().slice(0, 2)).toEqual([other, own]);
  call.setHold(concierge, true);
  expect(listen().slice(0, 2)).toEqual([0, HOLD_MUSIC_HZ]);
  call.setHold(concierge, false);
  expect(listen().slice(0, 2)).toEqual([other, own]);
});

test('the concierge talks to the target, to the first party or to both', () => {
  const [own, first, second] = people;
  call.startTransfer(concierge, target);
  expect(listen()).toEqual([RINGBACK_HZ, HOLD_MUSIC_HZ, 0]);
  target.answer();
  expect(listen()).toEqual([second, HOLD_MUSIC_HZ, own]);
  call.setActiveLines(['INITIAL']);
  expect(listen()).toEqual([first, own, HOLD_MUSIC_HZ]);
  call.setActiveLines(['INITIAL', 'TARGET']);
  const voices = listen();
  // Whoever hears two voices at once is measured by the stronger one, so either of the others will
  // do, but not the listener's own.
  for (const [index, voice] of voices.entries()) {
    expect(people.filter((_, other) => other !== index)).toContain(voice);
  }
});

const answered = () => target.answer();
const stillRinging = () => {};
const finished = (isCompleted: boolean, ...connected: string[]) => ({
  type: 'finished',
  isCompleted,
  connected,
});

// Numbers in the fourth column are indexes into `people`, not frequencies: `['gone', 2, 1]` means
// that the first party and the target hear each other. The same pair can remain with different
// news, as when the first party hangs up or is dropped by `abortTransfer('INITIAL')`: only the
// former counts as completed.
test.each<[string, () => void, () => void, (number | string)[], object]>([
  [
    'the concierge hangs up',
    answered,
    () => concierge.hangUp(),
    ['gone', 2, 1],
    finished(true, 'INITIAL', 'TARGET'),
  ],
  [
    'the first party hangs up',
    answered,
    () => initial.hangUp(),
    [2, 'gone', 0],
    finished(true, 'TARGET', 'CONCIERGE'),
  ],
  [
    'the target hangs up',
    answered,
    () => target.hangUp(),
    [1, 0, 'gone'],
    finished(false, 'INITIAL', 'CONCIERGE'),
  ],
  [
    'the concierge aborts',
    answered,
    () => call.abortTransfer(),
    [1, 0, 'gone'],
    finished(false, 'INITIAL', 'CONCIERGE'),
  ],
  [
    'the concierge aborts and goes on with the target',
    answered,
    () => call.abortTransfer('INITIAL'),
    [2, 'gone', 0],
    finished(false, 'TARGET', 'CONCIERGE'),
  ],
  [
    'the target is busy',
    stillRinging,
    () => target.hangUp('busy'),
    [1, 0, 'gone'],
    { type: 'failed', cause: 'busy' },
  ],
  [
    'the target answers after the concierge has left',
    () => concierge.hangUp(),
    () => target.answer(),
    ['gone', 2, 1],
    finished(true, 'INITIAL', 'TARGET'),
  ],
])('%s: the other two talk', (_, before, end, partners, lastNews) => {
  call.startTransfer(concierge, target);
  before();
  end();
  expect(listen()).toEqual(partners.map((who) => (typeof who === 'number' ? people[who] : who)));
  expect(news.at(-1)).toEqual(lastNews);
});

test('nobody is left in a call alone', () => {
  call.startTransfer(concierge, target);
  concierge.hangUp();
  target.hangUp('noAnswer');
  // With the concierge gone and the target not answering, the first party has nobody left to be
  // connected to.
  expect(initial.hasEnded).toBe(true);
});
