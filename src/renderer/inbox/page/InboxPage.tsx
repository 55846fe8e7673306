/*
 * Lays out a channel's inbox as two sections, the list and the open thread. The route decides
 * which thread is open, the settings in the store which filter applies. Rows come from
 * useInboxRows, the running call's row is added, and the result goes to the list, to the thread
 * and to the hooks for focus and for keeping a thread open. Loading, outdated and not yet drawn
 * rows are told apart, since each holds back a different part of the page.
 */
import { type RefObject, useDeferredValue, useLayoutEffect, useMemo, useRef, useState } from 'react';
import { useLocation } from 'react-router';
import { k, t } from '@/i18n';
import { getRouteThread } from '@/renderer/core/paths';
import {
  type Channel,
  type InboxViewState,
  setInboxViewState,
  useAppDispatch,
  useAppSelector,
} from '@/renderer/store';
import { BehindPlaceholder } from '../BehindPlaceholder';
import { InboxEventList } from '../list/InboxEventList';
import { ThreadRoutes } from '../thread/ThreadRoutes';
import { ThreadSkeleton } from '../thread/ThreadSkeleton';
import { mergeActiveCallRow } from './activeCallRow';
import styles from './InboxPage.module.css';
import { useActiveCallRow } from './useActiveCallRow';
import { useInboxFocus } from './useInboxFocus';
import { useInboxRows } from './useInboxRows';
import { useThreadKeeping } from './useThreadKeeping';

type InboxPageProps = { channel: Channel };

/** Up to this width the thread covers the list. The style sheets ask their container for the same. */
const TWO_COLUMN_BREAKPOINT = 755;

/** The inbox tab of one channel; another channel needs another key. */
export function InboxPage({ channel }: InboxPageProps) {
  const channelId = channel.id;
  const dispatch = useAppDispatch();
  const pageRef = useRef<HTMLDivElement>(null);
  const isNarrow = useIsNarrow(pageRef);
  const thread = getRouteThread(useLocation().pathname);
  // The filter is kept per channel; one without an entry shows all.
  const filter = useAppSelector(
    ({ settings }) => settings.inboxViewState.find((entry) => entry.channelId === channelId)?.value ?? 'all',
  );
  const setFilter = (value: InboxViewState) => dispatch(setInboxViewState({ channelId, value }));

  const { rows, hasRows, isCurrent, isLoading } = useInboxRows(channelId, filter);
  // Needs the rows, because the row of an ended call stays until they hold its event.
  const activeRow = useActiveCallRow(channelId, filter, rows);
  const listedRows = useMemo(() => mergeActiveCallRow(rows, activeRow), [rows, activeRow]);
  // Unlike the listed rows, these keep the partner's own row. With rows A and B and a running call
  // with B, the list shows the call and A, while the thread gets the call, A and B.
  const allRows = useMemo(() => (activeRow ? [activeRow, ...rows] : rows), [rows, activeRow]);
  // The first thread opens a task after the first rows are drawn; together they would hold up the page.
  const areRowsDrawn = useDeferredValue(hasRows);
  // The rows stay undefined until they are current and drawn, which keeps "not known yet" apart
  // from an empty inbox.
  const endThreadRequest = useThreadKeeping({
    channelId,
    rows: isCurrent && areRowsDrawn ? allRows : undefined,
    filter,
    showAll: () => setFilter('all'),
    isNarrow,
  });
  const focus = useInboxFocus(channelId, listedRows, isNarrow, isLoading);

  // The data attribute has to be undefined rather than false, as React would write out "false" and
  // a selector for its mere presence would still match.
  return (
    <div ref={pageRef} className={styles.page} data-has-thread={(thread && !isLoading) || undefined}>
      <section
        ref={focus.listRef}
        className={styles.list}
        aria-label={t(k.inbox_list_ariaLabel)}
        aria-busy={isLoading || !isCurrent}
        tabIndex={-1}
        onKeyDown={focus.onListKeyDown}
      >
        <InboxEventList
          channel={channel}
          rows={isCurrent ? listedRows : undefined}
          isLoading={isLoading}
          filter={filter}
          onFilterChange={(value) => {
            // Choosing a filter by hand ends the thread request first; showAll above changes the
            // filter without that.
            endThreadRequest();
            setFilter(value);
          }}
          onRowOpened={focus.onRowOpened}
          contactDialogRef={focus.threadRef}
        />
      </section>
      <section
        ref={focus.threadRef}
        className={styles.thread}
        aria-label={t(k.inbox_contactDialog_ariaLabel)}
        tabIndex={-1}
        onKeyDown={focus.onThreadKeyDown}
      >
        <BehindPlaceholder placeholder={isLoading && <ThreadSkeleton />}>
          {thread && areRowsDrawn && (
            <ThreadRoutes thread={thread} channelId={channelId} rows={allRows} onBack={focus.backToList} />
          )}
        </BehindPlaceholder>
      </section>
    </div>
  );
}

/** True until the browser has laid the page out: measuring at once would force that into the click's task. */
function useIsNarrow(ref: RefObject<HTMLElement | null>): boolean {
  const [isNarrow, setIsNarrow] = useState(true);
  useLayoutEffect(() => {
    const element = ref.current;
    if (!element) return;
    // Runs after layout, so measuring is cheap here. A width of exactly 755 still counts as
    // narrow.
    const observer = new ResizeObserver(() =>
      setIsNarrow(element.getBoundingClientRect().width <= TWO_COLUMN_BREAKPOINT),
    );
    // Observing also reports the initial size, so the first real value comes without any resize.
    observer.observe(element);
    return () => observer.disconnect();
  }, [ref]);
  return isNarrow;
}
