/*
 * Tests the order and the limit of `groupSmallTalk` with two calls whose items get their flags
 * from their ids.
 */
import { expect, it } from 'vitest';
import { type InboxEvent, Timestamp } from '@/renderer/data';
import { groupSmallTalk } from './smallTalkEntries';

function call(startedAtMs: number, ...ids: string[]) {
  // "pinned old" and "pinned new" are pinned by their prefix.
  const items = ids.map((id) => ({ id, pinned: id.startsWith('pinned'), dismissed: id === 'dismissed' }));
  const event = {
    call: { startedAt: Timestamp.fromMillis(startedAtMs) },
    documentation: { smallTalk: { items } },
  };
  return { channelId: 'sales', inboxEvent: event as InboxEvent };
}

it('keeps every pinned starter, and of the open ones those of the newest calls', () => {
  const { pinned, open } = groupSmallTalk(
    [call(1000, 'a', 'b', 'pinned old'), call(2000, 'dismissed', 'c', 'pinned new')],
    2,
  );
  // The open ones are "c" from 2000, then "a" and "b" from 1000, so a limit of 2 cuts off "b".
  // "dismissed" takes up no place.
  expect([pinned, open].map((group) => group.map(({ smallTalkItem }) => smallTalkItem.id))).toEqual([
    ['pinned new', 'pinned old'],
    ['c', 'a'],
  ]);
});
