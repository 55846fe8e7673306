/*
 * Tests the way from database events to the rows on the page, with the real InboxLoad,
 * ContactLookup and row assembler between a faked database and a faked CRM. Each test delivers
 * events through a listener, answers or fails the recorded lookups by their index, and moves a
 * fake clock to pass the waits. The last test checks TtlCache by itself.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { DAY_MS } from '@/renderer/core/formats';
import type { InboxEvent } from '@/renderer/data';
import { ContactLookup } from './ContactLookup';
import { createRowAssembler } from './createRowAssembler';
import { InboxLoad } from './InboxLoad';
import { createInboxEvent } from './inboxFixtures';
import type { GroupedInboxEvent } from './inboxWorkerMessages';
import { TtlCache } from './TtlCache';

const OFFICE = '+493023125001';
const MOBILE = '+491713920001';
/**
 * The same number as '089 99998701' in region DE, which the first test relies on.
 */
const STRANGER = '+498999998701';

const from = (id: string, remotePhoneNumber: string, unresolved = false) =>
  createInboxEvent(id, { call: { remotePhoneNumber }, unresolved });
/**
 * Moves the clock by nothing, but fires timers that are already due and lets promises run on. The
 * load's zero wait needs this before it posts.
 */
const settle = () => vi.advanceTimersByTimeAsync(0);

/** A load between a database and a CRM that do as they are told, and the lists that the page makes of it. */
function startLoad() {
  const lookups: { numbers: string[]; answers: (map?: Record<string, string>) => void; fails: () => void }[] =
    [];
  const listeners: { delivers: (events: InboxEvent[]) => void; fails: (error: unknown) => void }[] = [];
  const lists: GroupedInboxEvent[][] = [];
  const assembler = createRowAssembler();
  const contacts = new ContactLookup(
    (numbers) =>
      new Promise((resolve, fails) => lookups.push({ numbers, answers: (map = {}) => resolve(map), fails })),
  );
  const request = {
    accountId: '1',
    channelId: 'c',
    locale: 'en-GB',
    phoneNumberRegion: 'DE',
    selectedTab: 'all',
  } as const;
  const load = new InboxLoad(1, request, {
    contacts,
    subscribe: (_request, { onEvents: delivers, onError: fails }) => {
      listeners.push({ delivers, fails });
      return () => {};
    },
    post(answer) {
      // Copies as the way from a worker would: timestamps lose their class and events their
      // identity. Objects that stay the same between two lists are therefore the assembler's
      // doing.
      const copy = structuredClone(answer);
      if (copy.type === 'EVENTS') assembler.addEvents(copy.events);
      if (copy.type === 'ROWS') lists.push(assembler.assemble(copy.rows));
    },
  });
  // Takes the newest listener, since a restart adds another one.
  const deliver = (...events: InboxEvent[]) => listeners.at(-1)!.delivers(events);
  // Writes each row of the latest list as its joined event ids, so 'ad' is one row with the calls
  // a and d.
  const groups = () => lists.at(-1)?.map(({ groupedCalls }) => groupedCalls.map(({ id }) => id).join(''));
  return { load, contacts, lookups, listeners, lists, deliver, groups };
}

beforeEach(() => {
  // Must come before the load is created, whose waits and times all depend on the clock.
  vi.useFakeTimers();
  vi.spyOn(console, 'error').mockImplementation(() => {});
});
afterEach(() => void vi.useRealTimers());

test('groups by contact, else by number, and keeps anonymous calls apart', async () => {
  const { deliver, lookups, lists, groups } = startLoad();
  deliver(
    from('a', OFFICE),
    from('b', 'anonymous'),
    from('c', STRANGER),
    from('d', MOBILE, true),
    from('e', 'anonymous'),
    from('f', '089 99998701'),
  );
  // The CRM may write a number its own way: '030 23125001' has to be matched with OFFICE. The
  // contact given for 'anonymous' must have no effect.
  lookups[0]!.answers({ '030 23125001': 'CRM_1', [MOBILE]: 'CRM_1', anonymous: 'CRM_2' });
  await settle();
  expect(groups()).toEqual(['ad', 'b', 'cf', 'e']);
  expect(lists[0]).toMatchObject([
    { id: 'a', contactId: 'CRM_1', unresolved: false, unresolvedCalls: 1, localizedNumber: '030 23125001' },
    { contactId: null, localizedNumber: 'Suppressed' },
    { contactId: null, e164Number: STRANGER },
    { contactId: null },
  ]);
  // Works only if the assembler has made a real Timestamp of the plain record again.
  expect(lists[0]![0]!.call.startedAt.toMillis()).toBe(1_750_000_000_000);
});

test('a changed event costs no lookup and leaves the other rows as they are', async () => {
  const { deliver, lookups, lists } = startLoad();
  const unchanged = from('b', STRANGER);
  deliver(from('a', OFFICE, true), unchanged);
  lookups[0]!.answers();
  await settle();
  deliver(from('a', OFFICE, false), unchanged);
  await settle();
  expect(lookups).toHaveLength(1);
  expect(lists.map(([first]) => first!.unresolvedCalls)).toEqual([1, 0]);
  // Compares identity, not content: the untouched row has to be the very same object.
  expect(lists[1]![1]).toBe(lists[0]![1]);
});

test('asks for 100 numbers at a time, and later again only for those whose request failed', async () => {
  const { deliver, lookups, groups } = startLoad();
  deliver(...Array.from({ length: 250 }, (_, index) => from(`${index}`, `+4930231${10_000 + index}`)));
  expect(lookups.map(({ numbers }) => numbers.length)).toEqual([100, 100, 50]);
  lookups[0]!.answers();
  lookups[1]!.fails();
  lookups[2]!.answers();
  await settle();
  // One failed request doesn't hold back the rows; its numbers stand for themselves meanwhile.
  expect(groups()).toHaveLength(250);
  await vi.advanceTimersByTimeAsync(10_000);
  // The other 150 numbers aren't asked for again, because "no contact" is remembered as an answer
  // too.
  expect(lookups.slice(3).map(({ numbers }) => numbers)).toEqual([lookups[1]!.numbers]);
  lookups[3]!.answers();
  await vi.runAllTimersAsync();
  expect(lookups).toHaveLength(4);
});

test('a late lookup brings back neither an older snapshot nor a stopped load', async () => {
  const { load, deliver, lookups, lists, groups } = startLoad();
  deliver(from('a', OFFICE));
  deliver(from('b', MOBILE));
  lookups[1]!.answers();
  await settle();
  // Answers the first delivery's lookup after the second has posted; its run is no longer the
  // latest, so nothing may follow.
  lookups[0]!.answers();
  await settle();
  expect(groups()).toEqual(['b']);
  deliver(from('c', STRANGER));
  load.stop();
  lookups[2]!.answers();
  await vi.runAllTimersAsync();
  expect(lists).toHaveLength(1);
});

test('shows the calls by number while the CRM is slow', async () => {
  const { deliver, lookups, groups } = startLoad();
  deliver(from('a', OFFICE), from('b', MOBILE));
  // Exactly the lookup patience, so the rows come without an answer.
  await vi.advanceTimersByTimeAsync(2000);
  expect(groups()).toEqual(['a', 'b']);
  lookups[0]!.answers({ [OFFICE]: 'CRM_1', [MOBILE]: 'CRM_1' });
  await settle();
  expect(groups()).toEqual(['ab']);
});

test('a busy channel shows its calls too while the CRM is slow', async () => {
  const { deliver, groups } = startLoad();
  for (const id of ['a', 'b', 'c', 'd']) {
    deliver(from(id, STRANGER));
    await vi.advanceTimersByTimeAsync(900);
  }
  // The patience counts from the oldest untold change, not from each delivery. Events come at 0,
  // 900, 1800 and 2700 ms; the third has 200 ms left and is posted at 2000. The fourth starts a
  // new wait that would end at 4700, after the test.
  expect(groups()).toEqual(['c']);
});

test('forgets an answer that was on its way when the contacts changed', async () => {
  const { load, contacts, deliver, lookups } = startLoad();
  deliver(from('a', OFFICE));
  // The request left under the old reset count, so its answer is stored as outdated and regrouping
  // asks again.
  contacts.reset();
  lookups[0]!.answers();
  await settle();
  load.regroup();
  expect(lookups).toHaveLength(2);
});

test('keeps the contacts that it knew until the CRM has answered after a change', async () => {
  const { load, contacts, deliver, lookups, groups } = startLoad();
  deliver(from('a', OFFICE), from('b', MOBILE));
  lookups[0]!.answers({ [OFFICE]: 'CRM_1', [MOBILE]: 'CRM_1' });
  await settle();
  contacts.reset();
  load.regroup();
  await vi.advanceTimersByTimeAsync(2000);
  expect(groups()).toEqual(['ab']);
  // A failure stores nothing, so the old contacts stay until the retry ten seconds later is
  // answered.
  lookups[1]!.fails();
  await vi.advanceTimersByTimeAsync(10_000);
  expect(groups()).toEqual(['ab']);
  lookups[2]!.answers();
  await vi.runAllTimersAsync();
  expect(groups()).toEqual(['a', 'b']);
});

test('listens again after growing waits, until it is stopped', async () => {
  const { load, listeners } = startLoad();
  const waitsMs: number[] = [];
  for (let failure = 0; failure < 7; failure++) {
    const failedAt = Date.now();
    listeners[failure]!.fails(new Error('unavailable'));
    await vi.advanceTimersToNextTimerAsync();
    waitsMs.push(Date.now() - failedAt);
  }
  // The wait doubles from one second and is capped at thirty.
  expect(waitsMs).toEqual([1000, 2000, 4000, 8000, 16_000, 30_000, 30_000]);
  // Stopping during a wait must cancel the restart: the first listener and seven restarts make
  // eight.
  listeners[7]!.fails(new Error('unavailable'));
  load.stop();
  await vi.runAllTimersAsync();
  expect(listeners).toHaveLength(8);
});

test('the cache keeps an entry to its last millisecond, and when full drops the one set longest ago', () => {
  const cache = new TtlCache<number>({ ttlMs: DAY_MS, maxItems: 2 });
  // Setting 'a' again moves it behind 'b', so 'c' pushes out 'b'.
  for (const key of ['a', 'b', 'a', 'c']) cache.set(key, 1);
  vi.advanceTimersByTime(DAY_MS);
  expect(['a', 'b', 'c'].map((key) => cache.get(key))).toEqual([1, undefined, 1]);
  vi.advanceTimersByTime(1);
  expect(cache.get('a')).toBeUndefined();
});
