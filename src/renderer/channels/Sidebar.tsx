import clsx from 'clsx';
import { type ReactNode, useSyncExternalStore } from 'react';
import { useLocation } from 'react-router';
import { k, t } from '@/i18n';
import { Icons, SolidIcons } from '@/renderer/assets/icons';
import { logout } from '@/renderer/core/auth';
import { appLogger } from '@/renderer/core/logging';
import { useCurrentUser, useGuardedNavigate } from '@/renderer/core/session';
import { type Channel, isPersonalChannel, useAccountState } from '@/renderer/store';
import {
  Avatar,
  ButtonSize,
  ButtonType,
  ChannelIcon,
  IconButton,
  MissedCallsBadge,
  NotificationTone,
  ScrollContainer,
  useSnackbar,
} from '@/renderer/ui';
import styles from './Sidebar.module.css';

const wideWindow = window.matchMedia('(min-width: 1099px)');
const followWidth = (onChange: () => void) => {
  wideWindow.addEventListener('change', onChange);
  return () => wideWindow.removeEventListener('change', onChange);
};

type SidebarProps = { isCollapsed: boolean; setIsCollapsed: (isCollapsed: boolean) => void };

export function Sidebar({ isCollapsed, setIsCollapsed }: SidebarProps) {
  const { channels } = useAccountState();
  const isNarrow = useSyncExternalStore(followWidth, () => !wideWindow.matches);
  return (
    <aside className={clsx(styles.sidebar, (isCollapsed || isNarrow) && styles.collapsed)}>
      <div className={styles.top}>
        <IconButton
          icon={<Icons.NavigationToggle />}
          ariaLabel={t(k.appMenu_contextButton_toggleSidebar)}
          buttonType={ButtonType.QUIET}
          buttonSize={ButtonSize.SMALL}
          onClick={() => setIsCollapsed(true)}
        />
      </div>
      <ScrollContainer gutter="only-when-needed" className={styles.channels}>
        <nav className={styles.list}>
          {channels.map((channel) => (
            <ChannelItem key={channel.id} channel={channel} />
          ))}
        </nav>
      </ScrollContainer>
      <nav className={styles.list}>
        <NavigationItem
          path="/main/contacts"
          label={t(k.global_button_goToContacts_alt)}
          renderIcon={(isActive) =>
            isActive ? <SolidIcons.Contact size={20} /> : <Icons.Contact size={20} />
          }
        />
      </nav>
      <Account />
    </aside>
  );
}

function ChannelItem({ channel }: { channel: Channel }) {
  const path = `/main/channels/${isPersonalChannel(channel) ? 'private' : channel.id}`;
  return (
    <NavigationItem
      path={path}
      label={channel.getName()}
      count={channel.unresolvedCalls}
      renderIcon={(isActive) => (
        <ChannelIcon icon={channel.getIcon()} isActive={isActive} hasBackground={false} />
      )}
    />
  );
}

type NavigationItemProps = {
  path: string;
  label: string;
  count?: number;
  renderIcon: (isActive: boolean) => ReactNode;
};

function NavigationItem({ path, label, count = 0, renderIcon }: NavigationItemProps) {
  const navigate = useGuardedNavigate();
  const { pathname } = useLocation();
  const isActive = pathname === path || pathname.startsWith(`${path}/`);
  return (
    // A link would lead on without the guard for unsaved changes.
    // biome-ignore lint/a11y/useSemanticElements: see above.
    <button
      type="button"
      role="link"
      aria-label={label}
      aria-current={isActive ? 'page' : undefined}
      className={styles.item}
      onClick={() => navigate(path, true)}
    >
      {renderIcon(isActive)}
      <span className={styles.label}>{label}</span>
      {isActive ? <MissedCallsBadge missedCalls={count} /> : count > 0 && <span className={styles.dot} />}
    </button>
  );
}

function Account() {
  const { firstName, lastName, avatarUrl } = useCurrentUser();
  const { showSnackbar } = useSnackbar();
  const name = `${firstName} ${lastName}`;

  const leave = () =>
    logout().catch((error) => {
      appLogger.error('Could not log out', error);
      showSnackbar(t(k.global_notification_errorSomethingWentWrong), NotificationTone.CRITICAL);
    });

  return (
    <div className={styles.account}>
      <Avatar name={name} type="contact" src={avatarUrl} />
      <span className={styles.name}>{name}</span>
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
