/*
 * Shows one thread: a header, and below it the calls under day headings in a scrolling list. The
 * events from the inbox list pass through `useThreadItems`, which returns the thread's events, the
 * items to draw and the ref for loading more. Without events the body stays blank until the thread
 * is known to be complete; only then does the empty state appear.
 */
import { memo } from 'react';
import { k, t } from '@/i18n';
import { ThreadEmptyIllustration } from '@/renderer/assets/illustrations';
import type { ContactRecord } from '@/renderer/core/crm/contactRecord';
import { dayLabel } from '@/renderer/core/formats';
import type { InboxEvent } from '@/renderer/data';
import { isLimitedTo30Days, isRetentionNever, useAppSelector, useCurrentUser } from '@/renderer/store';
import { useDialOrTransfer } from '@/renderer/telephony/react';
import { EmptyState, ScrollContainer, useNow } from '@/renderer/ui';
import { EventRetentionHint } from '../EventRetentionHint';
import { isRunningCall } from '../outcome/callOutcome';
import pane from '../pane.module.css';
import { useToggleDone } from '../useToggleDone';
import { ThreadEvent } from './event/ThreadEvent';
import { THREAD_STARTING_POINT, ThreadHeader } from './header/ThreadHeader';
import styles from './ThreadView.module.css';
import { useThreadItems } from './useThreadItems';

type ThreadViewProps = {
  channelId: string;
  contact?: ContactRecord;
  /** None for an anonymous call. */
  phoneNumbers: string[];
  /** The thread's events as far as the inbox list holds them. */
  events: InboxEvent[];
  /**
   * Like the arrays above, it must keep its identity between renders, or the `memo` below can't
   * skip them.
   */
  onBack: () => void;
};

/** All calls with one contact or number in one channel, newest first. */
export const ThreadView = memo(function ThreadView({
  channelId,
  contact,
  phoneNumbers,
  events: givenEvents,
  onBack,
}: ThreadViewProps) {
  const toggleDone = useToggleDone(channelId);
  const hasRetentionHint = useAppSelector(isLimitedTo30Days);
  // From here on `events` means the hook's list and not the prop, which is renamed for that.
  const { events, isComplete, visibleItems, hasMore, loadMoreRef } = useThreadItems(
    channelId,
    givenEvents,
    phoneNumbers,
  );
  // A running call can't be marked as done. If no ended call is left, the header gets no toggle at
  // all, though `isOpen` still looks at running calls too.
  const endedEvents = events.filter(({ call }) => !isRunningCall(call));

  // With a contact the header gets the number of the first event, which is undefined in an empty
  // thread; without one it gets the thread's first number or the word `anonymous`. The retention
  // hint explains why the list ends, so it waits until nothing more can be loaded and never stands
  // next to the sentinel.
  return (
    <div className={pane.pane}>
      <ThreadHeader
        channelId={channelId}
        contact={contact}
        phoneNumber={contact ? events[0]?.call.remotePhoneNumber : (phoneNumbers[0] ?? 'anonymous')}
        isOpen={events.some(({ unresolved }) => unresolved)}
        onToggleDone={endedEvents.length > 0 ? () => toggleDone(endedEvents) : undefined}
        onBack={onBack}
      />
      <div className={pane.body}>
        {events.length === 0 ? (
          isComplete && <EmptyThread channelId={channelId} contact={contact} />
        ) : (
          <ScrollContainer gutter="right" className={styles.scroller}>
            <ol className={styles.items}>
              {visibleItems.map((item) =>
                item.type === 'HEADER' ? (
                  <DayHeader key={item.day} day={item.day} />
                ) : (
                  <ThreadEvent
                    key={item.event.id}
                    event={item.event}
                    channelId={channelId}
                    contact={contact}
                  />
                ),
              )}
            </ol>
            {hasMore && <div ref={loadMoreRef} className={styles.sentinel} />}
            {!hasMore && hasRetentionHint && <EventRetentionHint className={styles.retention} />}
          </ScrollContainer>
        )}
      </div>
    </div>
  );
});

function DayHeader({ day }: { day: number }) {
  const locale = useCurrentUser().getLocale();
  // Read here and not in the parent, so that a change of the time renders the headings again and
  // not the whole thread.
  const { now } = useNow();
  return (
    <li className={styles.day} data-header-type="day">
      <h2>{dayLabel(locale, day, now)}</h2>
    </li>
  );
}

function EmptyThread({ channelId, contact }: Pick<ThreadViewProps, 'channelId' | 'contact'>) {
  const { dial, dialType, isValid } = useDialOrTransfer(channelId);
  const storesNothing = useAppSelector(isRetentionNever);
  // Only a contact's first number is offered. A thread of a bare number or an anonymous call has
  // no contact, so its empty state comes without the action.
  const number = contact?.phoneNumbers[0]?.e164;
  // Whoever is on the line already can't be called, nor be transferred to themselves.
  const canCall = number && isValid(number, contact);
  return (
    <EmptyState
      hasBackground={false}
      image={<ThreadEmptyIllustration />}
      title={t(
        storesNothing
          ? k.contactDetail_title_emptyStateCallHistory_never_save
          : k.threadView_title_emptyState,
      )}
      text={t(storesNothing ? k.callList_text_emptyState_never_save : k.threadView_text_emptyState)}
      action={
        canCall
          ? {
              text: t(k.threadView_action_emptyState),
              onClick: () => dial(dialType, number, contact, THREAD_STARTING_POINT),
            }
          : undefined
      }
    />
  );
}
