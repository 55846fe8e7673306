import { defaultRangeExtractor, type Range, useVirtualizer, type Virtualizer } from '@tanstack/react-virtual';
import clsx from 'clsx';
import { type RefObject, type UIEventHandler, useCallback, useLayoutEffect, useRef, useState } from 'react';
import { useLocation } from 'react-router';
import { getRouteThread, inboxEventPath } from '@/renderer/core/paths';
import { useGuardedNavigate } from '@/renderer/store';
import { passFocus, ScrollContainer, useLatestCallback, useTimeout } from '@/renderer/ui';
import type { GroupedInboxEvent } from '@/renderer/workers/inbox/inboxWorkerMessages';
import { EventRetentionHint } from '../EventRetentionHint';
import { haveSamePartner, holdsEvent } from '../page/activeCallRow';
import { isRowOfThread } from '../page/useThreadKeeping';
import { InboxEventListItem } from './InboxEventListItem';
import { useMovedRowGuard } from './useMovedRowGuard';
import styles from './VirtualRows.module.css';

type VirtualRowsProps = {
  scrollRef: RefObject<HTMLDivElement | null>;
  rows: GroupedInboxEvent[];
  channelId: string;
  hasRetentionHint: boolean;
  onRowOpened: (rowId: string) => void;
  onScroll: UIEventHandler<HTMLDivElement>;
};

type PlacedRow = { row: GroupedInboxEvent; index: number; isLeaving?: boolean };

const INBOX_ROW_HEIGHT = 80;
const RETENTION_HINT_ROW_HEIGHT = 40;
const LEAVE_MS = 60;

/** Draws only the rows in view, the running call, which stays on top, and the one with the focus, for Page Down. */
export function VirtualRows({
  scrollRef,
  rows,
  channelId,
  hasRetentionHint,
  onRowOpened,
  onScroll,
}: VirtualRowsProps) {
  const thread = getRouteThread(useLocation().pathname);
  const isCurrent = (row: GroupedInboxEvent) => !!thread && isRowOfThread(row, thread);
  const navigate = useGuardedNavigate();
  // The navigation changes with every dialog; rows that had it themselves would all be drawn again.
  const open = useLatestCallback((row: GroupedInboxEvent, contactId: string | undefined) => {
    onRowOpened(row.id);
    // As a link does, so that going back leads elsewhere.
    const replace = isCurrent(row);
    const path = inboxEventPath(channelId, row.id, row.e164Number, contactId);
    navigate(path, true, { replace, focus: 'inboxContactDialog' });
  });
  const hasActiveCall = rows[0]?.type === 'activeCall';
  const isLaidOut = useIsLaidOut(scrollRef);
  const virtualizer = useVirtualizer({
    count: rows.length,
    getScrollElement: () => (isLaidOut ? scrollRef.current : null),
    estimateSize: () => INBOX_ROW_HEIGHT,
    overscan: 3,
    // Without a guess the first rows would be drawn only after measuring, in one piece.
    initialRect: { width: 0, height: window.innerHeight },
    rangeExtractor: useCallback(
      (range: Range) => {
        const focused = scrollRef.current?.querySelector<HTMLElement>('li:focus-within');
        const focusedId = focused?.dataset.listItemInboxEventTestid;
        const kept = rows.flatMap((row, index) =>
          row.type === 'activeCall' || holdsEvent(row, focusedId) ? [index] : [],
        );
        return [...new Set([...kept, ...defaultRangeExtractor(range)])].sort((a, b) => a - b);
      },
      [rows, scrollRef],
    ),
  });
  const shown = virtualizer.getVirtualItems().map(({ index }): PlacedRow => ({ row: rows[index]!, index }));
  const leaving = useLeavingRows(rows, shown);
  const guardClick = useMovedRowGuard(rows, scrollRef, INBOX_ROW_HEIGHT);
  useSteadyScroll(rows, scrollRef, virtualizer);
  const rowsHeight = rows.length * INBOX_ROW_HEIGHT;

  return (
    <ScrollContainer
      ref={scrollRef}
      gutter="only-when-needed"
      scrollHandler={onScroll}
      className={clsx(hasActiveCall && styles.belowActiveCall)}
    >
      <ol
        onClickCapture={guardClick}
        className={styles.rows}
        style={{ height: rowsHeight + (hasRetentionHint ? RETENTION_HINT_ROW_HEIGHT : 0) }}
      >
        {[...leaving, ...shown]
          .sort((a, b) => a.index - b.index)
          .map(({ row, index, isLeaving }) => (
            <li
              key={row.id}
              className={clsx(
                styles.item,
                row.type === 'activeCall' && !isLeaving && styles.activeCall,
                isLeaving && styles.leaving,
              )}
              style={{ transform: `translateY(${index * INBOX_ROW_HEIGHT}px)` }}
              aria-posinset={index + 1}
              aria-setsize={rows.length}
              inert={isLeaving}
              data-current={isCurrent(row) || undefined}
              // Not only for tests: `useInboxFocus` finds the rows by it.
              data-list-item-inbox-event-testid={row.id}
            >
              <InboxEventListItem row={row} channelId={channelId} isCurrent={isCurrent(row)} onOpen={open} />
            </li>
          ))}
        {hasRetentionHint && (
          <li
            className={styles.item}
            style={{ transform: `translateY(${rowsHeight}px)` }}
            data-list-item-inbox-event-testid="event-retention-hint"
          >
            <EventRetentionHint />
          </li>
        )}
      </ol>
    </ScrollContainer>
  );
}

/** The virtualizer measures as soon as it has its element, which would force the layout into the task of the first rows. */
function useIsLaidOut(ref: RefObject<HTMLElement | null>): boolean {
  const [isLaidOut, setIsLaidOut] = useState(false);
  useLayoutEffect(() => {
    if (!ref.current) return;
    const observer = new ResizeObserver(() => setIsLaidOut(true));
    observer.observe(ref.current);
    return () => observer.disconnect();
  }, [ref]);
  return isLaidOut;
}

/** Whoever has scrolled down keeps their place: a change above would move another row under the pointer. */
function useSteadyScroll(
  rows: GroupedInboxEvent[],
  scrollRef: RefObject<HTMLElement | null>,
  { scrollOffset, scrollDirection }: Virtualizer<HTMLDivElement, Element>,
): void {
  const drawnRows = useRef(rows);
  const correctedTop = useRef<number>(undefined);
  // biome-ignore lint/correctness/useExhaustiveDependencies: only a change of the rows moves them
  useLayoutEffect(() => {
    const before = drawnRows.current;
    drawnRows.current = rows;
    const list = scrollRef.current;
    if (!list || before === rows || !scrollOffset || scrollOffset < 0) return;
    // The virtualizer learns of a correction later, and takes one upwards for the user's scrolling.
    const isAsCorrected = list.scrollTop === correctedTop.current;
    // On the way up, a correction would end the smooth scrolling.
    if (scrollDirection === 'backward' && !isAsCorrected) return;
    // At the end of a list that got shorter, the browser has scrolled up already.
    const offset = isAsCorrected ? list.scrollTop : Math.max(scrollOffset, list.scrollTop);
    const firstInView = Math.floor(offset / INBOX_ROW_HEIGHT);
    const indexes = new Map(rows.map(({ id }, index) => [id, index]));
    const kept = before.slice(firstInView).find(({ id }) => indexes.has(id));
    const shift = kept ? indexes.get(kept.id)! - firstInView : 0;
    if (shift === 0) return;
    list.dataset.isShifting = '';
    list.scrollTop = offset + shift * INBOX_ROW_HEIGHT;
    delete list.dataset.isShifting;
    correctedTop.current = list.scrollTop;
  }, [rows, scrollRef]);
}

/** The rows in view that the last change took out of the list, for as long as they fade. */
function useLeavingRows(rows: GroupedInboxEvent[], shown: PlacedRow[]): PlacedRow[] {
  const [state, setState] = useState({ rows, leaving: [] as PlacedRow[] });
  if (state.rows !== rows) {
    const ids = new Set(rows.map(({ id }) => id));
    const [first = 0, last = first] = [shown[0]?.index, shown.at(-1)?.index];
    // Two more than are shown now: the list may have become shorter.
    const inView = state.rows.map((row, index) => ({ row, index, isLeaving: true })).slice(first, last + 3);
    setState({ rows, leaving: inView.filter(({ row }) => !ids.has(row.id)) });
  }
  const { leaving } = state;
  useTimeout(() => setState((now) => ({ ...now, leaving: [] })), leaving.length > 0 ? LEAVE_MS : null);

  useLayoutEffect(() => {
    for (const { row } of leaving) {
      const item = document.getElementById(row.id)?.closest('li');
      const moved = rows.find((each) => haveSamePartner(each, row));
      const movedButton = moved && document.getElementById(moved.id);
      if (item && movedButton) {
        // A call has given the row another id and place. Enter has to open the same thread as before.
        passFocus(item, movedButton);
      } else if (item?.contains(document.activeElement)) {
        // Whoever works through the open calls by keyboard goes on with the row that moves up.
        const neighbours = [item.nextElementSibling, item.previousElementSibling];
        neighbours
          .map((each) => each?.querySelector('button'))
          .find(Boolean)
          ?.focus();
      }
    }
  }, [leaving, rows]);

  return leaving;
}
