/*
 * Lays out the inbox column: a header with the filter switch, then the rows, their empty state or
 * a skeleton, and a hint while a migration runs. Rows and filter belong to the parent; the only
 * state here is `seenRows`. Scrolling in `VirtualRows` fills or clears that snapshot, and each
 * render compares the first row with it to decide whether the button to the newer rows appears.
 * `scrollRef` is shared with `VirtualRows`, which attaches it, so that this button can scroll the
 * list.
 */
import clsx from 'clsx';
import { type RefObject, useRef, useState } from 'react';
import { k, t } from '@/i18n';
import { Icons } from '@/renderer/assets/icons';
import { type Channel, type InboxViewState, isLimitedTo30Days, useAppSelector } from '@/renderer/store';
import { Button, SkipLink, Spinner } from '@/renderer/ui';
import type { GroupedInboxEvent } from '@/renderer/workers/inbox/inboxWorkerMessages';
import { BehindPlaceholder } from '../BehindPlaceholder';
import pane from '../pane.module.css';
import { InboxEmptyState } from './InboxEmptyState';
import styles from './InboxEventList.module.css';
import { InboxSkeletonList } from './InboxSkeletonRow';
import { MarkAllDoneMenu } from './MarkAllDoneMenu';
import { VirtualRows } from './VirtualRows';

type InboxEventListProps = {
  channel: Channel;
  /** None while the list of this filter hasn't come. */
  rows: GroupedInboxEvent[] | undefined;
  /**
   * Puts up the skeleton, whatever `rows` holds. While `rows` is undefined, neither the empty
   * state nor the list is drawn.
   */
  isLoading: boolean;
  filter: InboxViewState;
  onFilterChange: (filter: InboxViewState) => void;
  /**
   * Called with the row's id before `VirtualRows` navigates to its detail.
   */
  onRowOpened: (rowId: string) => void;
  contactDialogRef: RefObject<HTMLElement | null>;
};

export function InboxEventList({
  channel,
  rows,
  isLoading,
  filter,
  onFilterChange,
  onRowOpened,
  contactDialogRef,
}: InboxEventListProps) {
  const scrollRef = useRef<HTMLDivElement>(null);
  const hasRetentionHint = useAppSelector(isLimitedTo30Days);
  // Undefined for a list that hasn't come as well as for an empty one. Example for the comparison
  // below: A, B and C were seen. If D arrives on top, it isn't among them and the button appears;
  // if A goes away instead, B leads, which was seen, and no button appears.
  const firstRowId = rows?.[0]?.id;
  /** Those that the list had when it was last at its top; none while it is there. */
  const [seenRows, setSeenRows] = useState<GroupedInboxEvent[] | null>(null);
  // Setting state while rendering makes React render again at once, and the check of `seenRows`
  // ends that after one round. Without the reset, the snapshot of a list that has gone could make
  // the first row of the next one count as new.
  if (!firstRowId && seenRows) setSeenRows(null);
  // After a call or by a colleague's work, the first row may also be an old one.
  const hasNewRows = !!seenRows && !seenRows.some(({ id }) => id === firstRowId);
  const isOpenOnly = filter === 'unresolved';

  return (
    <div className={pane.pane}>
      <header className={clsx(pane.header, styles.header)}>
        <Button
          buttonType="quiet"
          buttonSize="small"
          dataTestId="inbox-filter"
          onClick={() => onFilterChange(isOpenOnly ? 'all' : 'unresolved')}
        >
          <span className={clsx(styles.filter, isOpenOnly && styles.filtered)}>
            {isOpenOnly ? <Icons.FilterFunnelActive size={16} /> : <Icons.FilterFunnel size={16} />}
            {t(isOpenOnly ? k.global_inboxEvent_unresolved_label : k.inbox_tabs_all_label)}
          </span>
        </Button>
        {hasNewRows && (
          <Button
            buttonType="primary"
            buttonSize="micro"
            data-scroll-to-top
            onClick={() => scrollToTop(scrollRef.current)}
          >
            <Icons.NavigateUp size={12} />
            {t(k.inbox_newEvents_button_label)}
          </Button>
        )}
        <MarkAllDoneMenu channel={channel} className={styles.menu} />
      </header>
      <div className={pane.body}>
        <SkipLink
          className={styles.skipLink}
          label={t(k.inbox_skipLink_label)}
          getTarget={() => contactDialogRef.current}
        />
        <BehindPlaceholder placeholder={isLoading && <InboxSkeletonList />}>
          {rows?.length === 0 && <InboxEmptyState filter={filter} hasRetentionHint={hasRetentionHint} />}
          {!!rows?.length && (
            <VirtualRows
              scrollRef={scrollRef}
              rows={rows}
              channelId={channel.id}
              hasRetentionHint={hasRetentionHint}
              onRowOpened={onRowOpened}
              onScroll={({ currentTarget: { scrollTop } }) =>
                setSeenRows((seen) => (scrollTop <= 0 ? null : (seen ?? rows)))
              }
            />
          )}
        </BehindPlaceholder>
      </div>
      <MigrationHint />
    </div>
  );
}

/**
 * Skips the animation for users who have asked their system for less motion. Without an element it
 * does nothing.
 */
function scrollToTop(element: HTMLElement | null) {
  const isStill = matchMedia('(prefers-reduced-motion: reduce)').matches;
  element?.scrollTo({ top: 0, behavior: isStill ? 'instant' : 'smooth' });
}

/**
 * Draws nothing without a status or once it is 'COMPLETED'; any other status keeps the spinner.
 */
function MigrationHint() {
  const status = useAppSelector((state) => state.zelPbxAccountMigrationStatus.inboxMigrationStatus);
  if (!status || status === 'COMPLETED') return null;
  return (
    <div className={styles.migration}>
      <Spinner />
      {t(k.inbox_zelpbxMigration_hint)}
    </div>
  );
}
