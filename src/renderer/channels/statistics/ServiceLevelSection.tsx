/*
 * Shows a channel's figures for today below a heading. The heading is drawn at once, while the
 * part under it reads the cached query from channelAnalyticsQuery and picks one of three views: an
 * error banner, the figures or a skeleton. Pushed events are merged into that same cache entry, so
 * the tiles change without a subscription here.
 */
import { useQuery, useQueryClient } from '@tanstack/react-query';
import { k, t } from '@/i18n';
import { Icons } from '@/renderer/assets/icons';
import type { ChannelAnalyticsToday } from '@/renderer/core/api/channelsApi';
import { Badge, Button, ButtonSize, InlineBanner, PresenceStatusIcon, Skeleton } from '@/renderer/ui';
import { AnalyticsMetric, AnalyticsTile } from './AnalyticsMetric';
import { channelAnalyticsQuery } from './channelAnalytics';
import styles from './ServiceLevel.module.css';

export function ServiceLevelSection({ channelId }: { channelId: string }) {
  return (
    <section className={styles.section}>
      <h2 className={styles.heading}>
        <Icons.Headset size={16} />
        {t(k.global_description_channelAnalytics)} <span>{t(k.global_description_today)}</span>
      </h2>
      <ServiceLevelAnalytics channelId={channelId} />
    </section>
  );
}

function ServiceLevelAnalytics({ channelId }: { channelId: string }) {
  const queryClient = useQueryClient();
  const query = channelAnalyticsQuery(channelId);
  const { data, isError } = useQuery(query);

  // The error comes before the data, because a failed refetch leaves the earlier data in the
  // cache. After a failed refetch at midnight the banner shows, not yesterday's figures.
  if (isError) {
    // A reset drops both the data and the error and fetches again, so the skeleton replaces the
    // banner meanwhile. With a plain refetch the banner would stay up until the answer if older
    // data were still cached.
    const reload = () => queryClient.resetQueries({ queryKey: query.queryKey });
    return (
      <InlineBanner
        message={t(k.call_notification_unknownError)}
        actions={
          <Button buttonSize={ButtonSize.MICRO} onClick={reload}>
            {t(k.appMenu_contextButton_reload)}
          </Button>
        }
      />
    );
  }
  // Without an error, missing data means that the first answer is still on its way.
  return data ? <Figures figures={data} /> : <Placeholder />;
}

function Figures({ figures }: { figures: ChannelAnalyticsToday }) {
  // Zero waiting calls and an unknown count differ: 0 prints "0" without the icon, null or
  // undefined prints "-". The `!!` below matters, as React would print a bare 0 and the tile would
  // read "00". The threshold goes into the label of its row, with "X" in its place until one is
  // known.
  const { waitingCalls, belowThresholdRatePercent } = figures;
  return (
    <>
      <div className={styles.cards}>
        <AnalyticsTile
          layout="card"
          label={t(k.channelAnalytics_waitingCalls_label)}
          indicator={<Badge label="Live" type="connecting" />}
        >
          {!!waitingCalls && <PresenceStatusIcon status="BUSY" className={styles.waiting} />}
          {waitingCalls ?? '-'}
        </AnalyticsTile>
        <AnalyticsMetric
          layout="card"
          kind="duration"
          label={t(k.channelAnalytics_avgWaitingTimeOfAllCallsMs_label)}
          metric={figures.avgWaitingTimeOfAllCallsMs}
        />
        <AnalyticsMetric
          layout="card"
          kind="duration"
          label={t(k.channelAnalytics_avgHandlingTimeMs_label)}
          metric={figures.avgHandlingTimeMs}
        />
      </div>
      <div className={styles.panels}>
        <AnalyticsMetric
          layout="panel"
          kind="duration"
          label={t(k.channelAnalytics_waitTimeMaxMs_label)}
          metric={figures.waitTimeMaxMs}
        />
        <AnalyticsMetric
          layout="panel"
          kind="duration"
          label={t(k.channelAnalytics_avgWaitingTimeOfAcceptedCallsMs_label)}
          metric={figures.avgWaitingTimeOfAcceptedCallsMs}
        />
        <div className={styles.table}>
          <AnalyticsMetric
            layout="row"
            kind="percentage"
            label={t(k.channelAnalytics_availabilityRatePercent_label)}
            metric={figures.availabilityRatePercent}
          />
          <AnalyticsMetric
            layout="row"
            kind="percentage"
            label={t(
              k.channelAnalytics_belowThresholdRatePercent_label,
              belowThresholdRatePercent?.threshold ?? 'X',
            )}
            metric={belowThresholdRatePercent}
          />
        </div>
      </div>
    </>
  );
}

function Placeholder() {
  // Three cards, two panels and two rows mirror the tiles in Figures, so that little moves when
  // the data comes. A tile added there needs its twin here.
  const tile = (layout: 'card' | 'panel' | 'row') => (
    <AnalyticsTile layout={layout} label={<Skeleton type="text" width={88} height={16} />}>
      <Skeleton type="text" width={48} height={20} />
    </AnalyticsTile>
  );
  return (
    <>
      <div className={styles.cards} aria-busy="true">
        {tile('card')}
        {tile('card')}
        {tile('card')}
      </div>
      <div className={styles.panels} aria-busy="true">
        {tile('panel')}
        {tile('panel')}
        <div className={styles.table}>
          {tile('row')}
          {tile('row')}
        </div>
      </div>
    </>
  );
}
