/*
 * Derives the status flags of a push from the stored summary and the states of the selected and
 * logged records.
 */
import { sha1 } from 'js-sha1';
import type { IntegrationEntity } from '@/renderer/core/crm/entities';
import type { CallLogDocument } from '@/renderer/data';

/** How far a call's summary has got on its way into the CRM. */
export function getCrmPushStatus(
  summary: CallLogDocument['summary'] | undefined,
  selectedEntities: readonly IntegrationEntity[],
  loggedEntities: readonly IntegrationEntity[],
) {
  const states = [...selectedEntities, ...loggedEntities].map(({ state }) => state);
  const isPushed = summary?.included ?? false;
  // Content edited since the last sync no longer matches its hash, and a summary that was never
  // synced has no hash to match.
  const isPendingSummary = isPushed && sha1(summary?.content ?? '') !== summary?.lastSyncedHash;
  const areEntitiesPending = states.includes('PENDING');
  // Both must be pending: a synced summary counts as successful even while a logged record is
  // still PENDING.
  const isLoading = isPendingSummary && areEntitiesPending;
  return {
    isPushed,
    isPendingSummary,
    areEntitiesPending,
    isLoading,
    isSuccessful: isPushed && !isLoading && loggedEntities.length > 0 && !states.includes('FAILED'),
    hasNoSelectedEntities: states.length === 0,
  };
}
