/*
 * Builds partial edits of a call's log draft and sends them through DorixClient. An inbox event's
 * call is first flattened into plain values, which an edit then maps to the direction, times,
 * participants and state that the draft takes. An edit names its draft by session and channel and
 * carries just the fields the caller gave, so the parts of a draft can be sent in separate steps.
 */
import {
  Direction,
  DorixClient,
  type InboxEventDocument,
  isLoggedIntegrationEntity,
  type KelmTerminationReason,
  toCrmCallState,
} from '@/renderer/data';
import { contactsLogger } from '../logging';
import { type IntegrationEntity, toEntityReference } from './entities';

/** What a CRM is told about a call; times in milliseconds. */
export type CallLogCallInfo = {
  direction: Direction;
  terminationReason: KelmTerminationReason | null;
  terminatedAt: number | null;
  establishedAt: number | null;
  onPhoneNumber: string;
  remotePhoneNumber: string;
};

/** What to change on a call's draft; the platform writes the draft to the CRM once it is ready to send. */
export type CallLogDraftFields = {
  integrationEntities?: IntegrationEntity[];
  note?: string;
  summary?: string;
  callOutcome?: string;
  readyToSend?: boolean;
  shouldIncludeSummary?: boolean;
  callInfo?: CallLogCallInfo;
};

export const toCallLogCallInfo = ({ call }: InboxEventDocument): CallLogCallInfo => ({
  direction: call.direction,
  terminationReason: call.terminatedReason,
  terminatedAt: call.terminatedAt?.toMillis() ?? null,
  establishedAt: call.establishedAt?.toMillis() ?? null,
  onPhoneNumber: call.onPhoneNumber,
  remotePhoneNumber: call.remotePhoneNumber,
});

/**
 * A call that was never established starts at its end: with establishedAt null and terminatedAt
 * 5000, both times are 5000. With neither, both are undefined.
 */
const callFields = (call: CallLogCallInfo) => ({
  direction: call.direction === Direction.INCOMING ? ('IN' as const) : ('OUT' as const),
  startTime: call.establishedAt ?? call.terminatedAt ?? undefined,
  endTime: call.terminatedAt ?? undefined,
  participants: [
    { type: 'local' as const, phoneNumber: call.onPhoneNumber },
    { type: 'remote' as const, phoneNumber: call.remotePhoneNumber },
  ],
  state: toCrmCallState(call.terminationReason),
});

/**
 * Entities without a logId go to integrationEntities, even as an empty list; logged ones keep
 * their logId in a list that is left out when empty.
 */
function entityFields(entities: IntegrationEntity[]) {
  const logged = entities
    .filter(isLoggedIntegrationEntity)
    .map((entity) => ({ ...toEntityReference(entity), logId: entity.logId }));
  return {
    integrationEntities: entities.filter(({ logId }) => !logId).map(toEntityReference),
    ...(logged.length > 0 && { loggedIntegrationEntities: logged }),
  };
}

export async function editCallLogDraft(
  { sessionId, channelId }: { sessionId: string; channelId: string },
  fields: CallLogDraftFields,
): Promise<void> {
  // An empty note or outcome is left out, but an empty summary is sent, as only undefined skips
  // it. The flags go out as true or not at all.
  const edit = {
    correlationAttributes: { sessionId, channelId },
    ...(fields.note && { note: fields.note }),
    ...(fields.callOutcome && { outcome: fields.callOutcome }),
    ...(fields.integrationEntities && entityFields(fields.integrationEntities)),
    ...(fields.summary !== undefined && { summary: fields.summary }),
    ...(fields.shouldIncludeSummary && { shouldIncludeSummary: true }),
    ...(fields.callInfo && callFields(fields.callInfo)),
    ...(fields.readyToSend && { readyToSend: true as const }),
  };
  await DorixClient.CallLogDrafts.edit(edit);
  contactsLogger.log('Edited call log draft for inbox event', sessionId);
}
