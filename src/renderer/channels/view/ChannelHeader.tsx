/*
 * Draws the top of a channel's page: its name, the switch for dialing in, the settings button, the
 * tabs and the facts. The selected tab comes from the parent, and a click on another one goes back
 * up through `onTabChange`, so nothing here remembers it. The header also takes the keyboard focus
 * when a request for its channel is waiting, and handles Escape from its controls.
 */
import { memo, useEffect, useRef } from 'react';
import { k, t } from '@/i18n';
import { Icons } from '@/renderer/assets/icons';
import { amplitudeTrack } from '@/renderer/core/analytics';
import { consumeFocusRequest } from '@/renderer/core/focusRequests';
import { PlatformBridge } from '@/renderer/core/platform';
import {
  type Channel,
  type ChannelViewState,
  isContactCenterChannel,
  isSharedChannel,
  setCurrentSlideover,
  useAppDispatch,
  useHasMigrated,
} from '@/renderer/store';
import {
  ButtonSize,
  ButtonType,
  FeatureHint,
  focusFirstFocusable,
  IconButton,
  Tabs,
  useEscapeToCurrentNavItem,
} from '@/renderer/ui';
import { useAvailableCount } from '../availability/MemberInfosProvider';
import { useChannelDialIn } from '../useChannelDialIn';
import { ChannelDialInToggle } from './ChannelDialInToggle';
import { ChannelFacts } from './ChannelFacts';
import styles from './ChannelHeader.module.css';
import { ConversationIntelligenceHint } from './ConversationIntelligenceHint';

type ChannelHeaderProps = {
  channel: Channel;
  selectedTab: ChannelViewState;
  onTabChange: (tab: string) => void;
};

/**
 * The memo skips a render only while all three props are identical. A parent that passes a new
 * `onTabChange` each time would undo it.
 */
export const ChannelHeader = memo(function ChannelHeader({
  channel,
  selectedTab,
  onTabChange,
}: ChannelHeaderProps) {
  const dispatch = useAppDispatch();
  const header = useRef<HTMLElement>(null);
  const heading = useRef<HTMLHeadingElement>(null);
  // The switch below needs both values: a private channel has no toggleDialIn, and for the others
  // isDialedIn is undefined until the settings are known. Showing it earlier would claim a state
  // that may be wrong.
  const { isDialedIn, toggleDialIn } = useChannelDialIn(channel);
  const leadBackOnEscape = useEscapeToCurrentNavItem(heading);
  const channelId = channel.id;

  // The request's name contains the channel id, so one made for another channel isn't answered
  // here. The effect runs again when the id changes, since the header can stay mounted while the
  // user moves between channels.
  useEffect(() => {
    if (!consumeFocusRequest(`channelHeader:${channelId}`)) return;
    // To move the focus at once would force the layout into the click's task.
    requestAnimationFrame(() => focusFirstFocusable(header.current));
  }, [channelId]);

  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: it only hears the Escape of the controls inside.
    <header ref={header} className={styles.header} data-channel-header="" onKeyDown={leadBackOnEscape}>
      <div className={styles.title}>
        <h1 ref={heading} tabIndex={-1}>
          {channel.getName()}
        </h1>
        {toggleDialIn && isDialedIn !== undefined && (
          <ChannelDialInToggle
            key={channelId}
            dialedIn={isDialedIn}
            onToggle={toggleDialIn}
            personal={channel.channelType === 'personal'}
          />
        )}
        <IconButton
          icon={<Icons.Edit />}
          ariaLabel={t(k.channelHeader_channelSettings_button_ariaLabel)}
          buttonType={ButtonType.QUIET}
          buttonSize={ButtonSize.SMALL}
          data-channel-settings-trigger=""
          onClick={() => dispatch(setCurrentSlideover({ type: 'channelSettings', params: { channelId } }))}
        />
      </div>
      <ConversationIntelligenceHint channelId={channelId} />
      <div className={styles.tabs}>
        <ChannelTabs channel={channel} selectedTab={selectedTab} onTabChange={onTabChange} />
        <ChannelFacts channel={channel} />
      </div>
    </header>
  );
});

/**
 * Shared channels and contact centers get the tab for availability, the others get favorites in
 * its place. The hint about the migration is narrower: it needs a migrated account, a shared
 * channel and the availability tab open.
 */
function ChannelTabs({ channel, selectedTab, onTabChange }: ChannelHeaderProps) {
  const availableCount = useAvailableCount();
  // The hint is anchored to the label inside the tab. Channels without that tab leave the ref
  // null, and they show no hint.
  const availabilityLabel = useRef<HTMLSpanElement>(null);
  const hasMigrated = useHasMigrated();
  const isShared = isSharedChannel(channel);
  const isContactCenter = isContactCenterChannel(channel);

  // The tab changes first, then the click is tracked. In a contact center one click sends two
  // events, the general one and one that carries the channel id.
  function changeTab(tab: string) {
    onTabChange(tab);
    amplitudeTrack({ name: 'Inbox Tab Clicked', properties: { tab } });
    if (!isContactCenter) return;
    amplitudeTrack({
      name: 'Contact Center Used',
      properties: { channel_id: channel.id, action: 'tab_clicked' },
    });
  }

  return (
    <>
      <Tabs
        value={selectedTab}
        onValueChange={changeTab}
        ariaLabel={t(k.channelHeader_channelViewTabs_ariaLabel)}
      >
        <Tabs.Tab value="inbox">{t(k.channelHeader_tab_callList)}</Tabs.Tab>
        {isShared || isContactCenter ? (
          <Tabs.Tab value="availability">
            <span
              ref={availabilityLabel}
            >{`${t(k.channelHeader_tab_availability)} [${availableCount}]`}</span>
          </Tabs.Tab>
        ) : (
          <Tabs.Tab value="favorites">{t(k.home_title_favorites)}</Tabs.Tab>
        )}
      </Tabs>
      {hasMigrated && isShared && selectedTab === 'availability' && (
        <FeatureHint
          id="account-migration-availability-hint"
          after="account-migration-channel-hint"
          headline={t(k.global_featureHint_zelpbx_migration_availability_headline)}
          description={t(k.global_featureHint_zelpbx_migration_availability_description)}
          referenceElement={availabilityLabel}
          placement="bottom-start"
          link={{
            text: t(k.global_featureHint_link_label),
            // The address is itself a translated text, so each language can lead to its own page.
            onClick: () =>
              PlatformBridge.openInBrowser(t(k.global_featureHint_zelpbx_migration_availability_link_url)),
          }}
        />
      )}
    </>
  );
}
