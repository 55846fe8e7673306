/*
 * Runs one push client for the user's channels and passes its events to the merge functions, which
 * write them into the query cache. The first effect loads the client, wires its handlers and puts
 * it into state; the second then subscribes or disconnects it as the network and the channels
 * change.
 */
import { useQueryClient } from '@tanstack/react-query';
import { useEffect, useState } from 'react';
import { shallowEqual } from 'react-redux';
import { wsLogger } from '@/renderer/core/logging';
import { useAccountFeatureFlags, useAppSelector } from '@/renderer/store';
import { useNetworkStatus } from '@/renderer/ui';
import type { ChannelLiveStatsClient } from './ChannelLiveStatsClient';
import { channelAnalyticsQuery, mergeCallEventsAnalyticsToday, mergeWaitingCalls } from './channelAnalytics';

/** Writes what the zel PBX pushes about the user's channels into their cached figures. */
export function useChannelLiveStats(): void {
  const queryClient = useQueryClient();
  const { hasZelPbx } = useAccountFeatureFlags();
  const { isNetworkOnline } = useNetworkStatus();
  // The map builds a new array on every run; shallowEqual keeps the old one while the ids are the
  // same, or the subscribing effect would run needlessly.
  const channelIds = useAppSelector(({ account }) => account.channels.map(({ id }) => id), shallowEqual);
  const [client, setClient] = useState<ChannelLiveStatsClient>();
  // Being online is needed only to create the client. Once there, it outlives an outage and is
  // merely disconnected.
  const isWanted = !!hasZelPbx && (isNetworkOnline || !!client);

  useEffect(() => {
    if (!isWanted) return;
    let isStopped = false;
    let started: ChannelLiveStatsClient | undefined;
    import('./ChannelLiveStatsClient').then(
      ({ ChannelLiveStatsClient }) => {
        // The cleanup may have run during the import, when there was nothing to destroy yet. A
        // client made now would never be destroyed.
        if (isStopped) return;
        started = new ChannelLiveStatsClient()
          .on('onCallEventsAnalyticsToday', (event) => mergeCallEventsAnalyticsToday(queryClient, event))
          .on('onWaitingCalls', (event) => mergeWaitingCalls(queryClient, event))
          .on(
            'onResubscribed',
            (channelId) => void queryClient.invalidateQueries(channelAnalyticsQuery(channelId)),
          );
        setClient(started);
      },
      (error) => wsLogger.error('Could not load the channel pusher client', error),
    );
    return () => {
      isStopped = true;
      started?.destroy();
      setClient(undefined);
    };
  }, [isWanted, queryClient]);

  useEffect(() => {
    if (!hasZelPbx) return;
    if (isNetworkOnline) client?.subscribe(channelIds);
    else client?.disconnect();
  }, [client, channelIds, hasZelPbx, isNetworkOnline]);
}
