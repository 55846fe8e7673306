/*
 * Draws the side navigation with an entry for each channel, one for the contacts and the user's
 * own account at the bottom. Sidebar works out from the path which entry is active, and from the
 * window width and the isCollapsed prop whether only icons are shown, then passes both on to
 * NavigationItem. A click and a hotkey lead through the same guarded navigation there. Account
 * stands apart and gets its data from the store.
 */
import clsx from 'clsx';
import { type ReactNode, useSyncExternalStore } from 'react';
import { useLocation } from 'react-router';
import { k, t } from '@/i18n';
import { Icons, SolidIcons } from '@/renderer/assets/icons';
import { logout } from '@/renderer/core/auth';
import { appLogger } from '@/renderer/core/logging';
import { routePaths } from '@/renderer/core/paths';
import {
  digitShortcut,
  formatCombination,
  hotkeyFormat,
  type KeyCombination,
} from '@/renderer/core/shortcuts';
import {
  isChannelRouteActive,
  isPersonalChannel,
  showDialog,
  useAccountState,
  useAppDispatch,
  useCurrentUser,
  useGuardedNavigate,
} from '@/renderer/store';
import {
  Avatar,
  ButtonSize,
  ButtonType,
  ChannelIcon,
  IconButton,
  MissedCallsBadge,
  NotificationTone,
  ScrollContainer,
  SkipLink,
  Tooltip,
  useHotkey,
  useSnackbar,
} from '@/renderer/ui';
import styles from './Sidebar.module.css';
import { useAppShortcuts } from './useAppShortcuts';

/**
 * Made once for the module, so that the subscription and the value read during render belong to
 * the same query.
 */
const wideWindow = window.matchMedia('(min-width: 1099px)');
/**
 * Stands outside the component because useSyncExternalStore subscribes again whenever it gets a
 * new function.
 */
const followWidth = (onChange: () => void) => {
  wideWindow.addEventListener('change', onChange);
  return () => wideWindow.removeEventListener('change', onChange);
};

/**
 * The collapsed state belongs to the parent; the sidebar only asks for a change.
 */
type SidebarProps = { isCollapsed: boolean; setIsCollapsed: (isCollapsed: boolean) => void };

export function Sidebar({ isCollapsed, setIsCollapsed }: SidebarProps) {
  const { channels } = useAccountState();
  const { pathname } = useLocation();
  useAppShortcuts();
  // A narrow window wins over the prop: at 1000 pixels only icons are shown whatever isCollapsed
  // says, at 1200 pixels isCollapsed decides. The hook has to come before the ||, as it would be
  // skipped behind a true isCollapsed and hooks must run on each render.
  const hasOnlyIcons = useSyncExternalStore(followWidth, () => !wideWindow.matches) || isCollapsed;
  // Looks for the contacts path anywhere in the address, so the entry stays active on pages below
  // it.
  const isOnContacts = pathname.includes(routePaths.contacts);
  return (
    <aside className={clsx(styles.sidebar, hasOnlyIcons && styles.collapsed)}>
      <div className={styles.top}>
        <IconButton
          icon={<Icons.NavigationToggle />}
          ariaLabel={t(k.appMenu_contextButton_toggleSidebar)}
          buttonType={ButtonType.QUIET}
          buttonSize={ButtonSize.SMALL}
          onClick={() => setIsCollapsed(true)}
        />
      </div>
      <SkipLink
        fixed
        label={t(k.sidebar_skipLink_label)}
        getTarget={() => document.getElementById('main-content')}
      />
      <ScrollContainer gutter="only-when-needed" className={styles.channels}>
        <nav className={styles.list}>
          {channels.map((channel, index) => {
            // Needed twice, for the icon and for the entry. The index below sets the shortcut, so
            // a channel's digit follows its place in the list and changes when the order does.
            const isActive = isChannelRouteActive(pathname, channel);
            return (
              <NavigationItem
                key={channel.id}
                path={
                  isPersonalChannel(channel) ? routePaths.personalChannel : routePaths.channel(channel.id)
                }
                label={channel.getName()}
                icon={<ChannelIcon icon={channel.getIcon()} isActive={isActive} hasBackground={false} />}
                isActive={isActive}
                hasOnlyIcon={hasOnlyIcons}
                missedCalls={channel.unresolvedCalls}
                shortcut={digitShortcut(index)}
              />
            );
          })}
        </nav>
      </ScrollContainer>
      <nav className={styles.list}>
        <NavigationItem
          path={routePaths.contacts}
          label={t(k.global_button_goToContacts_alt)}
          icon={isOnContacts ? <SolidIcons.Contact size={20} /> : <Icons.Contact size={20} />}
          isActive={isOnContacts}
          hasOnlyIcon={hasOnlyIcons}
        />
      </nav>
      <Account />
    </aside>
  );
}

type NavigationItemProps = {
  path: string;
  label: string;
  /**
   * Comes ready for the active or the inactive state; NavigationItem doesn't alter it.
   */
  icon: ReactNode;
  isActive: boolean;
  /**
   * Only turns on the tooltip. The label stays in the markup either way.
   */
  hasOnlyIcon: boolean;
  /**
   * Left out by entries without calls; it then counts as 0 and neither badge nor dot appears.
   */
  missedCalls?: number;
  shortcut?: KeyCombination;
};

function NavigationItem(props: NavigationItemProps) {
  const { path, label, icon, isActive, hasOnlyIcon, missedCalls = 0, shortcut = [] } = props;
  const navigate = useGuardedNavigate();
  // Shared by the button and the hotkey, so neither can get round the guard for unsaved changes.
  const open = () => navigate(path, true);
  // Runs for entries without a shortcut as well, with an empty combination, since a hook can't be
  // called conditionally. preventDefault keeps the browser from acting on the same keys.
  useHotkey(formatCombination(shortcut, hotkeyFormat), open, { preventDefault: true });
  // The active entry hands its number to the badge, while an inactive one shows just a dot. With 3
  // missed calls the number is thus seen only after the channel is opened.
  return (
    <Tooltip content={label} placement="right" disabled={!hasOnlyIcon} usePortal>
      {/* A link would lead on without the guard for unsaved changes. */}
      {/* biome-ignore lint/a11y/useSemanticElements: see above. */}
      <button
        type="button"
        role="link"
        aria-label={label}
        aria-current={isActive ? 'page' : undefined}
        className={styles.item}
        onClick={open}
      >
        {icon}
        <span className={styles.label}>{label}</span>
        {isActive ? (
          <MissedCallsBadge missedCalls={missedCalls} />
        ) : (
          missedCalls > 0 && <span className={styles.dot} />
        )}
      </button>
    </Tooltip>
  );
}

function Account() {
  const { firstName, lastName, avatarUrl } = useCurrentUser();
  const { showSnackbar } = useSnackbar();
  const dispatch = useAppDispatch();
  const name = `${firstName} ${lastName}`;

  // The promise ends here: a failed logout is caught, so it doesn't surface as an unhandled
  // rejection.
  const leave = () =>
    logout().catch((error) => {
      // The log gets the error itself, the user only a general text.
      appLogger.error('Could not log out', error);
      showSnackbar(t(k.global_notification_errorSomethingWentWrong), NotificationTone.CRITICAL);
    });

  return (
    <div className={styles.account}>
      <Avatar name={name} type="contact" src={avatarUrl} />
      <span className={styles.name}>{name}</span>
      <IconButton
        icon={<Icons.AdvancedSettings size={20} />}
        ariaLabel={t(k.global_button_goToSettings_label)}
        buttonType={ButtonType.QUIET}
        buttonSize={ButtonSize.SMALL}
        onClick={() => dispatch(showDialog({ type: 'settings' }))}
      />
      <IconButton
        icon={<Icons.SignOut size={20} />}
        ariaLabel={t(k.global_button_logout_label)}
        buttonType={ButtonType.QUIET}
        buttonSize={ButtonSize.SMALL}
        onClick={leave}
      />
    </div>
  );
}
