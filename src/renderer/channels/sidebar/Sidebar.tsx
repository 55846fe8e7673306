/*
 * Puts together the sidebar: collapse button, skip link, channels, page links, follow-up panel and
 * account menu. Whether it is collapsed is worked out once, from the window's width and the user's
 * wish, and passed down to the parts that change their looks. The page links navigate through the
 * guarded hook and decide from the current path which of them is active.
 */
import clsx from 'clsx';
import { memo } from 'react';
import { useLocation } from 'react-router';
import { k, t } from '@/i18n';
import { Icons, SolidIcons } from '@/renderer/assets/icons';
import { amplitudeTrack } from '@/renderer/core/analytics';
import { routePaths } from '@/renderer/core/paths';
import {
  type Channel,
  useAppSelector,
  useCurrentUser,
  useFeatureFlags,
  useGuardedNavigate,
  useShortcutCombination,
} from '@/renderer/store';
import {
  ButtonSize,
  ButtonType,
  ErrorBoundary,
  focusFirstFocusable,
  IconButton,
  lazyView,
  SettingsSidebarItem,
  ShortcutHint,
  SkipLink,
  useIsXlargeScreen,
  useSidebarToggleFocus,
} from '@/renderer/ui';
import { AvatarMenuTrigger } from '../account/AvatarMenuTrigger';
import { useHasContactCenterAnalytics } from '../useHasContactCenterAnalytics';
import styles from './Sidebar.module.css';
import { SidebarChannelList } from './SidebarChannelList';
import { useAppShortcuts } from './useAppShortcuts';
import { useWindowTitle } from './useWindowTitle';

/**
 * Imported on demand, because only contact-center agents on test accounts get to see the panel.
 * The error boundary around it draws nothing if it throws, so the rest of the sidebar stays
 * usable.
 */
const FollowUpPanel = lazyView(async () => (await import('./FollowUpPanel')).FollowUpPanel);

type SidebarProps = {
  /** By the user's wish. A narrow window collapses it anyway. */
  isCollapsed: boolean;
  /**
   * The sidebar itself only passes true, as its button is drawn only while it is expanded.
   */
  setIsCollapsed: (isCollapsed: boolean) => void;
};

export const Sidebar = memo(function Sidebar({ isCollapsed: isForced, setIsCollapsed }: SidebarProps) {
  const channels = useAppSelector(({ account }) => account.channels);
  const { isTestAccount } = useFeatureFlags();
  const isContactCenterAgent = useHasContactCenterAnalytics(channels);
  // The hook has to stand on the left: after `isForced ||` it would be skipped in some renders,
  // which React forbids. A narrow window gives true whatever the wish is.
  const isCollapsed = !useIsXlargeScreen() || isForced;

  // `|| undefined` leaves the attribute out when expanded. A plain false would be written as the
  // text "false", and a selector for the mere presence of the attribute would still match.
  return (
    <aside className={styles.sidebar} data-collapsed={isCollapsed || undefined}>
      <RouteFollower channels={channels} />
      <div className={styles.top}>
        {!isCollapsed && <CollapseButton collapse={() => setIsCollapsed(true)} />}
      </div>
      <SkipLink fixed label={t(k.sidebar_skipLink_label)} getTarget={getMainContent} />
      <nav className={styles.navigation}>
        <SidebarChannelList channels={channels} isCollapsed={isCollapsed} />
        <PageItems isCollapsed={isCollapsed} />
      </nav>
      {isContactCenterAgent && isTestAccount && (
        <ErrorBoundary fallback={null}>
          <FollowUpPanel isCollapsed={isCollapsed} />
        </ErrorBoundary>
      )}
      <AvatarMenuTrigger isCollapsed={isCollapsed} showRelativeTime={isContactCenterAgent} />
    </aside>
  );
});

/** Apart from the sidebar, which would otherwise be drawn again with every dialog and every change of a call. */
function RouteFollower({ channels }: { channels: readonly Channel[] }) {
  useAppShortcuts();
  useWindowTitle(channels);
  return null;
}

/**
 * Looked up at each call, since the element belongs to the page and not to the sidebar; null while
 * there is none.
 */
const getMainContent = () => document.getElementById('main-content');

function CollapseButton({ collapse }: { collapse: () => void }) {
  const label = t(k.appMenu_contextButton_toggleSidebar);
  const ref = useSidebarToggleFocus();
  // Without a combination the tooltip shows the plain label instead of a shortcut hint.
  const combination = useShortcutCombination('general.sidebar');
  return (
    <IconButton
      ref={ref}
      icon={<Icons.NavigationToggle />}
      ariaLabel={label}
      tooltip={combination?.length ? <ShortcutHint name={label} combination={combination} /> : label}
      buttonType={ButtonType.QUIET}
      buttonSize={ButtonSize.SMALL}
      onClick={() => {
        collapse();
        amplitudeTrack({ name: 'Sidebar Collapsed' });
      }}
    />
  );
}

function PageItems({ isCollapsed }: { isCollapsed: boolean }) {
  const { assistantIds } = useCurrentUser();
  const { pathname } = useLocation();
  const navigate = useGuardedNavigate();
  // Compares the beginning of the path, so pages below the contacts keep the item active too.
  const isOnContacts = pathname.startsWith(routePaths.contacts);
  const isOnAgents = pathname.startsWith(routePaths.aiAssistant);
  const size = isCollapsed ? 24 : 20;
  const common = { isCollapsed, className: clsx(isCollapsed && styles.tall) };

  // The count is the `detail` of the click event, which is 0 when a button is pressed by keyboard
  // and at least 1 for a mouse. A call without an event counts as keyboard.
  function showContacts(clickCount = 0) {
    // Coming from another page, the focus is requested along with the navigation. If the contacts
    // are already open, only a keyboard user is moved into the main content; a mouse click leaves
    // the focus alone.
    navigate(routePaths.contacts, true, { focus: isOnContacts ? undefined : 'contacts' });
    if (isOnContacts && clickCount === 0) focusFirstFocusable(getMainContent());
  }

  // `!!` matters for the assistant item: a length of 0 would otherwise be printed by React as a
  // "0" in the list.
  return (
    <ul className={styles.list}>
      <SettingsSidebarItem
        {...common}
        icon={isOnContacts ? <SolidIcons.Contact size={size} /> : <Icons.Contact size={size} />}
        label={t(k.global_button_goToContacts_alt)}
        active={isOnContacts}
        onClick={(event) => showContacts(event?.detail)}
      />
      {!!assistantIds?.length && (
        <SettingsSidebarItem
          {...common}
          icon={isOnAgents ? <SolidIcons.AiAgent size={size} /> : <Icons.AiAgent size={size} />}
          label={t(k.global_button_goToCallAssistant_alt)}
          active={isOnAgents}
          onClick={() => navigate(routePaths.aiAssistant, true)}
        />
      )}
    </ul>
  );
}
