/*
 * Draws conversation starters, the pinned ones above the open ones, and lets the user open the
 * call they came from, pin them or delete them. `groupSmallTalk` sorts and limits the entries, and
 * each is drawn with the event and channel that it belongs to. The items keep no state: pinning
 * and deleting write to the event's document, and the list changes when its parent passes the
 * changed events.
 */
import clsx from 'clsx';
import { k, t } from '@/i18n';
import { Icons, SolidIcons } from '@/renderer/assets/icons';
import { formatDateTimeLabel } from '@/renderer/core/formats';
import { toE164 } from '@/renderer/core/numbers/phoneNumbers';
import { inboxEventPath } from '@/renderer/core/paths';
import {
  deleteSmallTalkItem,
  updateSmallTalkItem,
  useCurrentUser,
  useGuardedNavigate,
} from '@/renderer/store';
import { ButtonSize, ButtonType, Divider, IconButton } from '@/renderer/ui';
import { useInboxActions } from '../useInboxActions';
import styles from './SmallTalkList.module.css';
import { type ChannelInboxEvent, groupSmallTalk, type SmallTalkEntry } from './smallTalkEntries';

type SmallTalkListProps = {
  events: readonly ChannelInboxEvent[];
  /**
   * Absent or 0 means no limit. Pinned items don't count towards it.
   */
  limitUnpinnedItems?: number;
  contactId?: string;
};

export function SmallTalkList({ events, limitUnpinnedItems, contactId }: SmallTalkListProps) {
  const { pinned, open } = groupSmallTalk(events, limitUnpinnedItems);
  // The key doesn't depend on the group. An item that is pinned therefore keeps its element and
  // only moves within the list.
  const renderItem = (entry: SmallTalkEntry) => (
    <SmallTalkItem
      key={`${entry.channelId}/${entry.inboxEvent.id}/${entry.smallTalkItem.id}`}
      {...entry}
      contactId={contactId}
    />
  );
  // Drawn only between two groups that both have items. Otherwise this is `false`, which React
  // leaves out.
  const divider = pinned.length > 0 && open.length > 0 && <Divider key="divider" />;
  // One list of children, so that an item keeps the focus when it is pinned.
  return <div className={styles.list}>{[...pinned.map(renderItem), divider, ...open.map(renderItem)]}</div>;
}

function SmallTalkItem({
  smallTalkItem,
  inboxEvent,
  channelId,
  contactId,
}: SmallTalkEntry & { contactId?: string }) {
  const user = useCurrentUser();
  const navigate = useGuardedNavigate();
  const { attempt, confirmDeletion } = useInboxActions();
  const { id, topic, description, pinned } = smallTalkItem;
  // Names the event's document. The starter is one item within it, so both writes need this and
  // the item's own id.
  const identifier = { accountId: user.masterSipId, channelId, docId: inboxEvent.id };

  // Opens the thread of the call in the inbox, with the event's id in the query. Without a
  // `contactId` the path has only the event and its number to go by.
  function navigateToThread() {
    // The user's region is needed to read a number that is written without a country code.
    const number = toE164(inboxEvent.call.remotePhoneNumber, user.getPhoneNumberRegion());
    const query = new URLSearchParams({ eventId: inboxEvent.id });
    const path = inboxEventPath(channelId, inboxEvent.id, number, contactId, query);
    // `useThreadKeeping` takes "contactDetail" as a request for this thread. It then stays open
    // even if the filtered list has no row for it, and the filter is widened to "all" if
    // necessary. Without this state the inbox could lead on to its first row instead.
    navigate(path, false, { state: { from: 'contactDetail' } });
  }

  // Pinning runs at once through `attempt`, while deleting goes through `confirmDeletion` with a
  // question first. The pin's icon and label follow `pinned` from the props, so they change only
  // with the event.
  return (
    <div className={clsx(styles.item, pinned && styles.pinned)}>
      <button type="button" className={styles.text} onClick={navigateToThread}>
        <span className={styles.topic}>{topic}</span>
        {description}
      </button>
      <div className={styles.footer}>
        <span className={styles.date}>
          {formatDateTimeLabel(user.getLocale(), inboxEvent.call.startedAt.toDate(), true)}
        </span>
        <IconButton
          buttonType={ButtonType.QUIET}
          buttonSize={ButtonSize.MICRO}
          icon={pinned ? <SolidIcons.Pin size={16} /> : <Icons.Pin size={16} />}
          ariaLabel={t(pinned ? k.callSmallTalkItem_unpin_alt : k.callSmallTalkItem_pin_alt)}
          onClick={() =>
            attempt('Could not pin the conversation starter', () =>
              updateSmallTalkItem(identifier, id, { pinned: !pinned }),
            )
          }
        />
        <IconButton
          buttonType={ButtonType.QUIET}
          buttonSize={ButtonSize.MICRO}
          icon={<Icons.Delete size={16} />}
          ariaLabel={t(k.callSmallTalkItem_delete_alt)}
          onClick={() =>
            confirmDeletion(
              t(k.callSmallTalkItem_confirmDialog_delete_text),
              'Could not delete the conversation starter',
              () => deleteSmallTalkItem(identifier, id),
            )
          }
        />
      </div>
    </div>
  );
}
