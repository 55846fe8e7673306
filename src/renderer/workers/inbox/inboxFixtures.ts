/*
 * Builds complete inbox events for tests from an id and the few fields that matter to a test.
 */
import { type InboxEvent, Timestamp } from '@/renderer/data';

/**
 * The call is merged apart from the event's own fields, so a test can change one of its fields and
 * keep the rest.
 */
type Changes = Partial<Omit<InboxEvent, 'call'>> & { call?: Partial<InboxEvent['call']> };

/** For tests: a missed call that is done, unless changed. */
export const createInboxEvent = (id: string, { call, ...changes }: Changes = {}): InboxEvent => ({
  id,
  unresolved: false,
  owner: null,
  ...changes,
  call: {
    sessionId: id,
    onPhoneNumber: '+494066969100',
    remotePhoneNumber: '+493023125001',
    direction: 'INCOMING',
    state: 'MISSED',
    terminatedReason: 'CANCELLED',
    startedAt: new Timestamp(1_750_000_000, 0),
    terminatedAt: new Timestamp(1_750_000_020, 0),
    ...call,
  },
});
