import { startTransition, useCallback, useDeferredValue, useEffect, useMemo, useState } from 'react';
import { INBOX_EVENTS_LIMIT, type InboxEvent } from '@/renderer/data';
import {
  selectRetentionCutoff,
  subscribeToInboxEventForNumbers,
  useAppSelector,
  useCurrentUser,
} from '@/renderer/store';
import { groupThreadItemsByDay, mergeThreadEvents } from './threadItems';

const THREAD_PAGE_SIZE = 20;
const FIRST_PAINT_COUNT = 4;
const NO_EVENTS: InboxEvent[] = [];
const LOOK_AHEAD = '0px 0px 1200px 0px';

/**
 * A thread's rows, a page at a time. The inbox list knows only the channel's newest events, and under its filter only
 * the open ones: from the moment that all of them are shown, the thread listens for the rest itself.
 */
export function useThreadItems(channelId: string, givenEvents: InboxEvent[], phoneNumbers: string[]) {
  const { masterSipId: accountId } = useCurrentUser();
  const cutoffMs = useAppSelector(selectRetentionCutoff);
  const [extraEvents, setExtraEvents] = useState<InboxEvent[]>();
  const events = useMemo(
    () => mergeThreadEvents(givenEvents, extraEvents ?? NO_EVENTS),
    [givenEvents, extraEvents],
  );
  const items = useMemo(() => groupThreadItemsByDay(events), [events]);
  const { visibleItems, hasMore, loadMoreRef } = useIncrementalList(items);

  const [hasReachedEnd, setHasReachedEnd] = useState(false);
  if (!hasMore && !hasReachedEnd) setHasReachedEnd(true);
  const numbersKey = phoneNumbers.join('\n');
  useEffect(() => {
    if (!hasReachedEnd || !numbersKey) return;
    const onEvents = (extra: InboxEvent[]) => startTransition(() => setExtraEvents(extra));
    return subscribeToInboxEventForNumbers(
      accountId,
      channelId,
      numbersKey.split('\n'),
      onEvents,
      INBOX_EVENTS_LIMIT,
      cutoffMs,
    );
  }, [hasReachedEnd, accountId, channelId, numbersKey, cutoffMs]);

  const isComplete = extraEvents !== undefined || !numbersKey;
  return { events, isComplete, visibleItems, hasMore, loadMoreRef };
}

/** Shows another page whenever the element of `loadMoreRef` comes near the visible part of its scroll area. */
function useIncrementalList<Item>(items: Item[]) {
  const [wantedCount, setWantedCount] = useState(THREAD_PAGE_SIZE);
  // A whole page at once would hold up the click that opened the thread.
  const visibleCount = useDeferredValue(wantedCount, FIRST_PAINT_COUNT);
  const loadMoreRef = useCallback(
    (sentinel: HTMLDivElement) => {
      if (visibleCount < wantedCount) return;
      const observer = new IntersectionObserver(
        (entries) => {
          if (entries.at(-1)?.isIntersecting) setWantedCount(wantedCount + THREAD_PAGE_SIZE);
        },
        { root: sentinel.parentElement, rootMargin: LOOK_AHEAD },
      );
      observer.observe(sentinel);
      return () => observer.disconnect();
    },
    [visibleCount, wantedCount],
  );
  return { visibleItems: items.slice(0, visibleCount), hasMore: visibleCount < items.length, loadMoreRef };
}
