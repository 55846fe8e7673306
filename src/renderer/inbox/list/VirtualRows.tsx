import { defaultRangeExtractor, type Range, useVirtualizer, type Virtualizer } from '@tanstack/react-virtual';
import clsx from 'clsx';
import {
  type RefObject,
  useCallback,
  useEffect,
  useEffectEvent,
  useLayoutEffect,
  useRef,
  useState,
} from 'react';
import { useLocation } from 'react-router';
import { getRouteThread, inboxEventPath } from '@/renderer/core/paths';
import { useGuardedNavigate } from '@/renderer/store';
import { ScrollContainer, useLatestCallback, useTimeout } from '@/renderer/ui';
import type { GroupedInboxEvent } from '@/renderer/workers/inbox/inboxWorkerMessages';
import { EventRetentionHint } from '../EventRetentionHint';
import { isRowOfThread } from '../page/useThreadKeeping';
import { InboxEventListItem } from './InboxEventListItem';
import { scrollToTop } from './scrollToTop';
import styles from './VirtualRows.module.css';

type VirtualRowsProps = {
  scrollRef: RefObject<HTMLDivElement | null>;
  rows: GroupedInboxEvent[];
  channelId: string;
  hasRetentionHint: boolean;
  onRowOpened: (rowId: string) => void;
  onPlaceChange: OnPlaceChange;
};

/** With the rows that the list had until then. */
type OnPlaceChange = (scrollTop: number, rows: GroupedInboxEvent[]) => void;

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
  onPlaceChange,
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
        const kept = rows.flatMap(({ id, type }, index) =>
          type === 'activeCall' || id === focused?.dataset.listItemInboxEventTestid ? [index] : [],
        );
        return [...new Set([...kept, ...defaultRangeExtractor(range)])].sort((a, b) => a - b);
      },
      [rows, scrollRef],
    ),
  });
  const shown = virtualizer.getVirtualItems().map(({ index }): PlacedRow => ({ row: rows[index]!, index }));
  const leaving = useLeavingRows(rows, shown, scrollRef);
  useSteadyScroll(rows, scrollRef, virtualizer, onPlaceChange);
  const rowsHeight = rows.length * INBOX_ROW_HEIGHT;

  return (
    <ScrollContainer
      ref={scrollRef}
      gutter="only-when-needed"
      scrollHandler={({ currentTarget }) => onPlaceChange(currentTarget.scrollTop, rows)}
      className={clsx(hasActiveCall && styles.belowActiveCall)}
    >
      <ol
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

/**
 * Whoever has scrolled down or points at a row keeps their place: a change would move another row under the pointer. Where the
 * list can't be scrolled so far, its rows are held in place. Once the pointer has left they move on, and new ones come into view
 * in a list that was at its top.
 */
function useSteadyScroll(
  rows: GroupedInboxEvent[],
  scrollRef: RefObject<HTMLElement | null>,
  { scrollOffset, scrollDirection }: Virtualizer<HTMLDivElement, Element>,
  onPlaceChange: OnPlaceChange,
): void {
  const drawnRows = useRef(rows);
  const correctedTop = useRef<number>(undefined);
  const isFromTop = useRef(false);
  /** A row that has been put elsewhere in the list counts as left until the pointer moves, so the style sheet's word is no help. */
  const pointedId = useRef<string>(undefined);
  /** So far below their places. */
  const held = useRef(0);
  const hold = (list: HTMLElement, distance: number) => {
    held.current = distance;
    list.style.setProperty('--held', `${distance}px`);
  };

  const release = useEffectEvent((list: HTMLElement, hasLeft: boolean) => {
    if (held.current !== 0) {
      hold(list, 0);
      onPlaceChange(list.scrollTop, rows);
    }
    if (hasLeft && isFromTop.current && list.scrollTop === correctedTop.current) scrollToTop(list);
    isFromTop.current = false;
    correctedTop.current = undefined;
  });
  useEffect(() => {
    const list = scrollRef.current;
    if (!list) return;
    const onOver = ({ target }: Event) => {
      const row = target instanceof Element && target.closest<HTMLElement>('li');
      pointedId.current = row ? row.dataset.listItemInboxEventTestid : undefined;
    };
    const onLeave = () => {
      pointedId.current = undefined;
      release(list, true);
    };
    const onWheel = () => release(list, false);
    list.addEventListener('pointerover', onOver);
    list.addEventListener('pointerleave', onLeave);
    list.addEventListener('wheel', onWheel, { passive: true });
    return () => {
      list.removeEventListener('pointerover', onOver);
      list.removeEventListener('pointerleave', onLeave);
      list.removeEventListener('wheel', onWheel);
    };
  }, [scrollRef]);

  // biome-ignore lint/correctness/useExhaustiveDependencies: only a change of the rows moves them
  useLayoutEffect(() => {
    const before = drawnRows.current;
    drawnRows.current = rows;
    const list = scrollRef.current;
    if (!list || before === rows || scrollOffset === null || scrollOffset < 0) return;
    if (scrollOffset === 0 && !pointedId.current) return;
    // Not as far as rows that still fade would allow.
    const end = Math.max(0, list.firstElementChild!.clientHeight - list.clientHeight);
    // The virtualizer learns of a correction later, and takes one upwards for the user's scrolling. So it does when the browser
    // scrolls up by itself, at the end of a list that got shorter.
    const corrected = correctedTop.current ?? Number.NaN;
    const isAsCorrected = list.scrollTop <= corrected && list.scrollTop >= Math.min(corrected, end);
    const isGoingUp = scrollDirection === 'backward' && !isAsCorrected;
    // A correction would end the smooth scrolling.
    if (isGoingUp && list.scrollTop > 0) return;
    const scrolled = isGoingUp ? 0 : Math.max(scrollOffset, list.scrollTop);
    const offset = (isAsCorrected ? corrected : scrolled) - held.current;
    const pointed = before.findIndex(({ id, type }) => id === pointedId.current && type !== 'activeCall');
    const anchor = pointed >= 0 ? pointed : Math.floor(Math.max(0, offset) / INBOX_ROW_HEIGHT);
    const indexes = new Map(rows.map(({ id }, index) => [id, index]));
    const kept = before.slice(anchor).find(({ id }) => indexes.has(id));
    const shift = kept ? indexes.get(kept.id)! - anchor : 0;
    const top = offset + shift * INBOX_ROW_HEIGHT;
    const scrollTop = Math.min(Math.max(0, top), end);
    const distance = pointedId.current ? scrollTop - top : 0;
    const isInPlace = scrollTop === list.scrollTop && distance === held.current;
    if (shift === 0 && (isInPlace || !pointedId.current)) return;
    // The running call's row covers the first one in any case.
    if (offset === 0 && anchor === 0 && rows[0]?.type === 'activeCall') return;
    isFromTop.current = offset <= 0 || (isFromTop.current && isAsCorrected);
    list.dataset.isShifting = '';
    list.scrollTop = scrollTop;
    hold(list, distance);
    correctedTop.current = list.scrollTop;
    delete list.dataset.isShifting;
    // Its scroll event comes later, when the new rows would count as seen.
    onPlaceChange(top, before);
  }, [rows, scrollRef]);
}

/** The rows in view that the last change took out of the list, for as long as they fade. */
function useLeavingRows(
  rows: GroupedInboxEvent[],
  shown: PlacedRow[],
  scrollRef: RefObject<HTMLElement | null>,
): PlacedRow[] {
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

  // Whoever works through the open calls by keyboard goes on with the row that moves up.
  useLayoutEffect(() => {
    const item = leaving.length > 0 ? document.activeElement?.closest('li[inert]') : null;
    if (!item || !scrollRef.current?.contains(item)) return;
    const neighbours = [item.nextElementSibling, item.previousElementSibling];
    neighbours
      .map((each) => each?.querySelector('button'))
      .find(Boolean)
      ?.focus();
  }, [leaving, scrollRef]);

  return leaving;
}
