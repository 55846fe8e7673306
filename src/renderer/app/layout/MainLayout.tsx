/*
 * Lays out the main window and keeps the work alive that belongs to it. MainLayout holds the
 * collapse state and the active call and passes them down, so that sidebar and title bar share one
 * state and the routed content and the slide-over make room for the same call card. Title bar,
 * status and background hooks sit in memoized components with subscriptions of their own, so what
 * changes there does not render the layout again. LaterWork mounts only once isConfirmed and
 * haveChannelsCome are both true.
 */
import clsx from 'clsx';
import { memo, useEffect } from 'react';
import { useLocation } from 'react-router';
import { k, t } from '@/i18n';
import { useOmnibarWarmUp } from '@/renderer/calling/omnibar/useOmnibarWarmUp';
import { getCallOverlayState } from '@/renderer/calling/overlay/callOverlayState';
import { MainContentRoutes } from '@/renderer/channels/MainContentRoutes';
import { useSenderNumberDefaults } from '@/renderer/channels/settings/useSenderNumberDefaults';
import { Sidebar } from '@/renderer/channels/sidebar/Sidebar';
import { useChannelLiveStats } from '@/renderer/channels/statistics/useChannelLiveStats';
import { startRemoteConfig } from '@/renderer/core/cloud';
import { useUnsentCallLogs } from '@/renderer/integrations/callLogging/callLogKeeping';
import { useContactStreaming } from '@/renderer/integrations/useContactStreaming';
import { useStartDialog } from '@/renderer/settings/announcements/useStartDialog';
import {
  inboxWorkerClient,
  isAnyIntegrationSyncing,
  useAppSelector,
  useSlideoverState,
} from '@/renderer/store';
import { useCallLoggingShortcut, useMultiCall, useOmnibarOpener } from '@/renderer/telephony/react';
import {
  ContactsLoadingText,
  SlideOverLayout,
  SlideOverRouter,
  TitleBar,
  useFocusInSight,
  useLocalStorageState,
  useTabAboveDialog,
} from '@/renderer/ui';
import { useHaveChannelsCome } from '../feeds/useHaveChannelsCome';
import { LaterFiles } from './LaterFiles';
import styles from './MainLayout.module.css';
import { StatusBanner } from './StatusBanner';
import { useAppExtension } from './useAppExtension';
import { useContactRefresh } from './useContactRefresh';
import { useDeviceRegistration } from './useDeviceRegistration';
import { useHeadsetAnalytics } from './useHeadsetAnalytics';
import { useNewHeadsetPrompt } from './useNewHeadsetPrompt';
import { useOwnMemberInfos } from './useOwnMemberInfos';
import { useSettingsShortcut } from './useSettingsShortcut';
import { useSystemLocaleSync } from './useSystemLocaleSync';

export function MainLayout({ isConfirmed }: { isConfirmed: boolean }) {
  const location = useLocation();
  const { activeCall } = useMultiCall();
  const [isCollapsed, setIsCollapsed] = useLocalStorageState('force-sidebar-collapsed', false);
  const { currentSlideover } = useSlideoverState();
  // The selector boils the integrations down to one boolean, so a sync that moves on without
  // ending does not render the layout again.
  const isLoadingContacts = useAppSelector(
    ({ integrations: { isConnectedIntegrationsFetching, connectedIntegrations, pendingIntegrations } }) =>
      isConnectedIntegrationsFetching || isAnyIntegrationSyncing(connectedIntegrations, pendingIntegrations),
  );
  const haveChannelsCome = useHaveChannelsCome();
  // Without a call this is null, which clsx drops. An incoming call gives both classes, any other
  // state only the first, because clsx drops the false as well.
  const belowCard = activeCall && [
    styles.belowCallCard,
    getCallOverlayState(activeCall) === 'callIncoming' && styles.belowRingingCard,
  ];

  return (
    <div className={clsx(styles.window, currentSlideover && styles.withSlideOver)}>
      {isConfirmed && haveChannelsCome && <LaterWork />}
      <Sidebar isCollapsed={isCollapsed} setIsCollapsed={setIsCollapsed} />
      <MainTitleBar isCollapsed={isCollapsed} setIsCollapsed={setIsCollapsed} />
      <div className={styles.page}>
        <Status />
        <main className={styles.content} id="main-content" tabIndex={-1}>
          <MainContentRoutes
            location={location}
            activeCall={activeCall}
            className={clsx(styles.screen, belowCard)}
          />
        </main>
        {isLoadingContacts && <ContactsLoadingText content={t(k.contactList_text_emptyStateLoading)} />}
        <SlideOverLayout hide={!currentSlideover} classname={clsx(styles.slideOver, belowCard)}>
          <SlideOverRouter />
        </SlideOverLayout>
      </div>
      <Background />
    </div>
  );
}

// What follows keeps to itself: the layout changes with the call, the connection and each dialog, and these don't.

type MainTitleBarProps = { isCollapsed: boolean; setIsCollapsed: (isCollapsed: boolean) => void };

/**
 * The props object is new with each render of the layout, but memo compares its two fields, so a
 * change of call or route stops here as long as both stay the same.
 */
const MainTitleBar = memo(function MainTitleBar(sidebarOptions: MainTitleBarProps) {
  const { dialType, openOmnibar } = useOmnibarOpener();
  return (
    <TitleBar
      windowType="main"
      sidebarOptions={sidebarOptions}
      dialType={dialType}
      onSearchClick={openOmnibar}
    />
  );
});

/**
 * Without props, memo stops every render that comes from the layout; only its own hooks can cause
 * one. useAppExtension runs here, and the banner gets just the function: calling the hook a second
 * time would double its requests and its retry timer.
 */
const Status = memo(function Status() {
  const refreshExtension = useAppExtension();
  return (
    <div className={styles.status}>
      <StatusBanner refreshExtension={refreshExtension} />
    </div>
  );
});

/**
 * Shows nothing. The hooks need a component to live in, and here a state change in one of them
 * renders only this one.
 */
const Background = memo(function Background() {
  useCallLoggingShortcut();
  useNewHeadsetPrompt();
  useOmnibarWarmUp();
  useContactRefresh();
  useFocusInSight();
  useHeadsetAnalytics();
  useSettingsShortcut();
  useTabAboveDialog();
  return null;
});

/** What the app writes by itself, or what no call waits for. */
function LaterWork() {
  // The empty list ties both calls to the mount, and there is no cleanup: if LaterWork goes and
  // comes back, they are made again.
  useEffect(() => {
    inboxWorkerClient.createWorker();
    void startRemoteConfig();
  }, []);
  useUnsentCallLogs();
  useContactStreaming();
  useOwnMemberInfos();
  useDeviceRegistration();
  useSenderNumberDefaults();
  useChannelLiveStats();
  useSystemLocaleSync();
  useStartDialog();
  // As a component it renders by itself when the call or the connection changes, without running
  // the hooks above again.
  return <LaterFiles />;
}
