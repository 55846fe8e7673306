/*
 * Pins down the rules of three modules: when the call rating is asked for, what push status a
 * summary shows, and how found records are ordered. The rating tests go through localStorage,
 * where one answer influences the next; the other two work on plain values.
 */
import { sha1 } from 'js-sha1';
import { beforeEach, describe, expect, test } from 'vitest';
import type { IntegrationEntity } from '@/renderer/core/crm/entities';
import { searchAssociations } from './associations/searchAssociations';
import { getCrmPushStatus } from './documents/getCrmPushStatus';
import { shouldShowCallRating } from './review/shouldShowCallRating';

describe('the call rating', () => {
  // Each row must start without a remembered rating, or the answers would depend on the rows
  // before it.
  beforeEach(() => localStorage.clear());
  // 2 March 2025 is a Sunday.
  const ask = ([day, hour]: number[]) => shouldShowCallRating(new Date(2025, 2, day, hour));

  // Each time is a day of March 2025 and an hour. In the second row the 4th at 20:00 is refused
  // although 30 hours have passed, and the 5th at 13:00 is accepted. In the third, four ratings
  // are used up by Thursday the 6th, Saturday the 8th is refused and Sunday the 9th opens a new
  // week.
  test.each([
    {
      name: 'waits a day',
      times: [
        [3, 9],
        [3, 15],
        [4, 10],
      ],
      answers: [true, false, true],
    },
    {
      name: 'changes the part of the day',
      times: [
        [3, 14],
        [4, 20],
        [5, 13],
      ],
      answers: [true, false, true],
    },
    {
      name: 'comes four times a week at most',
      times: [
        [2, 9],
        [3, 11],
        [4, 15],
        [6, 9],
        [8, 15],
        [9, 15],
      ],
      answers: [true, true, true, true, false, true],
    },
  ])('$name', ({ times, answers }) => {
    // The order of the times matters, because each call sees what the earlier ones have stored.
    expect(times.map(ask)).toEqual(answers);
  });

  // Covers a stored null, broken JSON and a count of the wrong type. The second request at the
  // same hour must be refused, which shows that the unusable text has been replaced by a working
  // state.
  test.each(['null', '{', '{"weeklyCount":"many"}'])('starts afresh from the stored text %s', (text) => {
    localStorage.setItem('call-rating-state', text);
    expect([ask([3, 9]), ask([3, 9])]).toEqual([true, false]);
  });
});

test.each([
  { name: 'not included', included: false, states: ['SUCCESSFUL'], synced: true, shows: 'nothing' },
  { name: 'on its way', included: true, states: ['SUCCESSFUL', 'PENDING'], synced: false, shows: 'pushing' },
  {
    name: 'synced while a record is pending',
    included: true,
    states: ['PENDING'],
    synced: true,
    shows: 'pushed',
  },
  {
    name: 'refused by one record',
    included: true,
    states: ['SUCCESSFUL', 'FAILED'],
    synced: true,
    shows: 'nothing',
  },
  { name: 'without a record', included: true, states: [], synced: true, shows: 'nothing' },
] as const)('a summary that is $name shows $shows', ({ included, states, synced, shows }) => {
  // A synced summary carries the hash of exactly this content; null stands for one that was never
  // synced.
  const summary = { content: '<p>Slate</p>', included, lastSyncedHash: synced ? sha1('<p>Slate</p>') : null };
  const logged = states.map((state) => ({ logId: 'log', state }) as IntegrationEntity);
  // A row that shows nothing expects both flags to be false.
  expect(getCrmPushStatus(summary, [], logged)).toMatchObject({
    isLoading: shows === 'pushing',
    isSuccessful: shows === 'pushed',
  });
});

test('records are found as typed, contacts first and open deals before closed ones', () => {
  const record = (type: IntegrationEntity['type'], label: string, isOpen?: boolean) => ({
    id: label,
    source: 'ZOHO',
    type,
    label,
    additionalProperties: { isOpen },
  });
  // Listed in exactly the reverse of the expected order, so the test can't pass without sorting.
  const records = [
    record('deals', 'Müller-Bau, old', false),
    record('deals', 'Müller-Bau, new', true),
    record('companies', 'Müller-Bau GmbH'),
    record('contacts', 'Jo Müller'),
  ];
  const find = (text: string) =>
    searchAssociations(records, text).flatMap(({ items }) => items.map(({ document }) => document.label));
  expect(find('')).toEqual(['Jo Müller', 'Müller-Bau GmbH', 'Müller-Bau, new', 'Müller-Bau, old']);
  expect(find('müller-bau g')).toEqual(['Müller-Bau GmbH']);
});
