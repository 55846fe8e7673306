import type { AnalyticsMetricValue } from '@/renderer/core/api/channelsApi';
import { formatMinutesSeconds } from '@/renderer/core/formats/timeFormats';

export type AnalyticsValueKind = 'duration' | 'percentage';

/** A time has to stay below its target, a rate to reach it. */
export function isAnalyticsTargetAchieved({ value, target }: AnalyticsMetricValue, kind: AnalyticsValueKind) {
  if (typeof value !== 'number' || typeof target !== 'number') return false;
  return kind === 'percentage' ? value >= target : value <= target * 1000;
}

/** Rounded down, so that a missed target never reads as met. */
export const formatAnalyticsPercentage = (value: number | null | undefined): string =>
  typeof value === 'number' ? `${Math.min(100, Math.floor(value))}%` : '-';

export const formatAnalyticsTarget = (target: number, kind: AnalyticsValueKind): string =>
  kind === 'percentage' ? formatAnalyticsPercentage(target) : `${formatMinutesSeconds(target)}min`;
