/*
 * Shows the conversation starters from a contact's calls as a section of the contact's details, or
 * nothing while there are none. The numbers are turned into one live subscription per channel of
 * the user. Their answers are gathered by channel in state and joined into one list of events,
 * which `SmallTalkList` sorts and draws.
 */
import { useEffect, useState } from 'react';
import { k, t } from '@/i18n';
import { isAnonymousNumber } from '@/renderer/core/numbers/phoneNumbers';
import type { InboxEvent } from '@/renderer/data';
import {
  selectRetentionCutoff,
  subscribeToInboxEventForNumbers,
  useAppSelector,
  useCurrentUser,
  useExperimentalFlags,
} from '@/renderer/store';
import { AiBadge, type EmbeddedViewProps, SlideOverSection } from '@/renderer/ui';
import { SmallTalkList } from './SmallTalkList';
import { type ChannelInboxEvent, getSmallTalkEntries } from './smallTalkEntries';

/**
 * Counts only the open starters; pinned ones are shown in addition.
 */
const CONTACT_SMALL_TALK_OPEN_LIMIT = 3;
const EVENTS_PER_CHANNEL = 100;

export function ContactSmallTalk({ numbers, contactId }: EmbeddedViewProps['contactSmallTalk']) {
  const { hasCallSmallTalk } = useExperimentalFlags();
  // A hook can't be skipped, so without the flag it runs with no numbers.
  const events = useEventsOfNumbers(hasCallSmallTalk ? numbers : []);
  if (!events.some((event) => getSmallTalkEntries(event).length > 0)) return null;
  return (
    <SlideOverSection icon={<AiBadge />} headline={t(k.callSmallTalkList_activeCall_header)}>
      <SmallTalkList
        events={events}
        limitUnpinnedItems={CONTACT_SMALL_TALK_OPEN_LIMIT}
        contactId={contactId}
      />
    </SlideOverSection>
  );
}

/** The calls with these numbers in all of the user's channels, live. Anonymous callers aren't one person. */
function useEventsOfNumbers(numbers: readonly string[]): ChannelInboxEvent[] {
  const { masterSipId } = useCurrentUser();
  const cutoffMs = useAppSelector(selectRetentionCutoff);
  // As texts, so that a new list with the same entries starts no new listeners.
  const channelIdsText = useAppSelector(({ account }) =>
    JSON.stringify(account.channels.map(({ id }) => id)),
  );
  const numbersText = JSON.stringify(numbers.filter((number) => number && !isAnonymousNumber(number)));
  // Keyed by channel id, as each channel answers on its own and replaces only its own events.
  const [eventsByChannel, setEventsByChannel] = useState<Record<string, InboxEvent[]>>({});

  useEffect(() => {
    const stops = parseList(channelIdsText).map((channelId) =>
      subscribeToInboxEventForNumbers(
        masterSipId,
        channelId,
        parseList(numbersText),
        (events) => setEventsByChannel((others) => ({ ...others, [channelId]: events })),
        EVENTS_PER_CHANNEL,
        cutoffMs,
      ),
    );
    // Changed numbers, channels or cutoff start over from nothing. Otherwise the events of the
    // former numbers would stay until each channel had answered again.
    return () => {
      for (const stop of stops) stop();
      setEventsByChannel({});
    };
  }, [masterSipId, channelIdsText, numbersText, cutoffMs]);

  // Each event gets its channel's id, which is needed later to write to it. Channels that haven't
  // answered yet add nothing.
  return parseList(channelIdsText).flatMap(
    (channelId) => eventsByChannel[channelId]?.map((inboxEvent) => ({ inboxEvent, channelId })) ?? [],
  );
}

const parseList = (text: string): string[] => JSON.parse(text);
