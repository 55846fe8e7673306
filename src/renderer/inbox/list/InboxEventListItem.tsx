/*
 * Draws one row of the inbox as a button inside a context menu, with the hover menu beside it. The
 * contact is looked up first, and a skeleton stands in until that is done; title, subtitle and
 * menus then build on the row and the contact. A click hands both the row and the contact's id to
 * `onOpen`, which navigates. The only state of its own is whether pointer or focus is in the row,
 * and that decides if the hover menu is mounted.
 */
import clsx from 'clsx';
import { memo, useState } from 'react';
import { k, t } from '@/i18n';
import { ContactContextMenuItems } from '@/renderer/contacts/menus/ContactContextMenuItems';
import { useContactById } from '@/renderer/contacts/useContactById';
import { displayTitleFor } from '@/renderer/core/crm/displayTitleFor';
import { useAppSelector, useCurrentUser } from '@/renderer/store';
import { ContextMenu, MenuList, MissedCallsBadge } from '@/renderer/ui';
import type { GroupedInboxEvent } from '@/renderer/workers/inbox/inboxWorkerMessages';
import { CallStatusIcon } from '../outcome/CallStatusIcon';
import { getInboxEventLabel } from '../outcome/callOutcome';
import { PartnerAvatar } from '../PartnerAvatar';
import pane from '../pane.module.css';
import { InboxEventHoverMenu } from './InboxEventHoverMenu';
import styles from './InboxEventListItem.module.css';
import { InboxSkeletonRow } from './InboxSkeletonRow';

type InboxEventListItemProps = {
  row: GroupedInboxEvent;
  channelId: string;
  isCurrent: boolean;
  onOpen: (row: GroupedInboxEvent, contactId: string | undefined) => void;
};

/**
 * Further topics are dropped without a sign: of five, the first three are joined.
 */
const MAX_TOPICS = 3;

/**
 * Thanks to `memo`, a render of the list redraws only rows whose props differ. That holds only
 * while `onOpen` and the `row` objects keep their identity; a new function for each render would
 * redraw them all.
 */
export const InboxEventListItem = memo(function InboxEventListItem({
  row,
  channelId,
  isCurrent,
  onOpen,
}: InboxEventListItemProps) {
  const region = useCurrentUser().getPhoneNumberRegion();
  const hasCallHeadline = useAppSelector((state) => !!state.featureFlags.hasCallHeadline);
  const { contact, isLoading } = useContactById(row.contactId);
  // Pointer and focus share this flag, so each handler for leaving checks the other one. When the
  // pointer leaves, it stays set while something inside has visible focus; on blur, while the
  // focus stays within the row or the pointer is still over it. Without that, a mouse drifting
  // away would take the buttons from someone using the keyboard.
  const [isVisited, setIsVisited] = useState(false);
  if (isLoading) return <InboxSkeletonRow />;

  // Hooks have to stay above the early return, or their number would change between renders once
  // the contact has loaded.
  const { title, subTitle } = displayTitleFor(row.e164Number, contact, null, region);
  // The running call doesn't get the hover menu. Other rows mount it only when visited, so resting
  // rows don't run its hooks.
  const hasActions = isVisited && row.type !== 'activeCall';

  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: only watches pointer and focus; the controls are inside
    <div
      className={clsx(styles.row, row.unresolvedCalls > 0 && styles.open, hasActions && styles.withActions)}
      onPointerMove={() => setIsVisited(true)}
      onPointerLeave={({ currentTarget }) => setIsVisited(currentTarget.matches(':has(:focus-visible)'))}
      onFocus={() => setIsVisited(true)}
      onBlur={({ currentTarget, relatedTarget }) =>
        setIsVisited(currentTarget.contains(relatedTarget) || currentTarget.matches(':hover'))
      }
    >
      <ContextMenu>
        <ContextMenu.Trigger>
          <button
            type="button"
            id={row.id}
            className={styles.link}
            aria-current={isCurrent || undefined}
            onClick={() => onOpen(row, contact?.id)}
          >
            <span className={styles.avatar}>
              <PartnerAvatar contact={contact} phoneNumber={row.e164Number} />
            </span>
            <span className={clsx(pane.oneLine, styles.title)}>{title}</span>
            <span className={clsx(pane.oneLine, styles.subTitle)}>
              {contact ? subTitle : t(k.global_text_contactUnknown)}
            </span>
            <span className={styles.date}>{row.formattedDate}</span>
            <span className={styles.time}>{row.formattedTime}</span>
            <span className={styles.info}>
              <CallStatusIcon call={row.call} />
              <span className={clsx(pane.oneLine, styles.text)}>{getInfoText(row, hasCallHeadline)}</span>
              <MissedCallsBadge missedCalls={row.unresolvedCalls} />
            </span>
          </button>
        </ContextMenu.Trigger>
        <MenuList align="start">
          <ContactContextMenuItems
            contact={contact}
            phoneNumber={row.call.remotePhoneNumber}
            favoritesStartingPoint="Inbox"
            contactCreationStartingPoint="Inbox"
          />
        </MenuList>
      </ContextMenu>
      {hasActions && (
        <InboxEventHoverMenu
          row={row}
          channelId={channelId}
          contact={contact}
          title={title}
          className={styles.actions}
        />
      )}
    </div>
  );
});

/** What the call was about where AI knows, else how it went. */
function getInfoText(row: GroupedInboxEvent, hasCallHeadline: boolean): string {
  // Without documentation both are undefined, and the text falls through to the label at the end.
  const { callHeadline, summary } = row.documentation ?? {};
  // With the flag off, or a headline that is empty or not successful, the topics get their turn.
  if (hasCallHeadline && callHeadline?.status === 'success' && callHeadline.headline)
    return callHeadline.headline;
  // An empty list of topics counts as none; joining it would leave the row without text.
  if (summary?.status === 'success' && summary.topics?.length)
    return summary.topics.slice(0, MAX_TOPICS).join(' • ');
  return getInboxEventLabel(row);
}
