import { type CallLogDraftFields, toCallLogCallInfo } from '@/renderer/core/crm/callLogDraft';
import type { InboxEventDocument } from '@/renderer/data';
import { useCallLogEntities } from '@/renderer/integrations/callLogging/documents/useCallLogEntities';
import {
  type CallLogIdentifier,
  draftOf,
  type IntegrationEntity,
  leavePushToWriter,
  mergeEntities,
  type NoteChange,
} from '@/renderer/store';

type SyncOptions = { readyToSend?: boolean; entities?: IntegrationEntity[]; changeNote?: NoteChange };

/**
 * Edits a past call's draft on the integration platform. Each push must name all records that the call is logged to.
 * While the log is still being written in some window, the edit waits in the draft for the push from there.
 */
export function useCallLogDraftSync(
  callLogIdentifier: CallLogIdentifier,
  inboxEvent?: InboxEventDocument | null,
) {
  const { selectedEntities, loggedEntities, isLoading } = useCallLogEntities(callLogIdentifier);

  async function syncCallLogDraft(
    fields: Omit<CallLogDraftFields, 'note'>,
    { readyToSend, entities = [], changeNote }: SyncOptions = {},
  ) {
    if (isLoading) throw new Error('Cannot sync call log draft: integration entities are still loading');
    const integrationEntities = mergeEntities<IntegrationEntity>(selectedEntities, loggedEntities, entities);
    const push = {
      readyToSend,
      ...(inboxEvent && { callInfo: toCallLogCallInfo(inboxEvent) }),
      ...(integrationEntities.length > 0 && { integrationEntities }),
    };
    const isLeftToWriter = await leavePushToWriter(callLogIdentifier);
    await draftOf(callLogIdentifier).send({ ...fields, ...(!isLeftToWriter && push) }, changeNote);
  }

  return { syncCallLogDraft, areEntitiesLoading: isLoading };
}
