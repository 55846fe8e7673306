import { type QueryClient, queryOptions } from '@tanstack/react-query';
import {
  ANALYTICS_METRICS,
  type ChannelAnalyticsToday,
  fetchChannelAnalyticsToday,
} from '@/renderer/core/api/channelsApi';
import type { CallEventsAnalyticsToday, WaitingCalls } from '@/renderer/data';

const REQUEST_LIMIT_MS = 10_000;

type Update = (figures: ChannelAnalyticsToday) => ChannelAnalyticsToday;

/** Per channel, the events that have come while an answer is on its way, which may be older than they are. */
const updatesMeanwhile = new Map<string, Update[]>();

/** Today's figures of a contact center: fetched, then kept current by pushed events. */
export const channelAnalyticsQuery = (channelId: string) =>
  queryOptions({
    queryKey: [`channel-analytics-${channelId}`],
    // At midnight another today begins.
    refetchInterval: () => new Date().setHours(24, 0, 0, 0) - Date.now(),
    async queryFn() {
      const updates: Update[] = [];
      updatesMeanwhile.set(channelId, updates);
      const figures = await fetchChannelAnalyticsToday(channelId, AbortSignal.timeout(REQUEST_LIMIT_MS));
      return updates.reduce((known, update) => update(known), figures);
    },
  });

function updateFigures(queryClient: QueryClient, channelId: string, update: Update): void {
  const { queryKey } = channelAnalyticsQuery(channelId);
  // Without its figures an event would show nowhere. The service can be reached again, or it wouldn't have come.
  if (queryClient.getQueryState(queryKey)?.status === 'error') void queryClient.refetchQueries({ queryKey });
  if (queryClient.isFetching({ queryKey })) updatesMeanwhile.get(channelId)?.push(update);
  queryClient.setQueryData(queryKey, (known) => known && update(known));
}

/** Events bring no targets: these stay as they were fetched. */
export const mergeCallEventsAnalyticsToday = (queryClient: QueryClient, event: CallEventsAnalyticsToday) =>
  updateFigures(queryClient, event.channelId, (known) => {
    const merged = { ...known };
    for (const name of ANALYTICS_METRICS) merged[name] = { target: null, ...known[name], value: event[name] };
    return merged;
  });

export const mergeWaitingCalls = (queryClient: QueryClient, { channelId, waitingCalls }: WaitingCalls) =>
  updateFigures(queryClient, channelId, (known) => ({ ...known, waitingCalls }));
