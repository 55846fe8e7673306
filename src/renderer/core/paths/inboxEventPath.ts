import { isAnonymousNumber } from '../numbers/phoneNumbers';

/** The route of the thread that a call belongs to. Anonymous calls have a thread each. */
export function inboxEventPath(
  channelId: string,
  eventId: string,
  number: string,
  contactId?: string | null,
  query?: URLSearchParams,
): string {
  const thread = isAnonymousNumber(number)
    ? `anonymous/${eventId}`
    : contactId
      ? `contact/${contactId}`
      : `number/${number}`;
  return `/main/channels/${channelId}/inbox/${thread}${query ? `?${query}` : ''}`;
}
