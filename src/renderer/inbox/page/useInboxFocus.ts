import { useCallback, useEffect, useRef } from 'react';
import { useLocation } from 'react-router';
import { getRouteThread, routePaths } from '@/renderer/core/paths';
import { useGuardedNavigate } from '@/renderer/store';
import {
  consumeFocusRequest,
  focusFirstFocusable,
  setFocusRequest,
  useEscapeFocusRestore,
  useEscapeToCurrentNavItem,
  useLatestCallback,
} from '@/renderer/ui';

const topOf = (element: HTMLElement | null) => element?.getBoundingClientRect().top ?? 0;

/** Whether the focus has gone together with what the area showed. */
const isLostWith = (area: HTMLElement | null) =>
  document.activeElement === document.body || !!area?.contains(document.activeElement);

/** Opening a row leads the focus into its thread; Escape leads back to the row, and from there to the sidebar. */
export function useInboxFocus(channelId: string, isNarrow: boolean, isLoading: boolean) {
  const listRef = useRef<HTMLElement>(null);
  const threadRef = useRef<HTMLElement>(null);
  const openedRow = useRef({ id: '', top: 0 });
  const hadThread = useRef(false);
  const { key, pathname } = useLocation();
  const navigate = useGuardedNavigate();

  const findRow = useCallback(() => {
    // Rows that fade out are inert.
    const selector = '[data-list-item-inbox-event-testid]:not([inert]) button[id]';
    const rows = [...(listRef.current?.querySelectorAll<HTMLElement>(selector) ?? [])];
    const { id, top } = openedRow.current;
    // Of the rows that are drawn some are above the view. Where the opened one has gone, the next has its place.
    const firstTop = Math.max(top, topOf(listRef.current));
    return rows.find((row) => row.id === id) ?? rows.find((row) => topOf(row) >= firstTop) ?? rows.at(-1);
  }, []);

  // biome-ignore lint/correctness/useExhaustiveDependencies: after each navigation, also one to the same path
  useEffect(() => {
    if (isLoading) return;
    const hasThread = !!getRouteThread(pathname);
    if (hasThread) {
      if (consumeFocusRequest('inboxContactDialog') && !focusFirstFocusable(threadRef.current))
        threadRef.current?.focus();
    } else if (hadThread.current && isLostWith(threadRef.current)) {
      (findRow() ?? listRef.current)?.focus({ preventScroll: true });
    }
    hadThread.current = hasThread;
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
      openedRow.current = { id: rowId, top: topOf(document.getElementById(rowId)) };
      setFocusRequest('inboxContactDialog');
    }, []),
  };
}
