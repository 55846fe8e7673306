import { z } from 'zod';
import { AccountIdSchema, type InboxEvent } from '@/renderer/data';

export const InboxLoadRequestSchema = z.object({
  accountId: AccountIdSchema,
  channelId: z.string(),
  locale: z.string(),
  phoneNumberRegion: z.string().length(2),
  selectedTab: z.enum(['all', 'unresolved']),
  /** Events that started earlier are left out; in milliseconds. */
  cutoffTimestamp: z.number().optional(),
});
export type InboxLoadRequest = z.output<typeof InboxLoadRequestSchema>;

export type InboxWorkerRequest =
  | { type: 'LOAD_INBOX_EVENTS'; loadId: number; data: InboxLoadRequest }
  | { type: 'CLEAR_SUBSCRIPTION' | 'CONTACTS_CHANGED' | 'RESET_CONTACT_LOOKUP_MAP' | 'RECONNECT' };

/** What a row adds to its base event. */
type RowFacts = {
  unresolvedCalls: number;
  /** Undefined while the CRMs haven't said whose number it is. */
  contactId: string | null | undefined;
  formattedDate: string;
  formattedTime: string;
  e164Number: string;
  localizedNumber: string;
  day: number;
};

/** One row of the inbox: all calls with one contact or number, newest first, and the one that stands for them. */
export type GroupedInboxEvent = InboxEvent & RowFacts & { groupedCalls: InboxEvent[]; type?: 'activeCall' };

/** A row that names its events by id. */
export type RowOutline = RowFacts & { id: string; groupedIds: string[] };

/**
 * Copying a thousand events would hold up the page with every change. So each event crosses once, in a slice, and
 * again only when it has changed; the whole list of rows follows in outline. `loadId` is that of the request.
 */
export type InboxWorkerAnswer =
  /** The list has come, and is now read. */
  | { type: 'RECEIVED'; loadId: number }
  | { type: 'EVENTS'; loadId: number; events: InboxEvent[] }
  | { type: 'ROWS'; loadId: number; rows: RowOutline[] };
