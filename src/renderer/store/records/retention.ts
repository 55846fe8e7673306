import { createSelector } from '@reduxjs/toolkit';
import { DAY_MS } from '@/renderer/core/formats';
import type { AccountDocument } from '@/renderer/data';
import type { RootState } from '../rootReducer';

type EventRetention = AccountDocument['eventRetention'];

/** Later than any event. */
const NEVER_CUTOFF_MS = Date.UTC(9999, 0, 1);

/** Events that started before this time are neither shown, counted nor resolved. */
function retentionCutoffMillis({ period, cutoffDate }: EventRetention): number {
  if (period === 'NEVER') return NEVER_CUTOFF_MS;
  return period === 'DAYS_30'
    ? Math.max(cutoffDate.toMillis(), Date.now() - 30 * DAY_MS)
    : cutoffDate.toMillis();
}

/** The classic PBX keeps every event. */
const selectEventRetention = ({ account, accountFeatureFlags }: RootState) =>
  accountFeatureFlags.hasZelPbx ? account.account?.eventRetention : undefined;

/** Stands still for a day unless the account changes, so that the passing of time restarts no query. */
export const selectRetentionCutoff = createSelector(
  [selectEventRetention, () => new Date().getDate()],
  (retention) => retention && retentionCutoffMillis(retention),
);

export const isLimitedTo30Days = (state: RootState): boolean =>
  selectEventRetention(state)?.period === 'DAYS_30';

export const isRetentionNever = (state: RootState): boolean =>
  selectEventRetention(state)?.period === 'NEVER';
