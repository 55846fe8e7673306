import { useCallback, useEffect, useRef } from 'react';
import { useLocation } from 'react-router';
import { consumeFocusRequest } from '@/renderer/core/focusRequests';
import { getRouteThread, type RouteThread, routePaths } from '@/renderer/core/paths';
import { useGuardedNavigate } from '@/renderer/store';
import {
  focusFirstFocusable,
  useEscapeFocusRestore,
  useEscapeToCurrentNavItem,
  useLatestCallback,
} from '@/renderer/ui';
import type { GroupedInboxEvent } from '@/renderer/workers/inbox/inboxWorkerMessages';
import { isRowOfThread } from './useThreadKeeping';

const topOf = (element: HTMLElement | null) => element?.getBoundingClientRect().top ?? 0;

/** Whether the focus has gone together with what the area showed. */
const isLostWith = (area: HTMLElement | null) =>
  document.activeElement === document.body || !!area?.contains(document.activeElement);

/** Opening a row leads the focus into its thread; Escape leads back to the row, and from there to the sidebar. */
export function useInboxFocus(
  channelId: string,
  rows: GroupedInboxEvent[],
  isNarrow: boolean,
  isLoading: boolean,
) {
  const listRef = useRef<HTMLElement>(null);
  const threadRef = useRef<HTMLElement>(null);
  const openedTop = useRef(0);
  const lastThread = useRef<RouteThread>(undefined);
  const hadThread = useRef(false);
  const { key, pathname } = useLocation();
  const navigate = useGuardedNavigate();

  const findRow = () => {
    // Rows that fade out are inert.
    const selector = '[data-list-item-inbox-event-testid]:not([inert]) button[id]';
    const drawn = [...(listRef.current?.querySelectorAll<HTMLElement>(selector) ?? [])];
    const thread = lastThread.current;
    // A call meanwhile has given the row another id, and moved it to the top.
    const opened = thread && rows.find((row) => isRowOfThread(row, thread));
    // Of the rows that are drawn some are above the view. Where the opened one has gone, the next has its place.
    const firstTop = Math.max(openedTop.current, topOf(listRef.current));
    return (
      drawn.find(({ id }) => id === opened?.id) ?? drawn.find((row) => topOf(row) >= firstTop) ?? drawn.at(-1)
    );
  };

  // biome-ignore lint/correctness/useExhaustiveDependencies: after each navigation, also one to the same path
  useEffect(() => {
    if (isLoading) return;
    const thread = getRouteThread(pathname);
    if (thread) {
      lastThread.current = thread;
      if (consumeFocusRequest('inboxContactDialog') && !focusFirstFocusable(threadRef.current))
        threadRef.current?.focus();
    } else if (hadThread.current && isLostWith(threadRef.current)) {
      (findRow() ?? listRef.current)?.focus();
    }
    hadThread.current = !!thread;
  }, [key, isLoading]);

  const backToList = useLatestCallback(() => navigate(routePaths.inbox(channelId), true, { replace: true }));

  const onThreadKeyDown = useEscapeFocusRestore({
    getTrigger: findRow,
    fallbackRef: listRef,
    // The thread covers the list, which can take the focus only when it shows again.
    onEscape: isNarrow ? backToList : undefined,
  });

  return {
    listRef,
    threadRef,
    backToList,
    onListKeyDown: useEscapeToCurrentNavItem(listRef),
    onThreadKeyDown,
    onRowOpened: useCallback((rowId: string) => {
      openedTop.current = topOf(document.getElementById(rowId));
    }, []),
  };
}
