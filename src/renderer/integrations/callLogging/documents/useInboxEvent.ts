import { useEffect, useState } from 'react';
import type { InboxEvent, InboxEventIdentifier } from '@/renderer/data';
import { subscribeToInboxEvent } from '@/renderer/store';

/** What is shown in place of a deleted call. */
export const NOT_FOUND = 'Not Found';

type FollowedEvent = {
  /** Undefined until there is one, null when there is none to show. */
  event: InboxEvent | null | undefined;
  /** While it was shown. */
  isDeleted: boolean;
};

const LOADING: FollowedEvent = { event: undefined, isDeleted: false };
const UNREADABLE: FollowedEvent = { event: null, isDeleted: false };
const DELETED: FollowedEvent = { event: null, isDeleted: true };

/** Follows the event of a call that has ended. One that can't be read for a while stays as it was last. */
export function useInboxEvent({ accountId, channelId, docId }: InboxEventIdentifier): FollowedEvent {
  const [followed, setFollowed] = useState(LOADING);
  useEffect(() => {
    if (!channelId || !docId) return setFollowed(UNREADABLE);
    const stop = subscribeToInboxEvent(
      accountId,
      channelId,
      docId,
      (event) => {
        if (event?.call.terminatedAt) setFollowed({ event, isDeleted: false });
        else if (!event) setFollowed((shown) => (shown.event ? DELETED : shown));
      },
      () => setFollowed((shown) => (shown.event === undefined ? UNREADABLE : shown)),
    );
    return () => {
      stop();
      setFollowed(LOADING);
    };
  }, [accountId, channelId, docId]);
  return followed;
}
