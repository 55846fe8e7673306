import { type QueryClient, queryOptions } from '@tanstack/react-query';
import { ANALYTICS_METRICS, fetchChannelAnalyticsToday } from '@/renderer/core/api/channelsApi';
import type { CallEventsAnalyticsToday, WaitingCalls } from '@/renderer/data';

const REQUEST_LIMIT_MS = 10_000;

/** Today's figures of a contact center: fetched, then kept current by pushed events. */
export const channelAnalyticsQuery = (channelId: string) =>
  queryOptions({
    queryKey: [`channel-analytics-${channelId}`],
    queryFn: () => fetchChannelAnalyticsToday(channelId, AbortSignal.timeout(REQUEST_LIMIT_MS)),
  });

/** Events bring no targets, so one that comes before the first answer is dropped. */
export function mergeCallEventsAnalyticsToday(
  queryClient: QueryClient,
  event: CallEventsAnalyticsToday,
): void {
  queryClient.setQueryData(channelAnalyticsQuery(event.channelId).queryKey, (known) => {
    if (!known) return undefined;
    const merged = { ...known };
    for (const name of ANALYTICS_METRICS) merged[name] = { target: null, ...known[name], value: event[name] };
    return merged;
  });
}

export function mergeWaitingCalls(queryClient: QueryClient, { channelId, waitingCalls }: WaitingCalls): void {
  queryClient.setQueryData(
    channelAnalyticsQuery(channelId).queryKey,
    (known) => known && { ...known, waitingCalls },
  );
}
