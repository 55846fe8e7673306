import { appLogger } from '@/renderer/core/logging';
import type { InboxEvent } from '@/renderer/data';
import { resolveInboxEvents, setInboxEventUnresolved } from '@/renderer/store';

/**
 * Marks the open ones of these events done; when none is open, opens the first again. Screens change when the live
 * data does, so a failed write leaves them true.
 */
export function toggleDone(accountId: string, channelId: string, newestFirst: readonly InboxEvent[]): void {
  const [newest] = newestFirst;
  if (!newest) return;
  const open = newestFirst.filter(({ unresolved }) => unresolved);
  const write =
    open.length > 0
      ? resolveInboxEvents(accountId, channelId, open)
      : setInboxEventUnresolved(accountId, channelId, newest, true);
  write.catch((error) => appLogger.error('Could not mark inbox events as done or open', error));
}
