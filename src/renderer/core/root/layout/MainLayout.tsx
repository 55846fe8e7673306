/*
 * Lays out the main window: sidebar, title bar, status banner, routed content and slide-over. It
 * is also where the app-wide hooks are started, so they run as long as the layout is mounted,
 * whichever route is shown. The collapsed state of the sidebar is held here because both the
 * sidebar and the title bar change it.
 */
import clsx from 'clsx';
import { useLocation } from 'react-router';
import { MainContentRoutes } from '@/renderer/channels/MainContentRoutes';
import { Sidebar } from '@/renderer/channels/Sidebar';
import { useCallLogPushErrorSnackbar } from '@/renderer/integrations/useCallLogPushErrorSnackbar';
import { showDialog, useAppDispatch, useSlideoverState } from '@/renderer/store';
import {
  useCallErrorSnackbar,
  useCallWindowBehavior,
  useIncomingCallNotification,
} from '@/renderer/telephony/react';
import { SlideOverLayout, SlideOverRouter, TitleBar, useLocalStorageState } from '@/renderer/ui';
import styles from './MainLayout.module.css';
import { StatusBanner } from './StatusBanner';
import { useAppExtension } from './useAppExtension';
import { useCrmFrameConnection } from './useCrmFrameConnection';
import { useDeepLinks } from './useDeepLinks';
import { useDeviceRegistration } from './useDeviceRegistration';
import { useExpiredLogin } from './useExpiredLogin';
import { useGrantedFeatures } from './useGrantedFeatures';
import { useIncomingCallShortcutSync } from './useIncomingCallShortcutSync';
import { useMissedCallsBadge } from './useMissedCallsBadge';
import { useSenderNumberDefaults } from './useSenderNumberDefaults';
import { useSettingsShortcut } from './useSettingsShortcut';
import { useSystemLocaleSync } from './useSystemLocaleSync';

export function MainLayout() {
  const location = useLocation();
  const dispatch = useAppDispatch();
  // Kept in local storage under this key, so the choice outlasts a reload. Another key would
  // forget what users have set.
  const [isCollapsed, setIsCollapsed] = useLocalStorageState('force-sidebar-collapsed', false);
  // One value decides both the extra window class and whether the slide-over is hidden, so the two
  // can't disagree.
  const { currentSlideover } = useSlideoverState();
  // The hook runs here, and the function it returns goes down to the status banner, which can then
  // ask for a refresh.
  const refreshExtension = useAppExtension();
  useCallHooks();
  useSessionHooks();

  return (
    <div className={clsx(styles.window, currentSlideover && styles.withSlideOver)}>
      <Sidebar isCollapsed={isCollapsed} setIsCollapsed={setIsCollapsed} />
      <TitleBar
        windowType="main"
        sidebarOptions={{ isCollapsed, setIsCollapsed }}
        onSearchClick={() => dispatch(showDialog({ type: 'omnibar' }))}
      />
      <div className={styles.page}>
        <StatusBanner refreshExtension={refreshExtension} />
        <main className={styles.content} id="main-content" tabIndex={-1}>
          <MainContentRoutes location={location} />
        </main>
        <SlideOverLayout hide={!currentSlideover}>
          <SlideOverRouter />
        </SlideOverLayout>
      </div>
    </div>
  );
}

/**
 * The hooks in these two groups are called for their effects alone, and nothing they return is
 * used. As with all hooks, they must run on every render in the same order, so none may be put
 * behind a condition.
 */
function useCallHooks() {
  useCallErrorSnackbar();
  useCallLogPushErrorSnackbar();
  useIncomingCallNotification();
  useCallWindowBehavior();
  useIncomingCallShortcutSync();
  useDeepLinks();
  useCrmFrameConnection();
}

/**
 * What belongs to the session rather than to a call. A new app-wide hook that needs no place in
 * the markup fits into one of the two groups.
 */
function useSessionHooks() {
  useExpiredLogin();
  useGrantedFeatures();
  useDeviceRegistration();
  useSenderNumberDefaults();
  useMissedCallsBadge();
  useSettingsShortcut();
  useSystemLocaleSync();
}
