/*
 * Draws one channel of the sidebar as a button that acts as a link, with badges for waiting and
 * unresolved calls and a mark when the user is dialed out. The waiting calls come from the query
 * cache, the unresolved ones from the channel object, and opening is left to the parent. The
 * badges are hidden from screen readers, which get the same facts as one description. Where
 * dialing in can be toggled, a context menu is wrapped around the item.
 */
import { useQuery } from '@tanstack/react-query';
import { memo } from 'react';
import { k, t } from '@/i18n';
import { Icons } from '@/renderer/assets/icons';
import type { Channel } from '@/renderer/store';
import { ChannelIcon, ContextMenu, MenuItem, MenuList, ShortcutTooltip } from '@/renderer/ui';
import { channelAnalyticsQuery } from '../statistics/channelAnalytics';
import { useChannelDialIn } from '../useChannelDialIn';
import { useHasContactCenterAnalytics } from '../useHasContactCenterAnalytics';
import styles from './SidebarChannelItem.module.css';

const MAX_COUNT = 99;
/**
 * 99 stays 99, while 100 becomes "99+". The spoken description and the tooltip carry the exact
 * count.
 */
const formatCount = (count: number) => (count > MAX_COUNT ? `${MAX_COUNT}+` : count);

type SidebarChannelItemProps = {
  channel: Channel;
  isActive: boolean;
  isCollapsed: boolean;
  shortcut: string;
  /**
   * The flag is true for the shortcut and for a click with a `detail` of 0, which is one made by
   * keyboard. The function should keep its identity between renders, or the memo below is of no
   * use.
   */
  onOpen: (channel: Channel, isByKeyboard: boolean) => void;
};

export const SidebarChannelItem = memo(function SidebarChannelItem(props: SidebarChannelItemProps) {
  const { channel, isActive, isCollapsed, shortcut, onOpen } = props;
  const { isDialedIn, toggleDialIn } = useChannelDialIn(channel);
  const waitingCalls = useWaitingCalls(channel);
  const openCalls = channel.unresolvedCalls;
  const name = channel.getName();
  // An undefined state is not the same as dialed out: it mutes the item, but adds neither the mark
  // nor the spoken text.
  const isDialedOut = isDialedIn === false;
  // Entries that do not apply are false and are filtered out. Three waiting calls, none unresolved
  // and a dialed-in user leave just the first text; with no text at all the attribute is omitted.
  const spokenBadges = [
    waitingCalls > 0 && `${t(k.channelAnalytics_waitingCalls_label)}: ${waitingCalls}`,
    openCalls > 0 && `${t(k.global_inboxEvent_unresolved_label)}: ${openCalls}`,
    isDialedOut && t(k.global_description_dialedOut),
  ];

  // Unresolved calls show their number only on the active channel and a bare dot on the others.
  // Waiting calls lose their badge in the collapsed sidebar, where the tooltip names them instead,
  // as in "Sales [3]".
  const item = (
    <ShortcutTooltip
      label={waitingCalls > 0 ? `${name} [${waitingCalls}]` : name}
      shortcut={shortcut}
      onShortcut={() => onOpen(channel, true)}
      showTooltip={isCollapsed}
    >
      {/* biome-ignore lint/a11y/useSemanticElements: a real link would lead on without the guard for unsaved changes. */}
      <button
        type="button"
        role="link"
        aria-description={spokenBadges.filter(Boolean).join(', ') || undefined}
        aria-current={isActive ? 'page' : undefined}
        className={styles.item}
        data-collapsed={isCollapsed || undefined}
        data-muted={!isDialedIn || undefined}
        onClick={({ detail }) => onOpen(channel, detail === 0)}
      >
        <ChannelIcon
          icon={channel.getIcon()}
          isActive={isActive}
          hasBackground={false}
          className={styles.icon}
        />
        <span className={isCollapsed ? 'sr-only' : styles.name}>{name}</span>
        {!isCollapsed && waitingCalls > 0 && (
          <span aria-hidden className={styles.waiting} data-dialed-out={isDialedOut || undefined}>
            {formatCount(waitingCalls)}
          </span>
        )}
        {openCalls > 0 && (
          <span aria-hidden className={isActive ? styles.missed : styles.dot} data-sidebar-badge="">
            {isActive && formatCount(openCalls)}
          </span>
        )}
        {isDialedOut && (
          <Icons.ChannelLoggedOut
            size={16}
            className={styles.dialedOut}
            data-sidebaritem-dialin-icon={name}
          />
        )}
      </button>
    </ShortcutTooltip>
  );
  if (!toggleDialIn) return item;

  return (
    <ContextMenu>
      <ContextMenu.Trigger>{item}</ContextMenu.Trigger>
      <MenuList align="start">
        <MenuItem onClick={toggleDialIn}>
          {t(isDialedIn ? k.channel_dialOut_button_label : k.channel_dialIn_button_label)}
        </MenuItem>
      </MenuList>
    </ContextMenu>
  );
});

/** Also keeps the channel's figures in the cache, where pushed events find them. */
function useWaitingCalls(channel: Channel): number {
  const enabled = useHasContactCenterAnalytics([channel]);
  const { data } = useQuery({
    ...channelAnalyticsQuery(channel.id),
    enabled,
    // Narrowed to the one figure, so that changes of the other cached figures do not redraw the
    // item.
    select: ({ waitingCalls }) => waitingCalls,
  });
  // A disabled query can still return what is cached, so the flag is checked again. Figures not
  // yet loaded count as 0.
  return (enabled && data) || 0;
}
