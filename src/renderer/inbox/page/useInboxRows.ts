import { startTransition, useLayoutEffect, useState } from 'react';
import { useContactsChangeDetector } from '@/renderer/contacts/useContactsChangeDetector';
import {
  type InboxViewState,
  inboxWorkerClient,
  selectRetentionCutoff,
  useAppSelector,
  useCurrentUser,
} from '@/renderer/store';
import { useDebouncedEffect, useNow } from '@/renderer/ui';
import type { GroupedInboxEvent } from '@/renderer/workers/inbox/inboxWorkerMessages';

/** Placeholders that came or went faster than this would only flicker. */
const PLACEHOLDER_DELAY_MS = 240;

const NO_ROWS: GroupedInboxEvent[] = [];

/** The worker's list of a channel, live. Until `isCurrent`, the rows that it has are those of the filter before. */
export function useInboxRows(channelId: string, filter: InboxViewState) {
  const user = useCurrentUser();
  const accountId = user.masterSipId;
  const locale = user.getLocale();
  const phoneNumberRegion = user.getPhoneNumberRegion();
  const cutoffTimestamp = useAppSelector(selectRetentionCutoff);
  const [answeredFilter, setAnsweredFilter] = useState<InboxViewState>();
  const [list, setList] = useState<{ rows: GroupedInboxEvent[]; filter: InboxViewState }>();

  // A layout effect, so that the worker asks while the page is still being laid out and painted.
  useLayoutEffect(() => {
    // The placeholders' time runs while the list is read, grouped and drawn.
    const onReceived = () => setAnsweredFilter((answered) => answered ?? filter);
    function onRows(rows: GroupedInboxEvent[]) {
      setAnsweredFilter(filter);
      startTransition(() => setList({ rows, filter }));
    }
    inboxWorkerClient.on('inbox-received', onReceived);
    inboxWorkerClient.on('grouped-inbox-events', onRows);
    inboxWorkerClient.loadGroupedEvents({
      accountId,
      channelId,
      locale,
      phoneNumberRegion,
      selectedTab: filter,
      cutoffTimestamp,
    });
    return () => {
      inboxWorkerClient.off('inbox-received', onReceived);
      inboxWorkerClient.off('grouped-inbox-events', onRows);
      inboxWorkerClient.clearSubscription();
    };
  }, [accountId, channelId, locale, phoneNumberRegion, filter, cutoffTimestamp]);

  // At midnight "Today" becomes "Yesterday".
  const today = useNow().now.getDate();
  useContactsChangeDetector(() => inboxWorkerClient.update(), [today]);

  const isWaiting = answeredFilter !== filter;
  const [hasPlaceholders, setHasPlaceholders] = useState(true);
  useDebouncedEffect(() => setHasPlaceholders(isWaiting), [isWaiting], PLACEHOLDER_DELAY_MS);

  return {
    rows: list?.rows ?? NO_ROWS,
    hasRows: !!list,
    isCurrent: list?.filter === filter,
    isLoading: hasPlaceholders || !list,
  };
}
