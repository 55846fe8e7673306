/**
 * Describes the messages to the inbox worker: requests that say which inbox to read and how, and
 * signals that carry only their type.
 */
export type InboxLoadRequest = {
  accountId: string;
  channelId: string;
  locale: string;
  phoneNumberRegion: string;
  selectedTab: 'all' | 'unresolved';
  /** Older events aren't kept; in milliseconds. */
  cutoffTimestamp?: number;
};

export type InboxWorkerRequest =
  | { type: 'LOAD_INBOX_EVENTS' | 'GET_GROUPED_EVENTS'; data: InboxLoadRequest }
  | { type: 'CLEAR_SUBSCRIPTION' | 'CONTACTS_CHANGED' | 'RESET_CONTACT_LOOKUP_MAP' };
