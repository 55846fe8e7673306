import { useEffect, useEffectEvent, useRef } from 'react';
import { useLocation } from 'react-router';
import { getRouteThread, inboxEventPath, type RouteThread, routePaths } from '@/renderer/core/paths';
import type { InboxViewState } from '@/renderer/store';
import type { GroupedInboxEvent } from '@/renderer/workers/inbox/inboxWorkerMessages';
import { holdsEvent } from './activeCallRow';
import { useReplacePage } from './useReplacePage';

type ThreadKeeping = {
  channelId: string;
  /** None while the list of this filter hasn't come. */
  rows: GroupedInboxEvent[] | undefined;
  filter: InboxViewState;
  showAll: () => void;
  isNarrow: boolean;
};

type OpenThread = {
  path: string;
  /** Why it stays while the list has no row for it: it was asked for from elsewhere, or has just had a call. */
  keptFor?: 'request' | 'call';
  /** An event that the thread was last seen with. */
  eventId?: string;
};

export function isRowOfThread(row: GroupedInboxEvent, { kind, id }: RouteThread): boolean {
  if (kind === 'contact') return row.contactId === id;
  if (kind === 'anonymous') return holdsEvent(row, id);
  return (
    row.e164Number === id ||
    row.localizedNumber === id ||
    row.groupedCalls.some(({ call }) => call.remotePhoneNumber === id)
  );
}

/**
 * Keeps the open thread in step with the list: one that has left the list gives way to the first, which also opens by
 * itself where there is room. A thread that was asked for stays, and widens the filter if it has to; so does that of the
 * last call. Returns the function that lets it go.
 */
export function useThreadKeeping({ channelId, rows, filter, showAll, isNarrow }: ThreadKeeping): () => void {
  const location = useLocation();
  const replacePage = useReplacePage();
  const open = useRef<OpenThread>(undefined);

  // biome-ignore lint/correctness/useExhaustiveDependencies: once for each navigation; the location is a new object more often
  useEffect(() => {
    const { key, pathname, state } = location;
    // The address that the page starts with comes from a reload or a link, and so does one that the router didn't set.
    const isRequested = !open.current || key === 'default' || state?.from === 'contactDetail';
    const keptFor = state?.from === 'callsProvider' ? 'call' : isRequested ? 'request' : undefined;
    // A number's thread that has turned into its contact's is still the same one.
    if (open.current && state?.from === 'numberThread') open.current.path = pathname;
    if (keptFor || open.current?.path !== pathname) open.current = { path: pathname, keptFor };
  }, [location.key, location.pathname]);

  const syncOpenThread = useEffectEvent(() => {
    if (!rows || !open.current) return;
    const thread = getRouteThread(location.pathname);
    const { eventId, keptFor } = open.current;
    // By its event a contact's row is still found while the CRM doesn't answer and the row goes by its number.
    const row = thread && rows.find((each) => isRowOfThread(each, thread) || holdsEvent(each, eventId));
    if (row) {
      // Among the open calls, the row of a running one goes with its end.
      const isInCall = row.type === 'activeCall';
      open.current = { path: location.pathname, keptFor: isInCall ? 'call' : undefined, eventId: row.id };
    } else if (thread && keptFor) {
      // While a CRM hasn't answered, the contact's calls may be among those listed by number.
      const mayBeListed = thread.kind === 'contact' && rows.some(({ contactId }) => contactId === undefined);
      // After a call the thread lists its number's calls by itself. An anonymous caller has none.
      const needsList = keptFor === 'call' ? thread.kind === 'anonymous' : !mayBeListed;
      if (filter === 'unresolved' && needsList) showAll();
    } else if (rows[0] && !isNarrow) {
      replacePage(inboxEventPath(channelId, rows[0].id, rows[0].e164Number, rows[0].contactId));
    } else if (thread) {
      replacePage(routePaths.inbox(channelId));
    }
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: these are the occasions; the check reads the latest values
  useEffect(() => syncOpenThread(), [rows, location.key, location.pathname, isNarrow]);

  return () => {
    if (open.current) open.current.keptFor = undefined;
  };
}
