/*
 * Lists the user's channels in the given order and opens them through the guarded navigation. The
 * current path decides which item is active, and the position in the list decides which shortcut
 * an item gets. One handler serves all items, for clicks and shortcuts alike.
 */
import { useRef } from 'react';
import { useLocation } from 'react-router';
import { k, t } from '@/i18n';
import { getWebAddress, routePaths } from '@/renderer/core/paths';
import { PlatformBridge } from '@/renderer/core/platform';
import { digitShortcut, formatCombination, hotkeyFormat } from '@/renderer/core/shortcuts';
import {
  type Channel,
  isChannelRouteActive,
  isPersonalChannel,
  useGuardedNavigate,
  useHasMigrated,
} from '@/renderer/store';
import { FeatureHint, focusFirstFocusable, ScrollContainer, useLatestCallback } from '@/renderer/ui';
import styles from './Sidebar.module.css';
import { SidebarChannelItem } from './SidebarChannelItem';

/**
 * A position without a digit shortcut is formatted as an empty combination.
 */
const channelShortcut = (index: number) => formatCombination(digitShortcut(index) ?? [], hotkeyFormat);

type SidebarChannelListProps = { channels: Channel[]; isCollapsed: boolean };

export function SidebarChannelList({ channels, isCollapsed }: SidebarChannelListProps) {
  const { pathname } = useLocation();
  const navigate = useGuardedNavigate();
  // Anchor for the migration hint, which therefore appears only when there is at least one
  // channel.
  const firstItem = useRef<HTMLLIElement>(null);
  const hasMigrated = useHasMigrated();

  // Needs the current path, yet is passed to memoised items: a plain function, new at each render,
  // would redraw them all.
  const open = useLatestCallback((channel: Channel, isByKeyboard: boolean) => {
    const isOpen = isChannelRouteActive(pathname, channel);
    // The header of an open channel is already in the document and can take the focus at once. For
    // any other channel the focus is requested with the navigation, by a key that holds the
    // channel's id. A mouse click on the open channel moves no focus.
    if (isOpen && isByKeyboard) focusFirstFocusable(document.querySelector('[data-channel-header]'));
    const path = isPersonalChannel(channel) ? routePaths.personalChannel : routePaths.channel(channel.id);
    navigate(path, true, { focus: isOpen ? undefined : `channelHeader:${channel.id}` });
  });

  return (
    <ScrollContainer gutter="only-when-needed">
      <ul className={styles.list}>
        {channels.map((channel, index) => (
          <li key={channel.id} ref={index === 0 ? firstItem : undefined}>
            <SidebarChannelItem
              channel={channel}
              isActive={isChannelRouteActive(pathname, channel)}
              isCollapsed={isCollapsed}
              shortcut={channelShortcut(index)}
              onOpen={open}
            />
          </li>
        ))}
      </ul>
      {hasMigrated && channels.length > 0 && (
        <FeatureHint
          id="account-migration-channel-hint"
          headline={t(k.global_featureHint_zelpbx_migration_personal_channel_headline)}
          description={t(k.global_featureHint_zelpbx_migration_personal_channel_description)}
          image="images/upgrade-channel-feature-hint.svg"
          referenceElement={firstItem}
          link={{
            text: t(k.global_featureHint_link_label),
            onClick: () => PlatformBridge.openInBrowser(getWebAddress('channelsArticle')),
          }}
        />
      )}
    </ScrollContainer>
  );
}
