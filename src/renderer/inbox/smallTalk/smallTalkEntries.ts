/*
 * Turns calls into single conversation starters, each still tied to its event and channel, and
 * groups them for display.
 */
import type { InboxEvent, InboxEventDocumentation } from '@/renderer/data';

export type ChannelInboxEvent = { inboxEvent: InboxEvent; channelId: string };
export type SmallTalkEntry = ChannelInboxEvent & {
  smallTalkItem: NonNullable<NonNullable<InboxEventDocumentation['smallTalk']>['items']>[number];
};

export const getSmallTalkEntries = (event: ChannelInboxEvent): SmallTalkEntry[] =>
  event.inboxEvent.documentation?.smallTalk?.items?.map((smallTalkItem) => ({ ...event, smallTalkItem })) ??
  [];

/** Pinned and open conversation starters, each with the newest call first. Only the open ones are limited. */
export function groupSmallTalk(events: readonly ChannelInboxEvent[], limitUnpinnedItems?: number) {
  // `flatMap` makes a new array, so sorting leaves `events` as it was. Starters of the same call
  // keep their order.
  const entries = events
    .flatMap(getSmallTalkEntries)
    .sort((a, b) => b.inboxEvent.call.startedAt.toMillis() - a.inboxEvent.call.startedAt.toMillis());
  const open = entries.filter(({ smallTalkItem }) => !smallTalkItem.pinned && !smallTalkItem.dismissed);
  // A pinned starter stays even if it is dismissed. A limit of 0 counts as none.
  return {
    pinned: entries.filter(({ smallTalkItem }) => smallTalkItem.pinned),
    open: limitUnpinnedItems ? open.slice(0, limitUnpinnedItems) : open,
  };
}
