import { dayIndex, formatInboxDateLabel, formatTimeOfDay } from '@/renderer/core/formats';
import { isAnonymousNumber, localizePhoneNumber, toE164 } from '@/renderer/core/numbers/phoneNumbers';
import type { InboxEvent } from '@/renderer/data';
import type { ContactIds } from './ContactLookup';
import type { InboxLoadRequest, RowOutline } from './inboxWorkerMessages';

/** An event with its remote number in E.164 form. */
type NumberedEvent = { event: InboxEvent; phoneNumber: string };

type InboxEventGroup = { contactId: RowOutline['contactId']; members: [NumberedEvent, ...NumberedEvent[]] };

export const numberEvents = (events: readonly InboxEvent[], region: string): NumberedEvent[] =>
  events.map((event) => ({ event, phoneNumber: toE164(event.call.remotePhoneNumber, region) }));

/** One group for each contact, else for each number, in the order of their newest events. */
export function groupInboxEvents(
  newestFirst: readonly NumberedEvent[],
  contactIds: ContactIds,
): InboxEventGroup[] {
  const groups = new Map<string, InboxEventGroup>();
  for (const member of newestFirst) {
    // Anonymous calls come from anybody and stay apart.
    const isAnonymous = isAnonymousNumber(member.phoneNumber);
    const contactId = isAnonymous ? null : contactIds.get(member.phoneNumber);
    const key = isAnonymous ? member.event.id : (contactId ?? member.phoneNumber);
    const group = groups.get(key);
    if (group) group.members.push(member);
    else groups.set(key, { contactId, members: [member] });
  }
  return [...groups.values()];
}

export function buildGroupedInboxItems(
  groups: readonly InboxEventGroup[],
  { selectedTab, locale, phoneNumberRegion }: InboxLoadRequest,
): RowOutline[] {
  return groups.map(({ contactId, members }) => {
    const open = members.filter(({ event }) => event.unresolved);
    const { event, phoneNumber } = (selectedTab === 'unresolved' && open[0]) || members[0];
    return {
      id: event.id,
      groupedIds: members.map((member) => member.event.id),
      unresolvedCalls: open.length,
      contactId,
      ...describeRow(event.call.startedAt.seconds * 1000, phoneNumber, locale, phoneNumberRegion),
    };
  });
}

/** When a row's call began and with which number, ready to show. */
export const describeRow = (startedAtMs: number, phoneNumber: string, locale: string, region: string) => ({
  formattedDate: formatInboxDateLabel(locale, startedAtMs),
  formattedTime: formatTimeOfDay(locale, startedAtMs),
  // An empty number would name neither the row nor its thread's route.
  e164Number: phoneNumber || 'suppressed',
  localizedNumber: localizePhoneNumber(phoneNumber, region),
  day: dayIndex(startedAtMs),
});
