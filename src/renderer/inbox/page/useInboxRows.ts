import { useQueryClient } from '@tanstack/react-query';
import { startTransition, useDeferredValue, useEffect, useEffectEvent, useState } from 'react';
import { contactQuery } from '@/renderer/contacts/useContactById';
import { useContactsChangeDetector } from '@/renderer/contacts/useContactsChangeDetector';
import {
  type InboxViewState,
  inboxWorkerClient,
  selectRetentionCutoff,
  useAppSelector,
  useCurrentUser,
} from '@/renderer/store';
import { useDebouncedState, useNow } from '@/renderer/ui';
import type { GroupedInboxEvent } from '@/renderer/workers/inbox/inboxWorkerMessages';

/** Placeholders that came or went faster than this would only flicker. */
const PLACEHOLDER_DELAY_MS = 240;
/** About a screenful. */
const PREFETCHED_ROWS = 12;

const NO_ROWS: GroupedInboxEvent[] = [];

/** The worker's list of a channel, live. Until `isCurrent`, the rows are none or those of the filter before. */
export function useInboxRows(channelId: string, filter: InboxViewState) {
  const user = useCurrentUser();
  const accountId = user.masterSipId;
  const locale = user.getLocale();
  const phoneNumberRegion = user.getPhoneNumberRegion();
  const cutoffTimestamp = useAppSelector(selectRetentionCutoff);
  const integrations = useAppSelector((state) => state.integrations.supportedIntegrations);
  const queryClient = useQueryClient();
  const [list, setList] = useState<{ rows: GroupedInboxEvent[]; filter: InboxViewState }>();
  const isCurrent = list?.filter === filter;

  const receive = useEffectEvent((rows: GroupedInboxEvent[]) => {
    // The names of the first rows then come while the placeholders still show.
    for (const { contactId } of isCurrent ? [] : rows.slice(0, PREFETCHED_ROWS)) {
      const query = contactQuery(integrations, contactId);
      if (query.enabled) void queryClient.prefetchQuery(query);
    }
    startTransition(() => setList({ rows, filter }));
  });
  useEffect(() => {
    const onRows = (rows: GroupedInboxEvent[]) => receive(rows);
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
      inboxWorkerClient.off('grouped-inbox-events', onRows);
      inboxWorkerClient.clearSubscription();
    };
  }, [accountId, channelId, locale, phoneNumberRegion, filter, cutoffTimestamp]);

  // At midnight "Today" becomes "Yesterday".
  const today = useNow().now.getDate();
  useContactsChangeDetector(() => inboxWorkerClient.update(), [today]);

  const [isLoading, setIsLoading] = useDebouncedState(true, PLACEHOLDER_DELAY_MS);
  useEffect(() => setIsLoading(!isCurrent), [isCurrent, setIsLoading]);

  // Deferred, list and thread are first drawn in slices.
  return { rows: list?.rows ?? NO_ROWS, isCurrent, isLoading: useDeferredValue(isLoading) };
}
