import { useMemo, useState } from 'react';
import { useSharedContact } from '@/renderer/contacts/useContactById';
import { isCallEndedState } from '@/renderer/core/calls/CallModelState';
import { type InboxViewState, isRetentionNever, useAppSelector, useCurrentUser } from '@/renderer/store';
import { useMultiCall } from '@/renderer/telephony/react';
import { useNetworkStatus, useTimeout } from '@/renderer/ui';
import type { GroupedInboxEvent } from '@/renderer/workers/inbox/inboxWorkerMessages';
import { buildActiveCallInboxItem, holdsEvent } from './activeCallRow';

/**
 * How long the row of an ended call waits for the call's event, which a colleague's phone may still hold open. An outage,
 * in which none comes, is noticed within this time.
 */
const EVENT_WAIT_MS = 20_000;

/** The row of this channel's running call. It outlasts the call until its event is listed, so the list doesn't blink. */
export function useActiveCallRow(channelId: string, filter: InboxViewState, rows: GroupedInboxEvent[]) {
  const { activeCall } = useMultiCall();
  const user = useCurrentUser();
  const storesNothing = useAppSelector(isRetentionNever);
  const call =
    activeCall?.inboxEventIdentifier.channelId === channelId && !storesNothing ? activeCall : undefined;
  useSharedContact(call?.initialParticipant.contact);
  const running = useMemo(
    () =>
      call && !isCallEndedState(call.state)
        ? buildActiveCallInboxItem(call, user.webUserId, user.getLocale(), user.getPhoneNumberRegion())
        : undefined,
    [call, user],
  );

  const [last, setLast] = useState(running);
  // Without the row the thread would say that there was no call.
  const { isNetworkOnline } = useNetworkStatus();
  useTimeout(() => setLast(undefined), last && !running && isNetworkOnline ? EVENT_WAIT_MS : null);
  if (running && running !== last) setLast(running);

  // Among the open calls an ended one has no place to wait for, and after a vain call back the missed ones are still there.
  const isUnanswered = last?.call.direction === 'OUTGOING' && last.call.establishedAt === null;
  const row = running ?? (filter === 'all' || (call && !isUnanswered) ? last : undefined);
  const isListed = !!row && rows.some((each) => holdsEvent(each, row.id));
  if (isListed && !running) setLast(undefined);
  return isListed ? undefined : row;
}
