import { useEffect, useState } from 'react';
import type { InboxEvent, InboxEventIdentifier } from '@/renderer/data';
import { subscribeToInboxEvent } from '@/renderer/store';

/**
 * Follows the event of a call that has ended: undefined until there is one, null when it can't be read or has been
 * deleted.
 */
export function useInboxEvent({
  accountId,
  channelId,
  docId,
}: InboxEventIdentifier): InboxEvent | null | undefined {
  const [event, setEvent] = useState<InboxEvent | null>();
  useEffect(() => {
    if (!channelId || !docId) return setEvent(null);
    const stop = subscribeToInboxEvent(
      accountId,
      channelId,
      docId,
      (update) => {
        if (update?.call.terminatedAt) setEvent(update);
        else if (!update) setEvent((shown) => shown && null);
      },
      () => setEvent(null),
    );
    return () => {
      stop();
      setEvent(undefined);
    };
  }, [accountId, channelId, docId]);
  return event;
}
