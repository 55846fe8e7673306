/*
 * Draws an analytics figure as a tile whose tooltip names the target. The metric is formatted by
 * its kind, compared with its target and handed to the tile, which only knows about layout and can
 * also be used alone.
 */
import clsx from 'clsx';
import type { ReactNode } from 'react';
import { k, t } from '@/i18n';
import { Icons } from '@/renderer/assets/icons';
import type { AnalyticsMetricValue } from '@/renderer/core/api/channelsApi';
import { formatMillisAsMinutes } from '@/renderer/core/formats/timeFormats';
import { Tooltip } from '@/renderer/ui';
import {
  type AnalyticsValueKind,
  formatAnalyticsPercentage,
  formatAnalyticsTarget,
  isAnalyticsTargetAchieved,
} from './analyticsValues';
import styles from './ServiceLevel.module.css';

type Layout = 'card' | 'panel' | 'row';

type AnalyticsMetricProps = {
  layout: Layout;
  kind: AnalyticsValueKind;
  label: string;
  /**
   * May be missing, for instance before any figures exist; value and target then both count as
   * null.
   */
  metric?: AnalyticsMetricValue;
};

/** One figure, ticked when it meets its target. */
export function AnalyticsMetric({ layout, kind, label, metric }: AnalyticsMetricProps) {
  const { value = null, target = null } = metric ?? {};
  const isAchieved = isAnalyticsTargetAchieved({ value, target }, kind);
  // Compared with null and not by truthiness, so that a target of 0 is shown as well. Without a
  // target this is false, which also disables the tooltip.
  const targetText =
    target !== null && `${t(k.channelAnalytics_target_label)} ${formatAnalyticsTarget(target, kind)}`;
  const check = <Icons.Check size={16} className={styles.check} />;

  // The unit is left out when a duration has no value. Screen readers get the target as hidden
  // text inside the tile, since the tooltip follows the pointer.
  return (
    <Tooltip
      placement="right-start"
      offset={20}
      padding={8}
      delay={0}
      followsPointer
      usePortal
      disabled={!targetText}
      content={
        <>
          {label}
          <span className={styles.target}>
            {targetText}
            {isAchieved && <Icons.Check size={16} />}
          </span>
        </>
      }
    >
      <AnalyticsTile layout={layout} label={label} indicator={isAchieved && check}>
        {kind === 'percentage' ? formatAnalyticsPercentage(value) : formatMillisAsMinutes(value)}
        {kind === 'duration' && value !== null && <small>min</small>}
        {targetText && <span className="sr-only">{targetText}</span>}
      </AnalyticsTile>
    </Tooltip>
  );
}

type AnalyticsTileProps = { layout: Layout; label: ReactNode; indicator?: ReactNode; children: ReactNode };

/**
 * The layout picks the class of the same name from the stylesheet, so each layout needs one there.
 */
export function AnalyticsTile({ layout, label, indicator, children }: AnalyticsTileProps) {
  return (
    <span className={clsx(styles.tile, styles[layout])}>
      <span className={styles.label}>{label}</span>
      <span className={styles.value}>{children}</span>
      <span className={styles.indicator}>{indicator}</span>
    </span>
  );
}
