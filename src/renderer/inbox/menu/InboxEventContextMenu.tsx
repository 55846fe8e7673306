/*
 * Offers the actions for one inbox event behind an icon button. The items are a component of their
 * own, which takes its callbacks from useInboxEventActions and passes them straight to the menu
 * items, so confirming and deleting happen in that hook.
 */
import { k, t } from '@/i18n';
import { Icons } from '@/renderer/assets/icons';
import type { InboxEvent } from '@/renderer/data';
import { Menu, MenuItem } from '@/renderer/ui';
import { useInboxEventActions } from './useInboxEventActions';

type InboxEventMenuProps = { inboxEvent: InboxEvent; channelId: string };

export const InboxEventContextMenu = (props: InboxEventMenuProps) => (
  <Menu>
    <Menu.Trigger>
      <Icons.ContextMenuAlt />
    </Menu.Trigger>
    <Menu.List>
      <InboxEventMenuItems {...props} />
    </Menu.List>
  </Menu>
);

export function InboxEventMenuItems({ inboxEvent, channelId }: InboxEventMenuProps) {
  // deleteSubject is undefined when the event has no call headline, and its item is then left out.
  const { toggleResolved, deleteSubject, deleteEvent } = useInboxEventActions(inboxEvent, channelId);
  // Icon and label name the state that the click leads to, not the present one.
  const { unresolved } = inboxEvent;
  return (
    <>
      <MenuItem onClick={toggleResolved}>
        {unresolved ? <Icons.Check size={16} /> : <Icons.EventOpen size={16} />}
        {t(unresolved ? k.global_inboxEvent_markAsResolved : k.global_inboxEvent_markAsUnresolved)}
      </MenuItem>
      {deleteSubject && (
        <MenuItem critical onClick={deleteSubject}>
          <Icons.Delete size={16} />
          {t(k.global_contextButton_deleteCallHeadline_label)}
        </MenuItem>
      )}
      <MenuItem critical onClick={deleteEvent}>
        <Icons.Delete size={16} />
        {t(k.global_button_deleteEvent_label)}
      </MenuItem>
    </>
  );
}
