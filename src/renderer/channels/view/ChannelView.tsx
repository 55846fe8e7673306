import { useDeferredValue, useEffect, useRef } from 'react';
import { useParams } from 'react-router';
import { PERSONAL_CHANNEL_ROUTE_ID, routePaths } from '@/renderer/core/paths';
import {
  type Channel,
  type ChannelViewState,
  isPersonalChannel,
  setChannelViewState,
  useAppDispatch,
  useAppSelector,
  useCurrentUser,
  useGuardedNavigate,
} from '@/renderer/store';
import {
  ErrorBoundary,
  lazyView,
  Skeleton,
  useEscapeToCurrentNavItem,
  useLatestCallback,
} from '@/renderer/ui';
import { MemberInfosProvider } from '../availability/MemberInfosProvider';
import { useHasContactCenterAnalytics } from '../useHasContactCenterAnalytics';
import { AppExtensionChannelBanner } from './AppExtensionChannelBanner';
import { ChannelHeader } from './ChannelHeader';
import styles from './ChannelView.module.css';
import { useRememberLastVisitedChannel } from './lastVisitedChannel';
import { Redirect } from './Redirect';

const InboxPage = lazyView(async () => (await import('@/renderer/inbox/page/InboxPage')).InboxPage);
const AvailabilityTab = lazyView(
  async () => (await import('../availability/AvailabilityTab')).AvailabilityTab,
);
const FavoritesTab = lazyView(
  async () => (await import('@/renderer/contacts/favorites/FavoritesTab')).FavoritesTab,
);

const TABS: ChannelViewState[] = ['inbox', 'availability', 'favorites'];

/** The channel that the route names. */
export function ChannelView() {
  const { id: routeId = PERSONAL_CHANNEL_ROUTE_ID } = useParams();
  const isPersonalRoute = routeId === PERSONAL_CHANNEL_ROUTE_ID;
  // When they come, the sidebar and the omnibar's sender are drawn before this page begins to load.
  const areChannelsKnown = useDeferredValue(
    useAppSelector(({ account }) => account.lastFetchedChannel !== null),
  );
  const channel = useAppSelector(({ account }) =>
    account.channels.find((each) => (isPersonalRoute ? isPersonalChannel(each) : each.id === routeId)),
  );
  useRememberLastVisitedChannel(useCurrentUser().masterSipId, routeId);

  if (!areChannelsKnown) return <MainSkeleton />;
  if (!channel) return !isPersonalRoute && <Redirect to={routePaths.personalChannel} />;
  return (
    <MemberInfosProvider channelId={channel.id}>
      <ChannelPage channel={channel} />
    </MemberInfosProvider>
  );
}

function ChannelPage({ channel }: { channel: Channel }) {
  const container = useRef<HTMLDivElement>(null);
  const navigate = useGuardedNavigate();
  const { selectedTab, isTabInRoute } = useSelectedTab(channel);
  const leadBackOnEscape = useEscapeToCurrentNavItem(container);
  const changeTab = useLatestCallback((tab: string) =>
    navigate(routePaths.channelTab(channel.id, tab), true),
  );
  // Unknown until the member info has come; a banner that only flashes would push the page about.
  const isSilentInApp = useAppSelector(
    ({ account, accountFeatureFlags }) =>
      !!accountFeatureFlags.hasZelPbx && account.channelSettings[channel.id]?.isAppExtensionActive === false,
  );

  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: it only hears the Escape of the controls inside.
    <div
      ref={container}
      tabIndex={-1}
      className={styles.view}
      // The inbox has its own ways back.
      onKeyDown={selectedTab === 'inbox' ? undefined : leadBackOnEscape}
    >
      {isSilentInApp && <AppExtensionChannelBanner key={channel.id} channelId={channel.id} />}
      <ChannelHeader channel={channel} selectedTab={selectedTab} onTabChange={changeTab} />
      <div className={styles.tab}>
        <ErrorBoundary key={`${channel.id}/${selectedTab}`}>
          {selectedTab === 'inbox' && <InboxPage channel={channel} />}
          {selectedTab === 'availability' && <AvailabilityTab channel={channel} />}
          {selectedTab === 'favorites' && <FavoritesTab />}
        </ErrorBoundary>
        {/* The tab doesn't wait for its address: it is loading by the time that is set. */}
        {!isTabInRoute && <Redirect to={routePaths.channelTab(channel.id, selectedTab)} />}
      </div>
    </div>
  );
}

/** The tab in the route, which is remembered; without one, the tab last shown in this channel. */
function useSelectedTab(channel: Channel) {
  const dispatch = useAppDispatch();
  const channelId = channel.id;
  const segment = useParams()['*']?.split('/')[0];
  const routeTab = TABS.find((tab) => tab === segment);
  const lastTab = useAppSelector(
    ({ settings }) => settings.channelViewState.find((entry) => entry.channelId === channelId)?.value,
  );
  const defaultTab = useHasContactCenterAnalytics([channel]) ? 'availability' : 'inbox';

  useEffect(() => {
    if (routeTab) dispatch(setChannelViewState({ channelId, value: routeTab }));
  }, [dispatch, channelId, routeTab]);
  return { selectedTab: routeTab ?? lastTab ?? defaultTab, isTabInRoute: !!routeTab };
}

function MainSkeleton() {
  return (
    <div className={styles.skeleton}>
      <Skeleton type="text" width={200} height={24} />
      <Skeleton type="text" width={140} height={16} />
    </div>
  );
}
