/*
 * Offers a menu with one item that marks the channel's unresolved calls as done. In a personal
 * channel the item starts the work directly, elsewhere it opens a dialog whose action starts it.
 * Both ways lead through `attempt` into `resolveAll`.
 */
import { k, t } from '@/i18n';
import { Icons } from '@/renderer/assets/icons';
import { amplitudeTrack } from '@/renderer/core/analytics';
import {
  type Channel,
  getUnresolvedInboxEvents,
  isPersonalChannel,
  resolveInboxEvents,
  selectRetentionCutoff,
  useAppSelector,
  useCurrentUser,
  useIsAdmin,
} from '@/renderer/store';
import { Menu, MenuItem, useConfirmDialog } from '@/renderer/ui';
import { useInboxActions } from '../useInboxActions';

type MarkAllDoneMenuProps = { channel: Channel; className?: string };

/** In a team's channel this ends everybody's open calls, so only an admin may, and is asked first. */
export function MarkAllDoneMenu({ channel, className }: MarkAllDoneMenuProps) {
  const { masterSipId: accountId, webUserId } = useCurrentUser();
  const askToConfirm = useConfirmDialog();
  const { attempt } = useInboxActions();
  const cutoffMs = useAppSelector(selectRetentionCutoff);
  const isAdmin = useIsAdmin(webUserId);
  const isPersonal = isPersonalChannel(channel);
  // A count of zero hides the menu from admins too. The return has to stay below the hooks, since
  // the count changes while the component is mounted.
  if (!channel.unresolvedCalls || !(isPersonal || isAdmin)) return null;

  // The events are fetched when the work starts, not taken from the rows on screen, so the filter
  // and the scroll position don't matter. If fetching or resolving rejects, the rest is skipped,
  // and so the tracking call is reached only after both have succeeded.
  async function resolveAll() {
    const events = await getUnresolvedInboxEvents(accountId, channel.id, cutoffMs);
    await resolveInboxEvents(accountId, channel.id, events);
    amplitudeTrack({
      name: 'Inbox All Events Resolved',
      properties: { channel_type: isPersonal ? 'private' : 'shared' },
    });
  }
  const markAllDone = () => attempt('Could not mark all inbox events as done', resolveAll);
  // Only puts the question; nothing is resolved until the dialog calls `onAction`.
  const askFirst = () =>
    askToConfirm({
      title: t(k.inbox_confirmDialog_markAllAsResolved_title),
      text: t(k.inbox_confirmDialog_markAllAsResolved_text),
      actionLabel: t(k.global_inboxEvent_markAsResolved),
      onAction: markAllDone,
    });

  return (
    <Menu>
      <Menu.Trigger dataTestId="private-inbox-markAsResolved" className={className}>
        <Icons.ContextMenuAlt size={16} />
      </Menu.Trigger>
      <Menu.List>
        <MenuItem onClick={isPersonal ? markAllDone : askFirst}>
          <Icons.Check size={16} />
          {t(k.global_inboxEvent_markAllAsResolved)}
        </MenuItem>
      </Menu.List>
    </Menu>
  );
}
