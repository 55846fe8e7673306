import type { CallRecord } from '@/renderer/core/calls/CallRecord';
import { isAnonymousNumber, toE164 } from '@/renderer/core/numbers/phoneNumbers';
import { type InboxEvent, Timestamp } from '@/renderer/data';
import { describeRow } from '@/renderer/workers/inbox/groupInboxEvents';
import type { GroupedInboxEvent } from '@/renderer/workers/inbox/inboxWorkerMessages';

/** The row of a call that runs now. It has the id that the call's event will have. */
export function buildActiveCallInboxItem(
  call: CallRecord,
  webUserId: string,
  locale: string,
  region: string,
): GroupedInboxEvent {
  const { phoneNumber, contact } = call.initialParticipant;
  const sessionId = call.inboxEventIdentifier.docId;
  const remotePhoneNumber = toE164(phoneNumber, region);
  // Its event is listed only when it has ended there.
  const isElsewhere = call.state === 'AcceptedElsewhere';
  const event: InboxEvent = {
    id: sessionId,
    unresolved: false,
    owner: webUserId,
    call: {
      sessionId,
      remotePhoneNumber,
      onPhoneNumber: call.onPhoneNumber,
      direction: call.direction,
      startedAt: Timestamp.fromMillis(call.createdAt),
      establishedAt: call.establishedAt === null ? null : Timestamp.fromMillis(call.establishedAt),
      terminatedAt: null,
      terminatedReason: isElsewhere ? 'ACCEPTED_ELSEWHERE' : null,
      state: call.establishedAt === null && !isElsewhere ? 'RINGING' : 'ESTABLISHED',
    },
  };
  return {
    ...event,
    ...describeRow(call.createdAt, remotePhoneNumber, locale, region),
    type: 'activeCall',
    unresolvedCalls: 0,
    contactId: contact?.id ?? null,
    groupedCalls: [event],
  };
}

/** Whether both stand for one contact or number. Anonymous calls come from anybody. */
export const haveSamePartner = (a: GroupedInboxEvent, b: GroupedInboxEvent): boolean =>
  !isAnonymousNumber(a.e164Number) &&
  (a.e164Number === b.e164Number || (!!a.contactId && a.contactId === b.contactId));

/** The running call stands on top, in place of its partner's row and with that row's count of open calls. */
export function mergeActiveCallRow(
  rows: GroupedInboxEvent[],
  active: GroupedInboxEvent | undefined,
): GroupedInboxEvent[] {
  if (!active) return rows;
  const partner = rows.find((row) => haveSamePartner(row, active));
  return [
    { ...active, unresolvedCalls: partner?.unresolvedCalls ?? 0 },
    ...rows.filter((row) => row !== partner),
  ];
}

export const holdsEvent = ({ groupedCalls }: GroupedInboxEvent, eventId: string | undefined): boolean =>
  groupedCalls.some(({ id }) => id === eventId);
