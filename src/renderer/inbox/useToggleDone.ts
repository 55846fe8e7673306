import type { InboxEvent } from '@/renderer/data';
import { resolveInboxEvents, setInboxEventUnresolved, useCurrentUser } from '@/renderer/store';
import { useInboxActions } from './useInboxActions';

/** Marks the open ones of some events done; when none is open, opens the newest again. */
export function useToggleDone(channelId: string): (newestFirst: readonly InboxEvent[]) => void {
  const { masterSipId: accountId } = useCurrentUser();
  const { attempt } = useInboxActions();
  return (newestFirst) => {
    const [newest] = newestFirst;
    if (!newest) return;
    const open = newestFirst.filter(({ unresolved }) => unresolved);
    void attempt('Could not mark inbox events as done or open', () =>
      open.length > 0
        ? resolveInboxEvents(accountId, channelId, open)
        : setInboxEventUnresolved(accountId, channelId, newest, true),
    );
  };
}
